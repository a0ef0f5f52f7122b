import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Protocol } from 'electron';

type Handler = Parameters<Protocol['handle']>[1];

const handlers = new Map<string, Handler>();

/** A scheme of the host's own. The browser knows no new ones, so its pages get names of this machine, which lead to us. */
export const protocol: Pick<Protocol, 'registerSchemesAsPrivileged' | 'handle'> = {
  registerSchemesAsPrivileged() {}, // names of this machine may do all of it
  handle: (scheme, handler) => void handlers.set(scheme, handler),
};

/** For the browser, "app://pages/a" is "http://pages.app.localhost/a". */
export function toBrowser(url: string): string {
  const [, scheme = '', host, rest] = /^([^:]+):\/\/([^/]+)(.*)/s.exec(url) ?? [];
  return handlers.has(scheme) ? `http://${host}.${scheme}.localhost${rest}` : url;
}

export function fromBrowser(url: string): string {
  const [, host, scheme = '', rest] = /^http:\/\/([^/]+)\.([^/.]+)\.localhost(\/.*)/s.exec(url) ?? [];
  return handlers.has(scheme) ? `${scheme}://${host}${rest}` : url;
}

/** Whether this was meant for a scheme of the host. */
export async function answerScheme(
  { url, headers }: IncomingMessage,
  response: ServerResponse,
): Promise<boolean> {
  const address = fromBrowser(`http://${headers.host}${url}`);
  const handler = handlers.get(address.split(':')[0]!);
  if (!handler) return false;
  const answer = await handler(new Request(address, { headers: headers as Record<string, string> }));
  response.writeHead(answer.status, Object.fromEntries(answer.headers));
  response.end(Buffer.from(await answer.arrayBuffer()));
  return true;
}
