import { expect, it, onTestFinished, vi } from 'vitest';
import type { Call, CallList } from '#features/calls/contract/call-model';
import { DataEventDispatcher } from '#foundation/contract/events';
import { beginCall } from './begin-call';

const outgoing = (callId: string) =>
  ({ callId, calls: [], personalCallDirection: 'Source' }) as never as Call;

it.each([
  ['comes at once', 100, '2'],
  ['comes only when nobody waits for it any more', 60_000, undefined],
])('a call that %s', async (_, after, found) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const show = (...calls: readonly Call[]) => ownActiveCalls.trigger({ serverTime: 0, localTime: 0, calls });
  const ownActiveCalls = new DataEventDispatcher<CallList>();
  show(outgoing('1'));
  const begun = beginCall({ ownActiveCalls, initiateCall: async () => {} }, '120');
  await vi.advanceTimersByTimeAsync(after);
  show(outgoing('1'), outgoing('2'));
  expect((await begun)?.callId).toBe(found);
});
