import type { Server } from '../server';
import { readBody, text } from './answers';

/** Also from people who could not log in. */
export async function takeErrorReport(_: Server, request: Request): Promise<Response> {
  const field = await readBody(request);
  const [comment, log] = [field('comment')?.trim(), field('log')?.trim()];
  if (!comment || !log) return text('An error report needs a comment and a log.', 400);
  console.log(`An error report of ${log.length} characters has arrived.`);
  return text('');
}

/** What a server knows of a call, for whoever looks for a fault. */
export function showCallReport(_: Server, request: Request): Response {
  const id = Number(new URL(request.url).searchParams.get('voipCallId'));
  const body = `<br/>\n<b>Call ${id}</b><ul><li>INVITE</li><li>180 Ringing</li><li>200 OK</li><li>BYE</li></ul>`;
  return new Response(body, { headers: { 'Content-Type': 'text/html' } });
}
