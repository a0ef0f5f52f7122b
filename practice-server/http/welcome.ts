import type { Server } from '../server';
import { json, readBody } from './answers';

/** The look of the server, or of one of its tenants; our company keeps the application's own. */
export function showBranding(server: Server, _: Request, match: RegExpMatchArray): Response {
  return json(server.faults.branding.get(match[1] ?? '') ?? {});
}

/** Mails a link for a first password; whether the user exists, it doesn't tell. */
export async function sendPassword({ logins, url }: Server, request: Request): Promise<Response> {
  const field = await readBody(request);
  const account = logins.findAccount(field('userNameOrEmail'));
  if (account)
    console.log(`Mail to ${account.user.userName}: ${url}?resetId=${logins.startPasswordReset(account)}`);
  return json({ success: true });
}
