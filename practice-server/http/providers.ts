/*
 * Plays a login at an outside provider, from the list of providers to the closing page. The
 * provider's page has one link per account, and following it redirects to the result page, with a
 * login entered on the way if the user is known. The query of the provider's page travels along in
 * each link, so it is still there for setLoginCookies().
 */
import { randomUUID } from 'node:crypto';
import type { Server } from '../server';
import { json } from './answers';
import { setLoginCookies } from './connection';

/** The outside identity providers that a login page can offer; here the company's own directory. */
export function listProviders(server: Server): Response {
  const provider = {
    displayName: 'Firmenkonto',
    loginUrl: `${server.url}v2/openid/start`,
    openInNativeBrowser: false,
  };
  return json({ providers: [provider], uuid: randomUUID(), host: `localhost:${server.port}`, sls: true });
}

/** Stands for the provider's page: choosing a name is all the proof it wants. */
export function showProvider(server: Server, request: Request): Response {
  // Each link already has a query that starts with user=, so ?a=1 has to become &a=1.
  const wishes = new URL(request.url).search.replace('?', '&');
  const links = server.logins.accounts.map(
    ({ user }) => `<li><a href="login?user=${user.userName}${wishes}">${user.userDisplayName}</a></li>`,
  );
  return showPage('Firmenkonto', `<ul>${links.join('')}</ul>`);
}

export function logInAtProvider(server: Server, request: Request): Response {
  const query = new URL(request.url).searchParams;
  const account = server.logins.findAccount(query.get('user') ?? undefined);
  // An unknown user is redirected as well, told apart only by the correlationId in the address,
  // and no login is entered.
  const result = account ? '/v2/openid/result' : '/v2/openid/result?correlationId=Unknown+user';
  const answer = new Response(null, { status: 302, headers: { Location: result } });
  if (account) setLoginCookies(server, answer, server.logins.enter(account, {}), query);
  return answer;
}

export const showResult = () => showPage('Angemeldet', '<p>Sie können dieses Fenster schließen.</p>');

const showPage = (title: string, content: string) =>
  new Response(
    `<!doctype html><html lang="de"><meta charset="utf-8"><link rel="icon" href="data:,"><title>${title}</title><h1>${title}</h1>${content}`,
    { headers: { 'Content-Type': 'text/html' } },
  );
