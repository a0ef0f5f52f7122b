/*
 * Tests Conversation from the outside: JSON messages are decoded, handed to onMessage(), and
 * whatever is sent back is encoded again for comparison. Small handlers that echo, give several
 * contents, push, refuse or fail stand in for real queries. The list of what was heard is shared
 * between say() and the tests, and each say() empties it first, so an expectation sees only what
 * has come since.
 */
import { describe, expect, it } from 'vitest';
import { ApiConverterService } from '#api/codec/api-converter-service';
import { systemClock } from '#foundation/clock';
import { Logins } from '../company/logins';
import type { EnvelopeMessage } from '../session/formats';
import { Conversation } from './conversation';
import { type Exchange, type Handler, Refusal } from './exchange';

const converter = new ApiConverterService();

/** Talks in the JSON of the wire. */
function setUp(user?: string) {
  const open: Exchange[] = [];
  const handlers: Record<string, Handler> = {
    '/echo': (content) => content,
    '/several': () => ['a', 'b', 'c'],
    '/live': (content, exchange) => {
      // Kept so that /tell and the tests can push into this exchange later.
      open.push(exchange);
      return content;
    },
    '/tell': (content) => void open[0]?.answer(content!),
    '/busy': (_, exchange) => void exchange.refuse('No sipphones'),
    '/fail': () => {
      throw new Refusal('BROKEN', 'It broke.');
    },
    '/mfa/echo': (content) => content,
  };
  // login() may return a string instead of a login; the conversation is then set up without one.
  const login = user ? new Logins(systemClock).login({ user, password: 'secret' }) : undefined;
  const heard: unknown[] = [];
  const conversation = new Conversation(
    { uuid: '', login: typeof login === 'string' ? undefined : login },
    new Map(Object.entries(handlers)),
    (message) => heard.push(converter.toJson(message)),
  );
  const say = async (...messages: object[]) => {
    // Emptied in place, since the tests hold this same array; an earlier result has to be checked
    // before the next say().
    heard.length = 0;
    // All messages go in without a pause between them, which the test of their order relies on.
    // Waiting for setImmediate afterwards lets pending promises finish.
    for (const message of messages) conversation.onMessage(converter.fromJson(message) as EnvelopeMessage);
    await new Promise(setImmediate);
    return heard;
  };
  return { say, heard, open, conversation };
}

/**
 * The full form of an answer, with fields replaced by `more`. Further contents of a plain request
 * come without st and sub, so the tests spell those out.
 */
const answer = (c: unknown, more = {}) => ({ id: 1, st: 'S', sub: false, l: true, c, ...more });

describe('a request', () => {
  it('gets one answer when it is complete', async () => {
    const { say, heard } = setUp('anna');
    expect(await say({ id: 1, p: '/echo', l: true, c: 'hello' })).toEqual([answer('hello')]);
    // With l at 0 the request is still incomplete, and nothing may come back yet.
    expect(await say({ id: 1, p: '/echo', l: 0, c: 'a' })).toEqual([]);
    // A message with the same id and no path adds to the open request. Both contents are answered
    // now, and only the second is marked as last.
    expect(await say({ id: 1, l: 1, c: 'b' })).toEqual([
      answer('a', { l: false }),
      { id: 1, l: true, c: 'b' },
    ]);
    expect(heard).toHaveLength(2);
  });

  it('hears of several contents, refusals and failures in their own forms', async () => {
    const { say } = setUp('anna');
    expect(await say({ id: 1, p: '/several' })).toEqual([
      answer('a', { l: false }),
      { id: 1, l: false, c: 'b' },
      { id: 1, l: true, c: 'c' },
    ]);
    // exchange.refuse() gives an ordinary answer with the status E, whereas a thrown Refusal
    // becomes an ErrorMessage.
    expect(await say({ id: 1, p: '/busy' })).toEqual([answer('No sipphones', { st: 'E' })]);
    expect(await say({ id: 1, p: '/fail' })).toEqual([
      { t: 'ErrorMessage', id: 1, error: 'BROKEN', msg: 'It broke.', l: true },
    ]);
    expect(await say({ id: 1, p: '/nowhere' })).toMatchObject([{ error: 'UNKNOWN_PATH' }]);
  });
});

describe('a subscription', () => {
  it('gets every push as a full answer, until it is cancelled', async () => {
    const { say, heard, open } = setUp('anna');
    expect(await say({ id: '7_1', p: '/live', sub: true, c: 1 })).toEqual([
      answer(1, { id: '7_1', sub: true }),
    ]);
    // Nothing is awaited before the check, so a push has to go out at once.
    open[0]!.answer(2);
    expect(heard.at(-1)).toEqual(answer(2, { id: '7_1', sub: true }));

    expect(await say({ id: '7_1', cancel: 1 })).toMatchObject([{ id: '7_1', st: 'C', sub: false, l: true }]);
    open[0]!.answer(3);
    // The one entry is the confirmation of the cancel; the push of 3 after it has left no trace.
    expect(heard).toHaveLength(1);
  });

  it('is answered before what came right behind it has an effect', async () => {
    // The second handler pushes through the first one's exchange, so the first has to have run by
    // then, and its own answer has to go out ahead of the news.
    const heard = await setUp('anna').say(
      { p: '/live', id: 4, sub: true, l: true, c: 'all' },
      { p: '/tell', id: 5, l: true, c: 'news' },
    );
    expect(heard).toMatchObject([{ id: 4, c: 'all' }, { id: 4, c: 'news' }, { id: 5 }]);
  });

  it('that nobody knows is cancelled all the same', async () => {
    expect(await setUp('anna').say({ id: 9, cancel: 1 })).toMatchObject([{ id: 9, st: 'C' }]);
  });
});

// Each row has a user and what comes back from /echo and from /mfa/echo, the latter being open
// without a full login.
it.each([
  [undefined, ['NOT_LOGGED_IN', 'yes']],
  ['clara', ['NOT_LOGGED_IN', 'yes']], // her second factor is missing
  ['anna', ['yes', 'yes']],
])('%s may ask what the login allows', async (user, expected) => {
  const { say } = setUp(user);
  const heard = await say({ id: 1, p: '/echo', c: 'yes' }, { id: 2, p: '/mfa/echo', c: 'yes' });
  // Takes the error where there is one and the content otherwise.
  expect(heard.map((message) => Object(message).error ?? Object(message).c)).toEqual(expected);
});
