/*
 * Runs one local HTTP server and tries three uses in order: an address in a scheme of the host, a
 * question about a key if the path starts with a random secret, and otherwise a bare page with the
 * anchor's title. The question address ends in a slash, so a page's id can simply be appended.
 */
import { randomUUID } from 'node:crypto';
import { createServer, type IncomingMessage } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { KeyInput } from './page/protocol';
import { answerScheme } from './protocol';

/** Serves the anchor's page and those of the host, and answers pages that wait for the host before a key press goes on. */
export async function startQuestionServer(
  anchorTitle: string,
  heldBack: (webContentsId: number, input: KeyInput) => boolean,
): Promise<{ anchorUrl: string; questionUrl: string }> {
  const secret = `/${randomUUID()}/`;
  const server = createServer(async (request, response) => {
    if (await answerScheme(request, response)) return;
    // Pages of other origins ask too, and without this they couldn't read the answer.
    response.setHeader('Access-Control-Allow-Origin', '*');
    response.setHeader('Content-Type', 'text/html');
    if (!request.url?.startsWith(secret)) return void response.end(`<title>${anchorTitle}</title>`);
    const id = Number(request.url.slice(secret.length));
    response.end(heldBack(id, JSON.parse(await bodyOf(request))) ? 'held back' : '');
  });
  // Port 0 has the system pick a free one, known only after listening has begun.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  server.unref();
  const anchorUrl = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  return { anchorUrl, questionUrl: anchorUrl + secret };
}

async function bodyOf(request: IncomingMessage): Promise<string> {
  const parts: Buffer[] = [];
  for await (const part of request) parts.push(part);
  return Buffer.concat(parts).toString();
}
