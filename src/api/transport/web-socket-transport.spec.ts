import { describe, expect, it } from 'vitest';
import type { Frame, SocketHandlers } from './platform';
import { ReceiveQueue } from './receive-queue';
import { SendQueue } from './send-queue';
import { SleepWatch } from './sleep-watch';
import { SimulatedClock } from './testing';
import { type TransportEnd, WebSocketTransport } from './web-socket-transport';

async function setUp({
  binary = false,
  fetchSessionId,
}: {
  binary?: boolean;
  fetchSessionId?: () => Promise<string>;
} = {}) {
  const clock = new SimulatedClock();
  const start = clock.now();
  const written: [number, Frame][] = [];
  const opened: (string | undefined)[] = [];
  const ends: TransportEnd[] = [];
  const received: unknown[] = [];
  let online = 0;
  let socket!: SocketHandlers;

  const receiveQueue = new ReceiveQueue((message) => received.push(message));
  receiveQueue.reset('session');
  const sendQueue = new SendQueue();
  const transport = new WebSocketTransport({
    url: 'ws://server.test/',
    binary,
    session: 'session',
    fetchSessionId,
    platform: {
      clock,
      openSocket(_url, protocol, handlers) {
        opened.push(protocol);
        socket = handlers;
        return { send: (frame) => written.push([clock.now() - start, frame]), close() {} };
      },
    },
    sendQueue,
    receiveQueue,
    sleepWatch: new SleepWatch(start),
    onOnline: () => online++,
    onEnd: (end) => ends.push(end),
  });
  void transport.start();
  await clock.pass(0);
  return { clock, transport, sendQueue, written, opened, ends, received, online: () => online, socket };
}

describe('a socket', () => {
  it('counts as online from the first valid frame on, once', async () => {
    const { socket, online } = await setUp({ binary: true });
    socket.opened();
    socket.received('no session here');
    expect(online()).toBe(0);
    socket.received('pong');
    socket.received('pong');
    expect(online()).toBe(1);
  });

  it('is pinged in every silence and given up after 20 s of it', async () => {
    const { clock, socket, written, ends } = await setUp();
    socket.opened();
    await clock.pass(1000);
    socket.received('pong');
    await clock.pass(19_900);
    expect(written.map(([at]) => at)).toEqual([3600, 6200, 8800, 11_400, 14_000, 16_600, 19_200]);
    expect(ends).toEqual([]);
    await clock.pass(1000);
    expect(ends).toEqual([{ errorMessage: 'expired', sessionOver: false }]);
  });

  it('is given up after 30 s without opening', async () => {
    const { clock, ends } = await setUp();
    await clock.pass(30_000);
    expect(ends).toEqual([]);
    await clock.pass(1000);
    expect(ends).toEqual([{ errorMessage: 'expired', sessionOver: false }]);
  });

  it('has 20 s for its first word, however late it opened', async () => {
    const { clock, socket, ends } = await setUp();
    await clock.pass(25_000);
    socket.opened();
    await clock.pass(19_000);
    expect(ends).toEqual([]);
  });

  it('acknowledges several messages together, and many at once', async () => {
    const { clock, socket, written } = await setUp();
    socket.opened();
    for (let i = 1; i <= 3; i++) socket.received(`${i}:{}`);
    expect(written).toEqual([[0, 'ack:1']]);
    await clock.pass(50);
    expect(written.slice(1)).toEqual([[50, 'ack:3']]);
    for (let i = 4; i <= 14; i++) socket.received(`${i}:{}`);
    expect(written.slice(2)).toEqual([[50, 'ack:14']]);
    await clock.pass(1000);
    expect(written).toHaveLength(3);
  });

  it.each([
    [1006, '', 'Websocket error code 1006', false],
    [1011, 'overload', 'Websocket error code 1011 overload', false],
    [1000, 'session ended', undefined, true],
    [1009, '', 'Websocket error code 1009', true],
  ])('closed with %i "%s" says so', async (code, reason, errorMessage, sessionOver) => {
    const { socket, ends } = await setUp();
    socket.opened();
    socket.closed(code, reason);
    socket.closed(code, reason);
    expect(ends).toEqual([{ errorMessage, sessionOver }]);
  });

  it('is opened with the session’s identifier, unless that came too late', async () => {
    const first = await setUp({ fetchSessionId: async () => 'key' });
    expect(first.opened).toEqual(['key']);

    const late = Promise.withResolvers<string>();
    const { transport, clock, opened, ends } = await setUp({ fetchSessionId: () => late.promise });
    transport.close();
    late.resolve('key');
    await clock.pass(60_000);
    expect([opened, ends]).toEqual([[], []]);
  });

  it('fails without an identifier, and may be tried again', async () => {
    const { ends } = await setUp({ fetchSessionId: () => Promise.reject(new Error('locked')) });
    expect(ends).toMatchObject([{ errorMessage: expect.stringContaining('locked'), sessionOver: false }]);
  });
});
