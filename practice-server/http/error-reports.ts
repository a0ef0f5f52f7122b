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
