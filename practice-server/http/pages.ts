import { readFile } from 'node:fs/promises';
import { extname, join, normalize, sep } from 'node:path';
import { cacheControlOf } from '#foundation/page-caching';
import { text } from './answers';

const types: Record<string, string> = {
  '.binarypb': 'application/octet-stream',
  '.css': 'text/css',
  '.gz': 'application/gzip',
  '.html': 'text/html',
  '.ico': 'image/x-icon',
  '.js': 'text/javascript',
  '.json': 'application/json',
  '.map': 'application/json',
  '.md': 'text/markdown',
  '.mp3': 'audio/mpeg',
  '.ogg': 'audio/ogg',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.tflite': 'application/octet-stream',
  '.txt': 'text/plain;charset=utf-8',
  '.wasm': 'application/wasm',
  '.wav': 'audio/wav',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
};

/** The built user interface; paths that belong to the application itself get its start page. */
export async function servePage(folder: string | undefined, path: string): Promise<Response> {
  if (folder === undefined) return text('This server was started without pages (--pages=…).', 404);
  const name = normalize(decodeURIComponent(path));
  const file = join(folder, name === sep ? 'index.html' : name);
  const type = types[extname(file)];
  const content = await readFile(type ? file : join(folder, 'index.html')).catch(() => undefined);
  if (!content) return text('Not found', 404);
  return new Response(content, {
    headers: { 'Content-Type': type ?? 'text/html', 'Cache-Control': cacheControlOf(file) },
  });
}
