import { describe, expect, it } from 'vitest';
import { CallSignal } from '#api/messages/call-signals';
import { withKnownCall } from './last-known-calls';
import { SignalInbox } from './signal-inbox';

describe('the last known calls', () => {
  const call = (callId: string, startMs: number) => ({ callId, startMs, endMs: startMs + 5 });

  it('are fifteen, the latest first', () => {
    const stored = Array.from({ length: 15 }, (_, i) => call(`${i}`, 100 + i));
    const ids = withKnownCall(stored, call('new', 200), 0).map(({ callId }) => callId);
    expect([ids.length, ids[0], ids.at(-1)]).toEqual([15, 'new', '1']);
  });

  it('are those of this window, each once', () => {
    const stored = [call('old', 50), call('same', 110), { callId: 3 }, null];
    expect(withKnownCall(stored, call('same', 110), 100)).toEqual([call('same', 110)]);
  });
});

describe('signals of unknown calls', () => {
  const signal = (dialogId: string, callId: string) => CallSignal.of({ dialogId, callId });
  const ids = (signals: CallSignal[]) => signals.map(({ callId }) => callId);

  it('wait for their call, in their order', () => {
    const inbox = new SignalInbox();
    for (const [dialogId, callId] of ['a1', 'b1', 'a2']) inbox.keep(signal(dialogId!, callId!), 0);
    expect(ids(inbox.take('a'))).toEqual(['1', '2']);
    expect([ids(inbox.take('a')), ids(inbox.take('b'))]).toEqual([[], ['1']]);
  });

  it('are forgotten after a minute, and when there are too many', () => {
    const inbox = new SignalInbox();
    inbox.keep(signal('a', 'old'), 0);
    inbox.keep(signal('a', 'new'), 60_000);
    expect(ids(inbox.take('a'))).toEqual(['new']);
    for (let i = 0; i < 60; i++) inbox.keep(signal('a', `${i}`), 0);
    expect(ids(inbox.take('a'))).toEqual(Array.from({ length: 50 }, (_, i) => `${i + 10}`));
  });
});
