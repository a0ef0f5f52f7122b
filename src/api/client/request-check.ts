import { Query, QueryContent, type QueryMessage } from '../contract/envelope';

/** Fails for what only a programmer can get wrong; tells whether the request holds its last message. */
export function expectIncompleteQuery(...messages: readonly QueryMessage[]): boolean {
  if (!messages.length) throw new Error('No Content.');
  let last = false;
  messages.forEach((message, index) => {
    if (last) throw new Error('No content expected after last=true.');
    if (index === 0 && !(message instanceof Query)) {
      throw new Error(
        'First message of a request or first message after a last==true querycontent must be a Query.',
      );
    }
    if (!(message instanceof QueryContent)) {
      throw new Error('All followup messages of a request must be a QueryContent.');
    }
    last = message.last;
  });
  return last;
}

export function expectCompleteQuery(...messages: readonly QueryMessage[]): void {
  if (!expectIncompleteQuery(...messages)) throw new Error('Last message of a request must have last=true.');
}
