import { beforeEach, expect, it, vi } from 'vitest';
import type { ApiConnectionStatus } from '#api/contract/api-client';
import { systemClock } from '#foundation/clock';
import { DataEventDispatcher } from '#foundation/contract/events';
import type { WebRtcCallInfo } from '../contract/webrtc';
import { returnQuicklyDuringCalls } from './quick-return';

beforeEach(() => {
  vi.useFakeTimers();
});

const status = (fields: Partial<ApiConnectionStatus>) => fields as ApiConnectionStatus;

const hungUp = { terminated: true, sendingHangup: true };

it.each([
  ['after a failure, until the line is back', [{ online: false }], {}, 3],
  ['until the others know that the call is over', [{ online: false }], hungUp, 3],
  ['never while online', [{ online: false }, { online: true }], {}, 3],
  ['never in a suspended window', [{ online: false, suspended: true }], {}, 0],
])('tries again soon %s', async (_, reports, call, attempts) => {
  const onConnectionStatus = new DataEventDispatcher<ApiConnectionStatus>();
  const calls = new DataEventDispatcher([{ terminated: false, ...call } as WebRtcCallInfo]);
  const forceRecheck = vi.fn(async () => false);
  returnQuicklyDuringCalls({ onConnectionStatus, forceRecheck }, calls, systemClock);
  for (const report of reports) {
    onConnectionStatus.trigger(status(report));
    await vi.advanceTimersByTimeAsync(5000);
  }
  expect(forceRecheck).toHaveBeenCalledTimes(attempts);

  calls.trigger([{ terminated: true } as WebRtcCallInfo]);
  onConnectionStatus.trigger(status({ online: false }));
  await vi.advanceTimersByTimeAsync(5000);
  expect(forceRecheck).toHaveBeenCalledTimes(attempts);
});
