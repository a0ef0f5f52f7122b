import { readFile, stat } from 'node:fs/promises';
import { extname, join, normalize, sep } from 'node:path';
import type { CustomScheme } from 'electron';

/** Only we can answer under it: an address with a port belongs to whoever listens there first. */
export const pageScheme: CustomScheme = {
  scheme: 'app',
  privileges: { standard: true, secure: true, supportFetchAPI: true, stream: true, codeCache: true },
};

/** What the windows store hangs on this address, so it never changes. */
export const ownPagesUrl = `${pageScheme.scheme}://pages/`;

const types: Readonly<Record<string, string>> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.md': 'text/markdown; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
  '.wasm': 'application/wasm',
  '.wav': 'audio/wav',
  '.mp3': 'audio/mpeg',
};

/** Answers a window with a file of the user interface. */
export async function answerPage(folder: string, { url, headers }: Request): Promise<Response> {
  const file = await findFile(folder, url);
  const content = file && (await readFile(file).catch(() => undefined));
  if (!content) return new Response(null, { status: 404 });
  const type = { 'Content-Type': types[extname(file)] ?? 'application/octet-stream' };

  // Players of sounds and films ask for the part that they are about to play.
  const range = /^bytes=(\d+)-(\d*)$/.exec(headers.get('Range') ?? '');
  if (!range) return new Response(content, { headers: type });
  const size = content.length;
  const start = Number(range[1]);
  const end = Math.min(range[2] ? Number(range[2]) : size - 1, size - 1);
  if (start > end)
    return new Response(null, { status: 416, headers: { 'Content-Range': `bytes */${size}` } });
  return new Response(content.subarray(start, end + 1), {
    status: 206,
    headers: { ...type, 'Content-Range': `bytes ${start}-${end}/${size}` },
  });
}

/** Addresses without a file are pages of the application, which finds its way itself. */
async function findFile(folder: string, url: string): Promise<string | undefined> {
  const path = URL.parse(url)?.pathname;
  const file = path && join(folder, normalize(decode(path)));
  if (!file?.startsWith(folder + sep)) return undefined;
  if ((await stat(file).catch(() => undefined))?.isFile()) return file;
  return extname(file) ? undefined : join(folder, 'index.html');
}

function decode(path: string): string {
  try {
    return decodeURIComponent(path);
  } catch {
    return path;
  }
}
