import { describe, expect, it, vi } from 'vitest';
import { systemClock } from '#foundation/clock';
import { judgeNumber } from './numbering';
import { type Format, type Link, Session } from './session';

const plain: Format<string> = { read: String, write: (message) => message };

function setUp(maximum?: number) {
  vi.useFakeTimers();
  const taken: string[] = [];
  const session = new Session<string>({
    clock: systemClock,
    maximum,
    onMessage: (message) => taken.push(message),
  });
  const connect = (received?: number) => {
    const heard: string[] = [];
    const link: Link = session.attach(
      {
        send: (frame) => heard.push(String(frame)),
        close: (code) => heard.push(`closed ${code ?? 'off'}`),
      },
      plain,
      received,
    );
    return { ...link, heard };
  };
  return { session, taken, connect };
}

describe('numbers', () => {
  it.each([
    [0, 1, 'next'],
    [7, 8, 'next'],
    [150, 1, 'next'],
    [7, 7, 'repeated'],
    [7, 1, 'repeated'],
    [3, 149, 'repeated'], // from before the numbering began again
    [7, 9, 'gap'],
  ])('after %i comes %i: %s', (last, number, verdict) => {
    expect(judgeNumber(last, number)).toBe(verdict);
  });
});

describe('a session', () => {
  it('goes on without a message that cannot be written', () => {
    const { session } = setUp();
    const heard: string[] = [];
    const write = (text: string) => {
      if (text === 'odd') throw new Error('No client knows this.');
      return text;
    };
    vi.spyOn(console, 'error').mockReturnValue();
    session.attach({ send: (frame) => heard.push(String(frame)), close: () => {} }, { ...plain, write });
    for (const text of ['a', 'odd', 'b']) session.send(text);
    expect(heard).toEqual(['pong', '1:a', '2:b']);
  });

  it('sends what the client has not confirmed again, under the old numbers', () => {
    const { session, connect } = setUp();
    const first = connect();
    for (const text of ['a', 'b', 'c']) session.send(text);
    first.receive('ack:1');
    first.closed();
    session.send('d');

    expect(connect().heard).toEqual(['pong', '2:b', '3:c', '4:d']);
    expect(connect(3).heard).toEqual(['pong', '4:d']);
  });

  it('takes each message once and confirms repeated ones again', () => {
    const { taken, connect } = setUp();
    const first = connect();
    first.receive('1:a');
    first.receive('2:b');
    first.closed(); // before the acknowledgement

    const second = connect();
    for (const frame of ['1:a', '2:b', '3:c']) second.receive(frame);
    vi.advanceTimersByTime(50);
    expect(taken).toEqual(['a', 'b', 'c']);
    expect(second.heard).toEqual(['pong', 'ack:3']);
  });

  it('has at most 50 messages on the way and begins again after its highest number', () => {
    const { session, connect } = setUp(150);
    const client = connect();
    for (let i = 1; i <= 160; i++) session.send(`m${i}`);
    expect(client.heard.at(-1)).toBe('50:m50');
    for (const number of [50, 100, 150]) client.receive(`ack:${number}`);
    expect(client.heard.at(-1)).toBe('10:m160');
  });

  it('listens to its newest socket only', () => {
    const { taken, connect } = setUp();
    const old = connect();
    const client = connect();
    old.receive('1:late');
    old.closed();
    client.receive('1:a');
    expect([taken, old.heard]).toEqual([['a'], ['pong', 'closed 1000']]);
  });

  it.each([['hello'], ['3:a gap']])('ends after the frame %j', (frame) => {
    const { session, taken, connect } = setUp();
    const client = connect();
    client.receive(frame);
    expect([session.ended, taken, client.heard]).toEqual([true, [], ['pong', 'closed 1008']]);
  });

  it('lives for a minute without a socket', () => {
    const { session, connect } = setUp();
    vi.advanceTimersByTime(59_000);
    const client = connect();
    vi.advanceTimersByTime(600_000);
    client.closed();
    vi.advanceTimersByTime(59_000);
    expect(session.ended).toBe(false);
    vi.advanceTimersByTime(1000);
    expect(session.ended).toBe(true);
  });
});
