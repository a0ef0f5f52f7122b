/*
 * Serves the built files from a folder with their type, a cache header and, for text-like types,
 * gzip. A path whose ending is not in the table of types gets index.html instead. Files are read
 * again for each request; the compressed form is kept by file name beside the content it was made
 * from, and reused while the two agree.
 */
import { readFile } from 'node:fs/promises';
import { extname, join, normalize, sep } from 'node:path';
import { promisify } from 'node:util';
import { gzip } from 'node:zlib';
import { cacheControlOf } from '#foundation/page-caching';
import { text } from './answers';

/**
 * Also decides what counts as a file: a new kind of asset needs its ending here, or index.html is
 * sent in its place.
 */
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

const packs = /^(text|application\/json|image\/svg)/;
/** Each file is packed once for all windows. */
const packed = new Map<string, { readonly content: Buffer; readonly result: Promise<Buffer> }>();

/** The built user interface; paths that belong to the application itself get its start page. */
export async function servePage(folder: string | undefined, path: string, encodings = ''): Promise<Response> {
  if (folder === undefined) return text('This server was started without pages (--pages=…).', 404);
  const name = normalize(decodeURIComponent(path));
  const file = join(folder, name === sep ? 'index.html' : name);
  const type = types[extname(file)];
  // A known ending without a file is a 404, not the start page: /assets/x.js fails visibly, while
  // /calls/7 has no ending and gets index.html.
  const content = await readFile(type ? file : join(folder, 'index.html')).catch(() => undefined);
  if (!content) return text('Not found', 404);
  const headers = { 'Content-Type': type ?? 'text/html', 'Cache-Control': cacheControlOf(file) };
  if (!packs.test(headers['Content-Type']) || !encodings.includes('gzip')) {
    return new Response(content, { headers });
  }
  const body = new Uint8Array(await pack(file, content));
  return new Response(body, { headers: { ...headers, 'Content-Encoding': 'gzip', Vary: 'Accept-Encoding' } });
}

function pack(file: string, content: Buffer): Promise<Buffer> {
  const known = packed.get(file);
  // Comparing contents lets a rebuilt file replace its old entry. The promise is kept rather than
  // its result, so requests that arrive during the packing share it.
  if (known?.content.equals(content)) return known.result;
  const result = promisify(gzip)(content);
  packed.set(file, { content, result });
  return result;
}
