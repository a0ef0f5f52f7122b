import { createHash } from 'node:crypto';
import { readFileSync, writeFileSync } from 'node:fs';
import { readFile, stat } from 'node:fs/promises';
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { extname, join, normalize, sep } from 'node:path';
import { getLogger } from '#foundation/contract/logging';
import { cacheControlOf } from '#foundation/page-caching';

const log = getLogger('PageServer');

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

/**
 * Serves the user interface to our own windows: only pages from an address of their own keep cookies and may use
 * camera and microphone. What they store hangs on the port, so it stays the same from one run to the next.
 */
export async function servePages(folder: string, portFile: string): Promise<string> {
  const server = createServer((request, response) => void answer(folder, request, response));
  const known = readPort(portFile);
  const port = await listen(server, known).catch(() => {
    log.w(`Port ${known} is taken, so what the windows have stored is out of reach this time`)();
    return listen(server, 0);
  });
  if (!known) writeFileSync(portFile, String(port));
  return `http://localhost:${port}/`;
}

function readPort(file: string): number {
  try {
    const port = Number.parseInt(readFileSync(file, 'utf8'), 10);
    return port > 1023 && port < 65536 ? port : 0;
  } catch {
    return 0; // the first start
  }
}

function listen(server: Server, port: number): Promise<number> {
  return new Promise((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, '127.0.0.1', () => {
      server.off('error', reject);
      resolve((server.address() as AddressInfo).port);
    });
  });
}

async function answer(folder: string, request: IncomingMessage, response: ServerResponse): Promise<void> {
  const file = await findFile(folder, request.url ?? '/');
  const content = file && (await readFile(file).catch(() => undefined));
  if (!content) {
    response.writeHead(404).end();
    return;
  }
  // What a window keeps is compiled already when the next one opens.
  const version = `"${createHash('sha256').update(content).digest('hex')}"`;
  const caching = { 'Cache-Control': cacheControlOf(file), ETag: version };
  if (request.headers['if-none-match'] === version) {
    response.writeHead(304, caching).end();
    return;
  }
  const type = types[extname(file)] ?? 'application/octet-stream';
  response
    .writeHead(200, { 'Content-Type': type, 'X-Content-Type-Options': 'nosniff', ...caching })
    .end(content);
}

/** Addresses without a file are pages of the application, which finds its way itself. */
async function findFile(folder: string, url: string): Promise<string | undefined> {
  const path = URL.parse(url, 'http://localhost')?.pathname;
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
