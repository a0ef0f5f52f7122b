/*
 * Runs real connections against a TestServer whose clock the tests move by hand, so minutes of
 * waiting pass at once. A test connects through setUp, bends the server (reachable, loses,
 * latency, random, answers), lets time pass and then compares the recorded requests, the messages
 * taken and the reported statuses. The order of these steps matters: a change to the server only
 * affects what happens after it, and timers run only while the clock passes. Several durations lie
 * just before or after a limit in connection.ts and have to move with it.
 */
import { describe, expect, it, vi } from 'vitest';
import type { ConnectionSettings, SendResult } from '../contract/connection';
import { frameLimit } from './frames';
import { connectTo, TestServer } from './testing';

/**
 * The constructor of the connection starts the first attempt by itself, so whatever that attempt
 * should meet has to be set in `prepare`. `count` covers the whole life of the server, including
 * the requests made during setUp.
 */
async function setUp(settings?: Partial<ConnectionSettings>, prepare?: (server: TestServer) => void) {
  const server = new TestServer();
  prepare?.(server);
  const client = connectTo(server, settings);
  await server.clock.pass(10);
  const count = (what: string) => server.requests.filter((request) => request.what === what).length;
  return { ...client, server, clock: server.clock, count };
}

/**
 * Reachability goes first, so that attempts made after the cut already find no network.
 */
function loseNetwork(server: TestServer): void {
  server.reachable = false;
  server.cut();
}

/** The most requests that came within three seconds. */
const mostAtOnce = (server: TestServer) =>
  Math.max(
    ...server.requests.map(
      ({ what, at }) =>
        server.requests.filter((r) => r.what === what && r.at >= at && r.at < at + 3000).length,
    ),
  );

describe('a new connection', () => {
  it('introduces itself, opens a socket and reports who is logged in', async () => {
    const { server, status } = await setUp({
      hostName: 'desk',
      serverMaxSequenceNumber: 150,
      clientInfo: 'App',
    });
    // The id differs from run to run and is only checked for its form. The exact comparison of the
    // rest also fails when a parameter is added.
    const { id, ...params } = Object.fromEntries(server.requests[0]!.url.searchParams);
    expect(id).toMatch(/^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/);
    expect(params).toEqual({
      client: 'App',
      hostName: 'desk',
      api: '0.0.0',
      uuid: 'installation',
      serverMaxSequenceNumber: '150',
    });
    expect(status()).toMatchObject({
      online: true,
      uuid: 'session-1',
      userName: 'anna',
      mfaRequired: false,
      currentTransportName: 'websocket',
      serializationScheme: 'json',
    });
  });

  it('takes the next transport when the first one does not answer', async () => {
    const { server, connection, received, status } = await setUp(
      { protobufMinimumServerVersion: '1.0.0' },
      (server) => {
        server.transports = ['websocket', 'websocketprotobuf'];
        server.refuses = (url) => url.pathname.includes('protobuf');
      },
    );
    expect(status()).toMatchObject({ currentTransportName: 'websocket', uuid: 'session-1' });

    // The end of the session forces a new initialisation, which reads the offered transports
    // afresh. A method that was refused for one session therefore gets another chance in the next.
    server.refuses = () => false;
    server.session.end();
    await server.clock.pass(1000);
    expect(status()).toMatchObject({ currentTransportName: 'websocketprotobuf', uuid: 'session-2' });
    void connection.send({ protobuf: new TextEncoder().encode('hello') }, 0);
    server.session.send('hi');
    await server.clock.pass(10);
    expect([server.taken, received]).toEqual([['hello'], [{ protobuf: new TextEncoder().encode('hi') }]]);
  });

  it('tells the version of a server that is too old, and looks now and then whether it was updated', async () => {
    const { server, status, clock, count } = await setUp({ minServerApiVersion: '99' });
    expect(status()).toMatchObject({
      online: false,
      serverApiVersion: '1.0.0',
      errorMessage: expect.stringContaining('99'),
    });
    // Checks come once a minute while the server is too old: at about 0, 60, 120 and 180 s, which
    // makes four. The one at 240 s falls into the next wait and meets the new version.
    await clock.pass(200_000);
    expect([count('init'), count('socket')]).toEqual([4, 0]);
    server.answers.init = () => ({ ...(server.answer('init') as object), serverApiVersion: '99.1' });
    await clock.pass(60_000);
    expect(status()).toMatchObject({ online: true, errorMessage: undefined });
  });

  it('asks for a login where nobody is logged in, and opens no socket', async () => {
    const { told, count, status } = await setUp(
      { enforceUserName: 'bert' },
      (server) => (server.user = undefined),
    );
    // The enforced name is handed to the login callback. No retry is scheduled in this state,
    // since initialise returns right after asking.
    expect(told.loginsRequired).toEqual(['bert']);
    expect([count('socket'), status()?.online]).toEqual([0, false]);
  });
});

describe('a lost socket', () => {
  it('is replaced without a loss', async () => {
    const { server, clock, connection, received, statuses, count } = await setUp();
    server.cut();
    const sent = connection.send({ json: '"a"' }, 1000);
    server.session.send('"b"');
    await clock.pass(500);
    expect([await sent, server.taken, received]).toEqual(['Acknowledged', ['"a"'], [{ json: 'b' }]]);
    // The first false is reported when the session is offered, before its socket opens. The second
    // one is the cut.
    expect(statuses.map(({ online }) => online)).toEqual([false, true, false, true]);
    // A single init proves that the second socket went on with the old session instead of asking
    // for another.
    expect(count('init')).toBe(1);
  });

  it('is replaced after a minute without network, with few attempts', async () => {
    const { server, clock, connection, status, count } = await setUp();
    server.random = () => 0;
    server.reachable = false;
    server.cut();
    await clock.pass(1);
    // The first message runs out of time at 30 s, while the network is still gone. The second has
    // 60 s and is delivered after the return, which comes early enough for session-1, as a session
    // is taken up again within 60 s of being online.
    const results = [connection.send({ json: '1' }, 30_000), connection.send({ json: '2' }, 60_000)];
    await clock.pass(40_000);
    expect(status()).toMatchObject({ online: false, errorMessage: expect.stringContaining('fetch failed') });
    expect(mostAtOnce(server)).toBeLessThan(6);

    server.reachable = true;
    await clock.pass(15_000);
    expect(status()).toMatchObject({ online: true, uuid: 'session-1', errorMessage: undefined });
    expect(await Promise.all(results)).toEqual(['Timeout', 'Acknowledged']);
    expect(count('init')).toBeLessThan(10);
  });

  it('is replaced soon, however many lines have broken before', async () => {
    const { server, clock, status } = await setUp();
    server.random = () => 0.99;
    for (let i = 0; i < 10; i++) {
      server.cut();
      // No line holds for the 5000 ms that would set the failures back to zero. They are capped at
      // 2 instead whenever an answered line breaks, so the tenth wait is no longer than the third,
      // even with a random value near its upper end.
      await clock.pass(4500);
      expect(status()).toMatchObject({ online: true, uuid: 'session-1' });
    }
  });

  // The columns are the disturbance, the time after which the call must be settled, its result,
  // and what the server has taken in the end. A failed attempt drops the urgent call with
  // ConnectionError, but a message without `otherwise` stays queued. In the unnoticed case the
  // call runs into its own 5000 ms, and its `otherwise` goes out in its place.
  it.each<[string, (server: TestServer) => void, number, SendResult, string[]]>([
    ['for a moment', (server) => server.cut(), 500, 'Acknowledged', ['"call"', '"later"']],
    ['for long', (server) => loseNetwork(server), 1500, 'ConnectionError', ['"later"']],
    ['unnoticed', (server) => (server.loses = () => true), 6500, 'Timeout', ['"cancel"', '"later"']],
  ])('that is gone %s delays a call by seconds at most', async (_, disturb, msecs, expected, taken) => {
    const { server, clock, connection } = await setUp();
    disturb(server);
    await clock.pass(1);
    const results: SendResult[] = [];
    const call = connection.send({ json: '"call"', otherwise: { json: '"cancel"' } }, 5000);
    void call.then((result) => results.push(result));
    void connection.send({ json: '"later"' }, 0);
    await clock.pass(msecs);
    expect(results).toEqual([expected]);

    Object.assign(server, { reachable: true, loses: () => false });
    // Another cut brings a new socket in each case, over which the messages still unacknowledged
    // are sent again. The exact list also shows that nothing arrives twice.
    server.cut();
    await clock.pass(15_000);
    expect(server.taken).toEqual(taken);
  });

  it('is replaced at once when the network is back', async () => {
    const { server, clock, status } = await setUp();
    server.reachable = false;
    server.cut();
    await clock.pass(20_000);
    server.reachable = true;
    // This goes through forceRecheck, which does not wait for the scheduled retry if the last
    // attempt began over a second ago. That is why 10 ms are enough.
    server.networkBack();
    await clock.pass(10);
    expect(status()).toMatchObject({ online: true, uuid: 'session-1' });
  });

  it.each([
    ['over a slow network', 0, 3500, 30],
    ['soon after a long silence', 120, 50, 15],
  ])('is replaced %s, too, however impatient somebody is', async (_, silence, latency, patience) => {
    const { server, clock, connection, status } = await setUp();
    const insist = async (seconds: number) => {
      for (let second = 0; second < seconds; second++) {
        await clock.pass(1000);
        void connection.forceRecheck();
      }
    };
    // Attempts now hang instead of failing. With somebody insisting each second, forceRecheck lets
    // them run for 5, 5, 10 and 15 s in turn before breaking them off, then begins at 5 again. The
    // longer turns give slow answers a chance, and starting over keeps the wait bounded after a
    // long silence.
    server.latency = () => Number.MAX_SAFE_INTEGER;
    server.cut();
    await insist(silence);
    server.latency = () => latency;
    await insist(patience);
    expect(status()?.online).toBe(true);
  });

  it('leads to a new session when the old one has ended, after a single attempt', async () => {
    const { server, clock, connection, status, count } = await setUp();
    server.loses = () => true;
    const lost = connection.send({ json: '"lost"' }, 0);
    await clock.pass(10);
    // The server forgets the session while the client still believes in it, so the client first
    // tries to go on with it.
    server.sessions.clear();
    server.cut();
    server.loses = () => false;
    await clock.pass(1000);
    expect([await lost, status()?.uuid]).toEqual(['ConnectionError', 'session-2']);
    // The sockets are the first one, one that finds session-1 gone, and one for session-2. The
    // inits are one for each session.
    expect([count('socket'), count('init')]).toEqual([3, 2]);

    void connection.send({ json: '"new"' }, 0);
    await clock.pass(10);
    // The message lost with session-1 is not sent again in session-2: its sender was told
    // ConnectionError and has to decide.
    expect(server.taken).toEqual(['"new"']);
  });

  it('is noticed when the server falls silent, but not right after the machine woke', async () => {
    const { server, clock, status } = await setUp();
    server.loses = () => true;
    await clock.pass(15_000);
    // Neither the 15 s of silence before the sleep nor the minute asleep may count against the
    // server. The line is still up 19 s after waking and has expired by 21 s.
    clock.sleep(60_000);
    await clock.pass(19_000);
    expect(status()?.online).toBe(true);
    await clock.pass(2000);
    expect(status()).toMatchObject({ online: false, errorMessage: 'expired' });
  });
});

describe('a session', () => {
  it('is told when it is offered, and what is sent before its socket opens waits', async () => {
    const { server, clock, connection, status } = await setUp();
    server.session.end();
    server.latency = () => 1000;
    await clock.pass(1900);
    // The session is reported once init is answered, while the socket still needs its own second.
    // The channel has been switched to session-2 by then, so a message sent now belongs to the new
    // session.
    expect(status()).toMatchObject({ online: false, uuid: 'session-2' });
    const sent = connection.send({ json: '"early"' }, 5000);
    await clock.pass(5000);
    expect([await sent, server.taken]).toEqual(['Acknowledged', ['"early"']]);
  });

  it.each<[string, (server: TestServer) => void]>([
    ['an error frame', ({ session }) => session.sendRaw('{"error":"no such session"}')],
    ['a damaged message', ({ session }) => session.sendRaw('1:{"id')],
    ['its end at the server', ({ session }) => session.end()],
  ])('gives way to a new one after %s', async (_, disturb) => {
    const { server, clock, status, count } = await setUp();
    disturb(server);
    await clock.pass(1000);
    // Two sockets, not three: each of these endings marks the session as over, so no socket is
    // spent on trying the old one again.
    expect([status()?.uuid, count('socket')]).toEqual(['session-2', 2]);
  });

  it('gives way to a new one when a message stays missing', async () => {
    const { server, clock, status, received } = await setUp();
    server.session.send('1');
    // The gap holds back the message after it, since messages are not delivered out of order. The
    // client still waits for the missing number at 4.9 s and then gives up the session, and "3"
    // never reaches the receiver.
    server.session.skipNumber();
    server.session.send('3');
    await clock.pass(4900);
    expect(status()?.uuid).toBe('session-1');
    await clock.pass(2000);
    expect([status()?.uuid, received]).toEqual(['session-2', [{ json: 1 }]]);
  });

  it('is not hurried by a server that rejects every one', async () => {
    const { server, clock } = await setUp();
    server.random = () => 0;
    const reject = () => {
      if (server.sessions.size) server.session.sendRaw('go away');
      clock.after(5, reject);
    };
    // The loop arms itself again, so a new session is turned away within 5 ms of existing at the
    // server. Only the growing wait between attempts can keep the number of requests down.
    reject();
    await clock.pass(60_000);
    expect(mostAtOnce(server)).toBeLessThan(5);
  });

  it('survives a message that waits too long for a socket', async () => {
    const { server, clock, connection, status } = await setUp();
    server.latency = () => 10_000;
    server.cut();
    await clock.pass(1000);
    // The first message expires after 5 s, before a socket that takes 10 s can carry it. Neither
    // the session nor the second message may suffer from that.
    const results = [connection.send({ json: '1' }, 5000), connection.send({ json: '2' }, 30_000)];
    await clock.pass(60_000);
    expect([await Promise.all(results), status()?.uuid]).toEqual([['Timeout', 'Acknowledged'], 'session-1']);
  });

  it('gives way to a new one when the server acknowledges nothing', async () => {
    const { server, clock, connection, status } = await setUp();
    // Only acknowledgements vanish, the other frames still pass.
    server.loses = (frame) => String(frame).startsWith('ack');
    const results = Array.from({ length: 51 }, (_, i) => connection.send({ json: `${i}` }, 30_000));
    await clock.pass(33_000);
    expect(status()?.uuid).toBe('session-2');
    // Comparing sets shows that both results occur and that no message is taken for acknowledged.
    expect(new Set(await Promise.all(results))).toEqual(new Set(['ConnectionError', 'Timeout']));
  });

  it('survives a message that is too large', async () => {
    const { server, clock, connection, status } = await setUp();
    // The two quotation marks alone push the first message over the limit. It is turned down
    // before it reaches the server, which is why the session stays the same.
    const results = [`"${'x'.repeat(frameLimit)}"`, '"small"'].map((json) => connection.send({ json }, 0));
    await clock.pass(100);
    expect(await Promise.all(results)).toEqual(['TooLarge', 'Acknowledged']);
    expect([server.taken, status()?.uuid]).toEqual([['"small"'], 'session-1']);
  });

  it('ends when the server calls a message too large, and only that one is to blame', async () => {
    const { server, clock, connection, status } = await setUp();
    // Losing the frames while they are sent leaves both messages unacknowledged when the socket
    // closes.
    server.loses = () => true;
    const results = ['"small"', '"larger"'].map((json) => connection.send({ json }, 0));
    server.loses = () => false;
    // 1009 is the WebSocket close code for a message that is too big. It names no message, so the
    // client has to choose among the unacknowledged ones. The other message just ends with its
    // session.
    server.session.cut(1009);
    await clock.pass(1000);
    expect(await Promise.all(results)).toEqual(['ConnectionError', 'TooLarge']);
    expect(status()).toMatchObject({ online: true, uuid: 'session-2' });
  });

  it('begins anew where an attempt hangs, and ignores its late answer', async () => {
    const late = Promise.withResolvers();
    const { server, clock, connection, status, count } = await setUp({}, (server) => {
      server.answers.init = () => late.promise;
    });
    await clock.pass(2000);
    server.answers = {};
    // The attempt began at 0 and it is now 2010 ms, so it may still run until 5000. The recheck
    // looks again at 3010, 4010 and 5000 ms, and only the last look starts a new attempt.
    void connection.forceRecheck();
    await clock.pass(2900);
    expect(count('init')).toBe(1);
    await clock.pass(100);
    // The first initialise wakes up here, sees that the attempt number has moved on and returns.
    // Without that comparison, bert and his session would replace the current one.
    late.resolve({ uuid: 'late', transports: ['websocket'], userName: 'bert' });
    await clock.pass(1000);
    expect(status()).toMatchObject({ online: true, uuid: 'session-1', userName: 'anna' });
    expect(count('socket')).toBe(1);
  });
});

describe('disturbed from the console', () => {
  // The second column tells what an action costs: disturbing the transport leaves the session
  // alone, while the others end it, `doubleConnect` even twice. An unknown name finds no entry and
  // does nothing.
  it.each([
    ['transport.forceDisconnect', 'session-1'],
    ['transport.doubleConnect', 'session-1'],
    ['skipSendSequence', 'session-2'],
    ['kill', 'session-2'],
    ['doubleConnect', 'session-3'],
    ['no such action', 'session-1'],
  ])('by "%s", the connection goes on with %s', async (action, uuid) => {
    const { server, clock, connection, received, status } = await setUp();
    connection.debugAction(action);
    await clock.pass(10);
    // Its fate depends on the action, so only the last message taken is compared below.
    void connection.send({ json: '"lost or not"' }, 0);
    await clock.pass(1000);
    void connection.send({ json: '"sent"' }, 0);
    server.session.send('1');
    await clock.pass(1000);
    expect([status()?.online, status()?.uuid, server.taken.at(-1)]).toEqual([true, uuid, '"sent"']);
    expect(received).toEqual([{ json: 1 }]);
  });

  it('the connection can be kept from hearing, and made to check itself', async () => {
    const { server, clock, connection, received, statuses } = await setUp();
    connection.debugAction('ignoreIncoming');
    connection.debugAction('startRepeatedRecheck');
    server.session.send('1');
    await clock.pass(3000);
    expect(received).toEqual([]);
    connection.debugAction('unignoreIncoming');
    connection.debugAction('stopRepeatedRecheck');
    // The ignored message comes again with the next socket of the same session, so the line has to
    // be broken once to get it.
    connection.debugAction('transport.forceDisconnect');
    await clock.pass(1000);
    expect(received).toEqual([{ json: 1 }]);
    // Each recheck counts as a moment of waking, and the next report carries that time into the
    // status.
    expect(statuses.at(-1)?.lastSleepWakeDateTime).toBeGreaterThan(statuses[0]!.lastSleepWakeDateTime!);
  });
});

describe('a login', () => {
  const anna = { username: 'anna', password: 'secret', rememberMe: true };

  it('opens a session of its own', async () => {
    const { server, clock, connection, told, status } = await setUp(
      {},
      (server) => (server.user = undefined),
    );
    server.answers.auth = () => {
      server.user = { userName: 'anna' };
      // The two spellings hold opposite values on purpose: the false one must not win.
      return { success: true, remememberMe: true, rememberMe: false };
    };
    expect(await connection.login(anna)).toEqual({ success: true, mfaRequired: false, rememberMe: true });
    await clock.pass(10);
    expect(status()).toMatchObject({ online: true, userName: 'anna', rememberMe: true });
    expect(told.loginsRequired).toHaveLength(1);
  });

  it('leads to the second factor', async () => {
    const { server, clock, connection, status } = await setUp({}, (server) => (server.user = undefined));
    server.answers.auth = () => {
      server.user = { mfaRequired: true, mfaAuthMethods: [{ id: '1', type: 'Otp' }] };
      return { success: true, mfaRequired: true, mfaTrustDevice: true };
    };
    expect(await connection.login(anna)).toMatchObject({ success: true, mfaRequired: true });
    await clock.pass(10);
    expect(status()).toMatchObject({ online: true, mfaRequired: true, mfaTrustDevice: true });

    server.user = { userName: 'anna' };
    // No second factor is played through here. Ending the session makes the client ask for a new
    // offer, which now names a user.
    server.session.end();
    await clock.pass(1000);
    expect(status()).toMatchObject({ online: true, mfaRequired: false, userName: 'anna' });
  });

  it('that fails says why, and then asks again', async () => {
    const { server, clock, connection, told } = await setUp({}, (server) => (server.user = undefined));
    server.answers.auth = () => ({ success: false, error: 'BLOCKED', passwordRules: { minChars: 8 } });
    // The number is read the moment the answer arrives and is still the 1 from setUp. The next
    // question waits for a timer of 0 ms, which needs the clock to pass.
    const result = connection.login(anna).then((answer) => ({ answer, asked: told.loginsRequired.length }));
    await clock.pass(10);
    expect(await result).toEqual({
      answer: { success: false, error: 'BLOCKED', passwordRules: { minChars: 8 } },
      asked: 1,
    });
    expect(told.loginsRequired).toHaveLength(2);
  });

  it('is always answered', async () => {
    const { server, clock, connection, told } = await setUp();
    server.reachable = false;
    expect(await connection.login(anna)).toMatchObject({ success: false, error: 'SERVER_ERROR' });
    await clock.pass(10);
    // A login without an answer returns before the account is touched, so the running session goes
    // on and nobody is asked to log in.
    expect(told.loginsRequired).toEqual([]);
    server.reachable = true;
    expect(await connection.login({ username: 'anna', password: ' ' })).toMatchObject({
      error: 'MISSING_OPTIONS',
    });
    server.answers.auth = () => 'no object';
    expect(await connection.login(anna)).toMatchObject({ success: false, error: 'SERVER_ERROR' });
    await connection.close();
    expect(await connection.login(anna)).toEqual({ success: false, error: 'SERVER_ERROR' });
  });

  it('ends for good, even if the server is out of reach at first', async () => {
    const { server, clock, connection, told, status } = await setUp();
    server.reachable = false;
    server.answers.logout = () => {
      server.user = undefined;
      return { success: true };
    };
    connection.logout(true);
    await clock.pass(1000);
    // The user is gone from the status at once, but the callback waits until the server has
    // confirmed.
    expect([told.logouts, status()?.userName]).toEqual([0, undefined]);

    server.reachable = true;
    await clock.pass(5000);
    expect([told.logouts, told.loginsRequired]).toEqual([1, [undefined]]);
    expect(server.requests.find(({ what }) => what === 'logout')?.url.search).toBe('?removeDevice=true');
  });

  it('that ended while the server was out of reach does not come back with the next page', async () => {
    const { server, clock, connection, status } = await setUp();
    server.reachable = false;
    server.answers.logout = () => {
      server.user = undefined;
      return { success: true };
    };
    connection.logout(true);
    await clock.pass(1000);
    expect(status()).toMatchObject({ logoutPending: true, errorMessage: expect.any(String) });
    await connection.close();

    server.reachable = true;
    // The pending logout outlives the closed connection in the store that the pages share. The new
    // connection finds it in its constructor, together with the choice to remove the device.
    const next = connectTo(server);
    await clock.pass(100);
    expect([next.told.logouts, next.told.loginsRequired, next.status()]).toMatchObject([
      1,
      [undefined],
      { logoutPending: false },
    ]);
    const requests = server.requests.map(({ what }) => what);
    // The order is the point: an init before the logout would find the old login still valid.
    expect(requests.slice(-2)).toEqual(['logout', 'init']);
    expect(server.requests.findLast(({ what }) => what === 'logout')?.url.search).toBe('?removeDevice=true');
  });

  it.each([
    [503, false],
    [500, false],
    [401, true],
    [403, true],
  ])('that a server takes back with %i has ended: %s', async (status, hasEnded) => {
    const { server, clock, connection, told, count } = await setUp();
    server.answers.logout = () => Response.json({}, { status });
    connection.logout(false);
    await clock.pass(3000);
    // With 401 or 403 there is no login left to end, so the logout counts as done after one
    // request. After 500 or 503 it stays pending and is repeated.
    expect([told.logouts, count('logout') > 1]).toEqual(hasEnded ? [1, false] : [0, true]);
    if (hasEnded) return;
    server.answers = {};
    await clock.pass(10_000);
    expect(told.logouts).toBe(1);
  });

  it('ends in other pages without another word to the server, where the next user may be by then', async () => {
    const { server, clock, connection, told, count } = await setUp();
    const other = connectTo(server);
    await clock.pass(10);
    server.answers.logout = () =>
      new Promise((resolve) => clock.after(500, () => resolve({ success: true })));
    connection.logout(false);
    // The first call lets the other page learn of the logout, the second, after the answer at 500
    // ms, that it is settled. The other page waits for its turn, finds no entry left and reports
    // its logout without a request.
    server.logouts.tellPages();
    await clock.pass(550);
    server.logouts.tellPages();
    await clock.pass(1000);
    expect([told.logouts, other.told.logouts, count('logout')]).toEqual([1, 1, 1]);
  });

  it('ends in all pages of the browser, and only one has to tell the server', async () => {
    const { server, clock, connection, count, told } = await setUp();
    const other = connectTo(server);
    await clock.pass(10);
    server.reachable = false;
    connection.logout(false);
    server.logouts.tellPages();
    // The other page gives up its user as soon as it hears of the logout, although the server
    // knows nothing yet.
    expect(other.status()).toMatchObject({ online: false, logoutPending: true });
    expect(other.status()?.userName).toBeUndefined();

    await clock.pass(1300);
    // Both pages may have tried in vain so far, so only the requests from here on count.
    const before = count('logout');
    server.reachable = true;
    void connection.forceRecheck();
    await clock.pass(5);
    server.logouts.tellPages();
    await clock.pass(100);
    expect([told.logouts, other.told.logouts, count('logout') - before]).toEqual([1, 1, 1]);
  });
});

describe('at its owner’s wish', () => {
  it('a connection rests and goes on with the same session', async () => {
    const { server, clock, connection, status, count } = await setUp();
    connection.suspend('hidden');
    server.session.send('"a"');
    // Half a minute passes without a second socket, since the retry timer refuses triggers while
    // the connection is suspended.
    await clock.pass(30_000);
    expect([status()?.online, status()?.suspended, count('socket')]).toEqual([false, true, 1]);

    // The answer is false because the call only resumes the connection, without waiting for the
    // outcome. The session is less than a minute old offline and can be taken up again.
    expect(await connection.forceRecheck()).toBe(false);
    await clock.pass(10);
    expect(status()).toMatchObject({ online: true, suspended: false, uuid: 'session-1' });
  });

  it.each([
    ['at once', 1500, 10],
    ['a moment after the last question', 100, 1000],
  ])(
    'a connection asks again %s where somebody has to log in, who may have done so elsewhere',
    async (_, before, after) => {
      const { server, clock, connection, count } = await setUp({}, (server) => (server.user = undefined));
      await clock.pass(before);
      server.user = { userName: 'anna' };
      // Questions keep a distance of 1000 ms. At 1510 ms that time is over and init goes out
      // immediately; at 110 ms the remaining 890 ms are waited for first.
      void connection.forceRecheck();
      await clock.pass(after);
      expect([count('init'), count('socket')]).toEqual([2, 1]);
    },
  );

  it('a connection checks whether the server is still there', async () => {
    const { server, clock, connection } = await setUp();
    const check = connection.forceRecheck();
    await clock.pass(10);
    expect(await check).toBe(true);
    server.loses = () => true;
    const failing = connection.forceRecheck();
    await clock.pass(30_000);
    expect(await failing).toBe(false);
  });

  it('a connection closes once and ends its session', async () => {
    const { clock, connection, status, count } = await setUp();
    const waiting = connection.send({ json: '1' }, 0);
    // The first call sets `closed` before it waits for the server, so the second returns true
    // without another destroy request.
    expect(await Promise.all([connection.close(), connection.close()])).toEqual([true, true]);
    await clock.pass(60_000);
    expect([count('destroy'), count('socket'), status()?.online, await waiting]).toEqual([
      1,
      1,
      false,
      'ConnectionError',
    ]);
  });

  it('a failing callback costs nothing but itself', async () => {
    const { server, clock, received, status } = await setUp();
    const error = vi.spyOn(console, 'error').mockImplementation(() => {});
    received.push = () => {
      throw new Error('careless');
    };
    server.session.send('1');
    await clock.pass(10);
    // The failing function was an own property that hid the one of Array. With it removed, the
    // array takes messages again. The first message stays lost, and the failure is logged once.
    Reflect.deleteProperty(received, 'push');
    server.session.send('2');
    await clock.pass(10);
    expect([received, status()?.online, error.mock.calls.length]).toEqual([[{ json: 2 }], true, 1]);
  });
});
