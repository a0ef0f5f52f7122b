import { beforeEach, describe, expect, test, vi } from 'vitest';
import type { BidiObservable, Chunk, LoginStatus, QueryCallback } from '../contract/api-client';
import { isA, isEmpty, isText } from '../contract/api-client';
import { ApiClientError } from '../contract/api-client-error';
import { Cancel, QueryBuilder, QueryContent, QueryContentBuilder } from '../contract/envelope';
import { DaoUpdateResponse } from '../messages/data-access';
import { defaultConnectionSettings } from '../transport/settings';
import { ApiClientServiceImpl } from './api-client-service';
import { expectIncompleteQuery } from './request-check';
import { ClockQueryHandler } from './test-data';
import { FakeServer } from './testing';

let server: FakeServer;
let client: ApiClientServiceImpl;

beforeEach(() => {
  server = new FakeServer();
  client = new ApiClientServiceImpl(server, { ...defaultConnectionSettings, allowAnonymous: false });
  client.connect();
});

/** Lets everything happen that waits for nothing but its turn. */
const settle = () => new Promise<void>((resolve) => setImmediate(resolve));

const sentPaths = () => server.current.sent.map(({ p }) => p);
const query = (path: string, content?: string) =>
  client.simplePromiseSingleResponse(isText, QueryBuilder.query(path, content));

/** Notes what an observable does, failures by their type. */
function follow<T>(source: { subscribe: BidiObservable<T>['subscribe'] }): unknown[] {
  const seen: unknown[] = [];
  source.subscribe({
    next: (value) => seen.push(value),
    error: (error) => seen.push(error instanceof ApiClientError ? error.type : error),
    complete: () => seen.push('complete'),
  });
  return seen;
}

describe('a request', () => {
  const answer = (c: unknown, more = {}) => ({ st: 'S', sub: false, l: true, c, ...more });

  test.each<[string, object[], unknown]>([
    ['its answer', [answer('hello')], 'hello'],
    ['a content of another class', [answer(5)], 'UnexpectedMessages'],
    ['two contents', [answer('a', { l: false }), { c: 'b', l: true }], 'UnexpectedMessages'],
    ['a refusal', [answer('no', { st: 'E' })], 'ErrorStatus'],
    ['an error', [{ error: 'NOT_FOUND', l: true }], 'ErrorResponse'],
    ['an error of the connection', [{ error: 'Timeout', l: true }], 'Timeout'],
    ['an end without an answer', [{ cancel: 1 }], 'ApiError'],
    ['a subscription', [answer('hello', { sub: true })], 'ApiError'],
  ])('for one content gets %s', async (_, messages, expected) => {
    server.current.logIn();
    const result = query('/a').catch((error: ApiClientError) => error.type);
    await settle();
    for (const message of messages) server.current.push({ id: server.current.idOf('/a'), ...message });
    expect(await result).toBe(expected);
  });

  test('for several contents gets them in their order', async () => {
    server.current.logIn();
    const result = client.simplePromiseAggregate(isText, QueryBuilder.query('/a'));
    await settle();
    server.current.answer('/a', 'one', { l: false });
    server.current.push({ id: server.current.idOf('/a'), c: 'two', l: false });
    server.current.push({ id: server.current.idOf('/a'), c: 'three', l: true });
    expect(await result).toEqual(['one', 'two', 'three']);
  });

  test('can hold several contents, and only its own class of answer', async () => {
    server.current.logIn();
    const first = QueryBuilder.query('/a', 'one');
    first.last = false;
    const more = [QueryContentBuilder.contentChunk('two'), QueryContentBuilder.contentLast('three')];
    const result = client.simplePromiseSingleResponse(isA(DaoUpdateResponse), first, ...more);
    await settle();
    expect(server.current.sent).toMatchObject([
      { id: '0', p: '/a', c: 'one', l: false },
      { id: '0', c: 'two', l: false },
      { id: '0', c: 'three', l: true },
    ]);
    server.current.answer('/a', DaoUpdateResponse.of({ ids: [7] }));
    expect(await result).toEqual(DaoUpdateResponse.of({ ids: [7] }));
  });

  test('without content in its answer ends empty', async () => {
    server.current.logIn();
    const result = client.simplePromiseSingleResponse(isEmpty, QueryBuilder.query('/a'));
    await settle();
    server.current.answer('/a', undefined);
    expect(await result).toBeUndefined();
  });

  const open = QueryBuilder.subscribeStart('/a');
  test.each<[string, () => unknown]>([
    ['No Content.', () => expectIncompleteQuery()],
    ['must be a Query', () => client.executeQuery(() => {}, QueryContent.of({}) as never)],
    [
      'No content expected after last=true.',
      () => client.executeQuery(() => {}, QueryBuilder.query('/a'), QueryContent.of({})),
    ],
    ['must be a QueryContent', () => client.executeQuery(() => {}, open, new Cancel() as never)],
    ['must have last=true', () => client.simplePromiseAggregate(isText, open)],
    ['Subscribe not supported', () => client.simplePromiseAggregate(isText, QueryBuilder.subscribe('/a'))],
  ])('that is malformed fails at once: %s', (message, run) => {
    expect(run).toThrow(message);
  });

  test('reports what the connection could not deliver', async () => {
    server.current.logIn();
    server.current.acknowledge = () => Promise.resolve('TooLarge');
    await expect(query('/a')).rejects.toMatchObject({
      type: 'ErrorResponse',
      errorMessage: { error: 'TooLarge' },
    });
    server.current.acknowledge = () => Promise.resolve('ConnectionError');
    await expect(query('/b')).rejects.toMatchObject({ type: 'ConnectionError', requestInfo: '/b' });
  });
});

describe('a subscription', () => {
  test('delivers every push, until the server ends it', async () => {
    server.current.logIn();
    const seen = follow(client.simpleObserve(isText, QueryBuilder.subscribe('/a')));
    await settle();
    server.current.answer('/a', 'one', { sub: true, l: false });
    server.current.push({ id: server.current.idOf('/a'), c: 'two', l: true });
    server.current.answer('/a', 'three', { sub: true });
    server.current.answer('/a', 'four');
    server.current.answer('/a', 'five');
    const chunk = (content: string, last = true): Chunk<string> => ({ content, last });
    expect(seen).toEqual([chunk('one', false), chunk('two'), chunk('three'), chunk('four'), 'complete']);
  });

  test('can come batch by batch', async () => {
    server.current.logIn();
    const seen = follow(client.simpleObserveAggregate(isText, QueryBuilder.subscribe('/a')));
    await settle();
    server.current.answer('/a', 'one', { sub: true, l: false });
    server.current.push({ id: server.current.idOf('/a'), c: 'two', l: true });
    server.current.answer('/a', 'three', { sub: true });
    expect(seen).toEqual([['one', 'two'], ['three']]);
  });

  test.each<[string, object, string]>([
    ['an error', { error: 'BROKEN', l: true }, 'ErrorResponse'],
    ['a cancel', { cancel: 1 }, 'ApiError'],
    ['a content without an answer before it', { c: 'x', l: true }, 'UnexpectedMessages'],
    ['a content of another class', { st: 'S', sub: true, l: true, c: 5 }, 'UnexpectedResponseContent'],
  ])('ends with %s', async (_, message, expected) => {
    server.current.logIn();
    const seen = follow(client.simpleObserveSingleResponse(isText, QueryBuilder.subscribe('/a')));
    await settle();
    server.current.answer('/a', 'one', { sub: true });
    server.current.push({ id: server.current.idOf('/a'), ...message });
    expect(seen).toEqual(['one', expected]);
  });

  test('tells the server when nobody listens any more', async () => {
    server.current.logIn();
    const subscription = client.simpleObserve(isText, QueryBuilder.subscribe('/a')).subscribe();
    await settle();
    subscription.unsubscribe();
    expect(server.current.sent.at(-1)).toEqual({ id: '0', cancel: 1 });
  });

  test('takes further contents, also before it runs', async () => {
    const observable = client.bidiObserveSingleResponse(isText, QueryBuilder.subscribeStart('/a', 'one'));
    expect(observable.send('two')).toBe('Queued');
    const subscription = observable.subscribe();
    expect(observable.send('three')).toBe('Sent');
    server.current.logIn();
    expect(observable.send('four', true)).toBe('Sent');
    expect(observable.send('five')).toBe('LastAlreadySent');
    subscription.unsubscribe();
    expect(observable.send('six')).toBe('Closed');
    await settle();
    const contents = server.current.sent.map(({ c, l, cancel }) => (cancel ? 'cancel' : [c, l]));
    expect(contents).toEqual([['one', false], ['two', false], ['three', false], ['four', true], 'cancel']);
    expect(follow(observable)).toEqual([
      expect.objectContaining({ message: expect.stringContaining('twice') }),
    ]);
  });

  test('that is permanent starts again in every new session', async () => {
    server.current.logIn('session-1');
    const seen = follow(
      client.permanentSubscription(() =>
        client.simpleObserveSingleResponse(isText, QueryBuilder.subscribe('/a')),
      ),
    );
    await settle();
    server.current.answer('/a', 'one', { sub: true });
    server.current.logIn('session-2');
    await vi.waitFor(() => expect(sentPaths()).toEqual(['/a', '/a']));
    server.current.answer('/a', 'two');
    await settle();
    server.current.logIn('session-3');
    await vi.waitFor(() => expect(sentPaths()).toEqual(['/a', '/a', '/a']));
    server.current.answer('/a', 'three', { sub: true });
    server.current.push({ id: server.current.idOf('/a'), error: 'FORBIDDEN' });
    expect(seen).toEqual(['one', 'two', 'three', 'ErrorResponse']);
  });
});

describe('a session', () => {
  test('starts what has waited for it, once and in order', async () => {
    const control = client.executeQuery(vi.fn<QueryCallback>(), QueryBuilder.query('/cancelled'));
    for (const path of ['/a', '/mfa/auth', '/b']) void query(path).catch(() => {});
    control.cancel();
    await settle();
    expect(sentPaths()).toEqual([]);

    server.current.report({ uuid: 'session-1', mfaRequired: true });
    await settle();
    expect(sentPaths()).toEqual(['/mfa/auth']);
    expect(client.onConnectionReadyOrMfaRequired.value).toBe(true);

    server.current.logIn('session-1');
    server.current.logIn('session-1');
    await settle();
    expect(sentPaths()).toEqual(['/mfa/auth', '/a', '/b']);
    expect(client.onConnectionReady.value).toBe(true);
  });

  test('takes its open requests with it, and nothing of it reaches the next one', async () => {
    server.current.logIn('session-1');
    const states: unknown[] = [];
    client.onConnectionReset.on((uuid) => states.push([uuid, client.onConnectionReady.value]));
    client.onNewConnectionReady.on((uuid) => states.push(uuid));
    const lost = query('/a').catch((error: ApiClientError) => error.type);
    const open = client.bidiObserve(isText, QueryBuilder.subscribeStart('/b'));
    const seen = follow(open);
    await settle();

    server.current.logIn('session-2');
    expect(await lost).toBe('Disconnect');
    expect(seen).toEqual(['Disconnect']);
    expect(open.send('more')).toBe('Closed');
    server.current.answer('/a', 'late');
    void query('/c');
    await settle();
    expect(sentPaths()).toEqual(['/a', '/b', '/c']);
    expect(states).toEqual([['session-2', false], 'session-2']);
  });

  test('can be answered without a server in development', async () => {
    vi.useFakeTimers({
      now: new Date(2030, 0, 1, 12, 34, 56),
      toFake: ['setTimeout', 'clearTimeout', 'Date'],
    });
    client.testData.addTestdataProvider('/clock', new ClockQueryHandler());
    expect(() => client.testData.addTestdataProvider('/clock', new ClockQueryHandler())).toThrow(
      'already registered: /clock',
    );
    server.current.logIn();
    const times: string[] = [];
    const clock = client.simpleObserveSingleResponse(isText, QueryBuilder.subscribe('/clock', 1000));
    const subscription = clock.subscribe((time) => times.push(time));
    await settle();
    vi.advanceTimersByTime(2000);
    subscription.unsubscribe();
    vi.advanceTimersByTime(2000);
    vi.useRealTimers();
    expect(times).toEqual(['00:34:57.000', '00:34:58.000']);
    expect(server.current.sent).toEqual([{ id: '0', cancel: 1 }]);
  });

  test('lives on while the connection is away for a moment', async () => {
    server.current.logIn();
    const seen = follow(client.simpleObserveSingleResponse(isText, QueryBuilder.subscribe('/a')));
    await settle();
    server.current.report({ uuid: 'session-1', online: false, errorMessage: 'lost' });
    server.current.logIn();
    server.current.answer('/a', 'one', { sub: true });
    expect(seen).toEqual(['one']);
    expect(client.onLoginChanged.value).toBe('Authenticated');
  });

  test('pauses at 50 unanswered messages until fewer than 25 are left', async () => {
    server.current.logIn();
    const answers: (() => void)[] = [];
    server.current.acknowledge = () =>
      new Promise((resolve) => {
        answers.push(() => resolve('Acknowledged'));
      });
    const control = client.executeQuery(() => {}, QueryBuilder.subscribeStart('/a'));
    control.sendMessage(...Array.from({ length: 80 }, (_, i) => QueryContentBuilder.contentChunk(i)));
    await settle();
    expect(server.current.sent).toHaveLength(50);

    for (const answer of answers.splice(0, 25)) answer();
    await settle();
    expect(server.current.sent).toHaveLength(50);
    answers.shift()!();
    await settle();
    expect(server.current.sent).toHaveLength(50 + 26);
  });

  test('survives what the server should never send, and callers that fail', async () => {
    server.current.logIn();
    client.executeQuery(() => {
      throw new Error('caller');
    }, QueryBuilder.query('/bad'));
    const good = query('/good');
    await settle();
    for (const json of [
      null,
      7,
      'text',
      [],
      {},
      { id: 'unknown', l: true, c: 1 },
      { t: 'DaoUpdateResponse' },
    ]) {
      server.current.push(json as never);
    }
    server.current.answer('/bad', 'x');
    server.current.answer('/good', 'fine');
    expect(await good).toBe('fine');
  });
});

describe('the connection', () => {
  test('is followed by one login status', () => {
    const statuses: LoginStatus[] = [];
    client.onLoginChanged.on((status) => statuses.push(status));
    const expectedUsers: unknown[] = [];
    client.onLoginRequired.on((userName) => expectedUsers.push(userName));
    server.current.report({ online: false, userName: 'anna' });
    expect(client.onConnectionStatus.value?.loggedIn).toBe(false);
    server.current.askForLogin('anna');
    server.current.report({ uuid: 'session-1', mfaRequired: true });
    server.current.logIn('session-1');
    server.current.report({ uuid: 'session-2' });
    expect(statuses).toEqual(['Unknown', 'NotLoggedIn', 'MfaRequired', 'Authenticated', 'NotLoggedIn']);
    expect(expectedUsers).toEqual(['anna']);

    client.connect({ ...client.settings, allowAnonymous: true });
    server.current.report({ uuid: 'session-3' });
    expect(client.onLoginChanged.value).toBe('Anonymous');
  });

  test('of a guest follows nothing that belongs to an account', async () => {
    client.connect({ ...client.settings, allowAnonymous: true, guestData: 'invitation' });
    server.current.report({ uuid: 'session-1' });
    for (const path of ['/access/settings', '/guest/call/subscribe'])
      follow(client.bidiObserve(isText, QueryBuilder.subscribe(path)));
    void query('/call/send').catch(() => {});
    await settle();
    expect(sentPaths()).toEqual(['/guest/call/subscribe', '/call/send']);
  });

  test('that was replaced is closed and no longer heard', async () => {
    server.current.logIn();
    const lost = query('/a').catch((error: ApiClientError) => error.type);
    await settle();
    const former = server.current;
    client.connect();
    expect(await lost).toBe('Disconnect');
    expect(former.closed).toBe(true);
    former.logIn('session-2');
    former.askForLogin();
    expect(client.onLoginChanged.value).toBe('NotLoggedIn');
    expect(client.onConnectionStatus.value?.online).toBe(false);
  });

  test.each([
    ['no password', { username: 'anna', password: ' ' }, 'MISSING_OPTIONS'],
    ['no user', { password: 'secret' }, 'MISSING_OPTIONS'],
    ['nobody to act for', { username: 'anna', originalUsername: '', password: 'secret' }, 'MISSING_OPTIONS'],
    ['no connection', { username: 'anna', password: 'secret' }, 'SERVER_ERROR'],
  ])('answers a login with %s', async (_, credentials, error) => {
    await client.disconnect();
    expect(await client.login(credentials)).toEqual({ success: false, error });
  });

  test('leads to stored documents', () => {
    const data = 'http://localhost:8190/v2/api/data/';
    expect(client.getDocumentImageUrl(7)).toBe(`${data}documentImage.dat?documentId=7`);
    expect(client.getDocumentDownloadUrl(7, 'image/png')).toBe(
      `${data}documentImage.dat?documentId=7&mimeType=image%2Fpng&download=true`,
    );
    expect(client.getAttachmentDownloadUrl('a&b')).toBe(`${data}attachment.dat?attachmentId=a%26b`);
  });
});
