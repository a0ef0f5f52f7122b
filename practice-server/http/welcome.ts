import type { Server } from '../server';
import { json, readBody, text } from './answers';

/** The look of the server, or of one of its tenants; our company keeps the application's own. */
export function showBranding(server: Server, _: Request, match: RegExpMatchArray): Response {
  return json(server.faults.branding.get(match[1] ?? '') ?? {});
}

/** Says the same whether there is such a user or not. */
export async function mailPassword(_: Server, request: Request): Promise<Response> {
  const field = await readBody(request);
  return field('userNameOrEmail') ? text('') : text('Nobody was named.', 400);
}
