/*
 * Turns Node's HTTP exchanges into web-standard Request and Response objects and back, so handlers
 * deal only with the latter. A call has to pass the checks of host and origin, then gets its
 * cross-origin headers; OPTIONS ends there. Everything else is read whole, answered by the first
 * route that matches, and written out. Delays and planned failures come from the server's faults
 * and take effect before the routes are looked at.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { Server } from '../server';
import { text } from './answers';
import { destroy, initialise, logIn, logOut } from './connection';
import { sendFile, sendUpload, takeUpload } from './data';
import { showCallReport, takeErrorReport } from './error-reports';
import { isAllowedOrigin, isOwnHost } from './origins';
import { servePage } from './pages';
import { listProviders, logInAtProvider, showProvider, showResult } from './providers';
import { sendPassword, showBranding } from './welcome';

type Answer = Response | Promise<Response>;
type Handler = (server: Server, request: Request, match: RegExpMatchArray) => Answer;

/**
 * The order counts, as the first match wins. The 404 for /v2/ has to stand behind the real /v2/
 * routes and ahead of the last entry, which would otherwise answer an unknown API path with the
 * start page.
 */
const routes: readonly (readonly [method: string, path: RegExp, handler: Handler])[] = [
  ['GET', /^\/v2\/api\/init$/, initialise],
  ['POST', /^\/v2\/api\/auth$/, logIn],
  ['POST', /^\/v2\/api\/logout$/, logOut],
  ['POST', /^\/v2\/api\/initialPassword$/, sendPassword],
  ['GET', /^\/v2\/api\/destroy\/([^/]+)\/?$/, (server, _, match) => destroy(server, match[1]!)],
  ['POST', /^\/v2\/api\/data\/chatUpload$/, takeUpload],
  ['GET', /^\/(?:vxadata|v2\/api\/data)\/chatUpload\/[^/]*$/, sendUpload],
  ['GET', /^\/v2\/api\/data\/\w+\.(dat|wav)$/, sendFile],
  ['GET', /^\/v2\/branding\/branding(?:-(\d+))?\.json$/, showBranding],
  ['GET', /^\/v2\/auth\/providers$/, listProviders],
  ['GET', /^\/v2\/openid\/start$/, showProvider],
  ['GET', /^\/v2\/openid\/login$/, logInAtProvider],
  ['GET', /^\/v2\/openid\/result$/, showResult],
  ['POST', /^\/v2\/api\/errorReport$/, takeErrorReport],
  ['GET', /^\/v2\/viewErrorReport\.html$/, showCallReport],
  [
    'GET',
    /^\/(?:v2\/frontend|frontend\/browser)(\/assets\/.*|\/[^/]+\.txt)$/,
    (server, request, match) => servePage(server.pages, match[1]!, encodingsOf(request)),
  ],
  // Browsers ask for it while a page changes its icon.
  ['GET', /^\/favicon\.ico$/, ({ pages }) => servePage(pages, '/assets/branding/favicon.svg')],
  ['GET', /^\/v2\//, () => text('Not found', 404)],
  [
    'GET',
    /^\//,
    (server, request) => servePage(server.pages, new URL(request.url).pathname, encodingsOf(request)),
  ],
];

const encodingsOf = (request: Request) => request.headers.get('accept-encoding') ?? '';

async function answer(server: Server, request: Request): Promise<Response> {
  const path = new URL(request.url).pathname;
  // A fault is found by path alone, whatever the method. Its delay replaces the server's own, even
  // when it is 0, and a status keeps every handler from running.
  const { delay = server.delay, status, body = '' } = server.faults.pages.get(path) ?? {};
  if (delay) await new Promise<void>((resolve) => server.clock.after(delay, resolve));
  if (status) return text(body, status);
  for (const [method, pattern, handler] of routes) {
    const match = request.method === method && path.match(pattern);
    if (match) return handler(server, request, match);
  }
  return text('Not found', 404);
}

/** The server's HTTP side; whoever starts it decides on the port. */
export function createHttp(server: Server) {
  return createServer(async (incoming, outgoing) => {
    const origin = incoming.headers.origin;
    // Comes before anything else, so a refused call has neither its body read nor a handler run.
    if (!isOwnHost(incoming.headers.host) || !isAllowedOrigin(origin)) {
      outgoing.writeHead(403).end('This server answers pages of this machine only.');
      return;
    }
    // Browsers accept no * together with credentials, so the origin itself is echoed, and Vary
    // tells caches that the answer depends on it.
    if (origin) {
      outgoing.setHeader('Access-Control-Allow-Origin', origin);
      outgoing.setHeader('Access-Control-Allow-Credentials', 'true');
      outgoing.setHeader('Vary', 'Origin');
    }
    if (incoming.method === 'OPTIONS') {
      outgoing.setHeader('Access-Control-Allow-Headers', 'content-type');
      outgoing.writeHead(204).end();
      return;
    }
    try {
      // The inner awaits keep a failed body or a rejected handler inside this try, where it
      // becomes a 400 with the error's text.
      await write(await answer(server, await read(incoming)), outgoing);
    } catch (error) {
      outgoing.writeHead(400).end(String(error));
    }
  });
}

const largestBody = 50_000_000;

export async function read(incoming: IncomingMessage): Promise<Request> {
  const chunks: Uint8Array[] = [];
  let size = 0;
  for await (const chunk of incoming as AsyncIterable<Uint8Array>) {
    size += chunk.length;
    // Checked before the chunk is kept; a body of exactly 50,000,000 bytes still passes.
    if (size > largestBody) throw new Error('This is too large.');
    chunks.push(chunk);
  }
  // Request takes no relative address, hence the host in front. A header with several values
  // becomes one pair for each. An empty body has to be null, since Request throws for a GET with
  // any body.
  return new Request(`http://${incoming.headers.host}${incoming.url}`, {
    method: incoming.method,
    headers: Object.entries(incoming.headers).flatMap(([name, value]) =>
      [value ?? []].flat().map((one): [string, string] => [name, one]),
    ),
    body: chunks.length > 0 ? Buffer.concat(chunks) : null,
  });
}

export async function write(answer: Response, outgoing: ServerResponse): Promise<void> {
  // Appending keeps several Set-Cookie headers apart, and lets a handler's Vary stand beside the
  // one set for the origin.
  for (const [name, value] of answer.headers) outgoing.appendHeader(name, value);
  outgoing.writeHead(answer.status).end(Buffer.from(await answer.arrayBuffer()));
}
