import { describe, expect, it } from 'vitest';
import type { ReceivedMessage } from '../contract/connection';
import { frameLimit } from './frames';
import { follows, isNewSequence, ReceiveQueue } from './receive-queue';
import { SendQueue } from './send-queue';

describe('a received number', () => {
  it.each([
    // last delivered, incoming, new
    [100, 101, true],
    [100, 100, false],
    [100, 99, false],
    [100, 140, true],
    [100, 150, true],
    [100, 151, false],
    [100, 51, false],
    [100, 50, true], // the numbering began again
    [-1, 4711, true],
    [0, 4711, true],
    [7, 0, false],
    [7, Number.NaN, false],
    [10, -30, false],
    [10, -16, true],
    [-5, -7, true],
    [-5, 50, true],
    [-5, 51, false],
  ])('after %i: %i is new: %s', (last, incoming, expected) => {
    expect(isNewSequence(last, incoming)).toBe(expected);
  });

  it.each([
    [-1, 5, true],
    [5, 6, true],
    [5, 7, false],
    [150, 1, true],
    [100, 1, false],
    [5, 1, false],
  ])('after %i comes %i: %s', (last, next, expected) => {
    expect(follows(last, next)).toBe(expected);
  });
});

describe('the receive queue', () => {
  const message = (json: unknown): ReceivedMessage => ({ json });

  function setUp() {
    const delivered: unknown[] = [];
    const queue = new ReceiveQueue((received) => delivered.push(received));
    queue.reset('a');
    const receive = (sequence: number, now = 0) =>
      queue.messageReceived('a', sequence, [message(sequence)], now);
    return { queue, delivered, receive };
  }

  it('delivers in order, each once, and nothing of another session', () => {
    const { queue, delivered, receive } = setUp();
    for (const sequence of [5, 7, 7, 5, 6, 7]) receive(sequence);
    queue.messageReceived('b', 8, [message('other')], 0);
    expect(delivered).toEqual([5, 6, 7].map(message));
    expect(queue.getLastReceivedSequence()).toBe(7);
  });

  it('delivers all messages that came under one number', () => {
    const { queue, delivered } = setUp();
    queue.messageReceived('a', 1, [message('a'), message('b')], 0);
    expect(delivered).toEqual([message('a'), message('b')]);
  });

  it('notices a gap that stays open, counted from the last wake-up', () => {
    const { queue, receive } = setUp();
    receive(1);
    expect(queue.checkTimeouts(100_000, 0)).toBe(false);
    receive(3, 1000);
    expect([6000, 6001].map((now) => queue.checkTimeouts(now, 0))).toEqual([false, true]);
    expect(queue.checkTimeouts(6001, 5000)).toBe(false);
    receive(2);
    expect(queue.checkTimeouts(100_000, 0)).toBe(false);
  });

  it.each([
    [9, true],
    [10, false],
    [20, false],
    [21, true], // the numbering began again
    [-1, true],
  ])('acknowledges 20 at once after %i: %s', (acknowledged, expected) => {
    const { queue, receive } = setUp();
    receive(20);
    expect(queue.shouldAckImmediately(acknowledged)).toBe(expected);
  });
});

describe('the send queue', () => {
  function setUp(maxSequence?: number) {
    const results: [string, string][] = [];
    const queue = new SendQueue(maxSequence);
    const add = (json: string, timeoutMsecs = 0, now = 0) =>
      queue.scheduleSend({ json }, timeoutMsecs, now, (result) => results.push([json, result]));
    const take = (now = 0, graceStart = 0) => {
      const entries = [];
      for (;;) {
        const entry = queue.getOneToSend(now, graceStart);
        if (!entry) return entries;
        entries.push([entry.sequence, entry.message.json]);
      }
    };
    return { queue, results, add, take };
  }

  it('confirms everything up to the acknowledged number and sends the rest again, first', () => {
    const { queue, results, add, take } = setUp();
    for (const text of ['a', 'b', 'c']) add(text);
    take();
    add('d');
    queue.serverAcked(2);
    queue.serverAcked(1);
    expect(results).toEqual([
      ['a', 'Acknowledged'],
      ['b', 'Acknowledged'],
    ]);
    queue.unack();
    expect(take()).toEqual([
      [3, 'c'],
      [4, 'd'],
    ]);
  });

  it('begins again after the highest number', () => {
    const { queue, add, take } = setUp(150);
    const taken = [];
    for (let i = 1; i <= 152; i++) {
      add('');
      taken.push(take()[0]?.[0]);
      queue.serverAcked(i);
    }
    expect(taken.slice(-3)).toEqual([150, 1, 2]);
  });

  it('never has more than 50 messages on the way', () => {
    const { queue, add, take } = setUp();
    for (let i = 0; i < 60; i++) add('');
    expect(take()).toHaveLength(50);
    queue.serverAcked(3);
    expect(take()).toHaveLength(3);
  });

  it('gives up what waited too long, but nothing that may have arrived', () => {
    const { queue, results, add, take } = setUp();
    add('written', 1000);
    take();
    queue.unack();
    add('waits', 1000);
    add('patient');
    expect([queue.dropExpired(1000, 0), queue.dropExpired(5000, 4000)]).toEqual([false, false]);
    expect([queue.dropExpired(1001, 0), results]).toEqual([true, [['waits', 'Timeout']]]);
  });

  it('skips what can no longer or never be sent, without a hole in the numbers', () => {
    const { results, add, take } = setUp();
    add('late', 1000);
    add('x'.repeat(frameLimit - 1));
    add('y'.repeat(frameLimit - 2));
    add('z');
    expect(take(1001).map(([sequence]) => sequence)).toEqual([1, 2]);
    expect(results.map(([, result]) => result)).toEqual(['Timeout', 'TooLarge']);
  });

  it('answers everything once at a reset and begins with number 1', () => {
    const { queue, results, add, take } = setUp();
    add('a');
    take();
    add('b');
    queue.reset();
    queue.reset();
    add('c');
    expect(results).toEqual([
      ['a', 'ConnectionError'],
      ['b', 'ConnectionError'],
    ]);
    expect(take()).toEqual([[1, 'c']]);
  });

  it('gives up the largest message when the server found one too large', () => {
    const { queue, results, add, take } = setUp();
    for (const text of ['a', 'bbb', 'cc']) add(text);
    take();
    queue.failLargest();
    expect(results).toEqual([['bbb', 'TooLarge']]);
  });
});
