import type { ApiClientService } from '#api/contract/api-client';
import type { Clock } from '#foundation/clock';
import type { IDataEvent, Remover } from '#foundation/contract/events';
import type { WebRtcCallInfo } from '../contract/webrtc';

const pause = 1500;

/**
 * Whoever talks may want to hold or hang up at any moment, and whom they have hung up on still waits: the next attempt
 * never takes long.
 */
export function returnQuicklyDuringCalls(
  api: Pick<ApiClientService, 'onConnectionStatus' | 'forceRecheck'>,
  calls: IDataEvent<readonly WebRtcCallInfo[]>,
  clock: Clock,
): Remover {
  let cancel = () => {};
  // An attempt that hangs says nothing.
  const goOn = () => {
    cancel = clock.after(pause, () => {
      if (!calls.value?.some(({ terminated, sendingHangup }) => !terminated || sendingHangup)) return;
      void api.forceRecheck();
      goOn();
    });
  };
  const remove = api.onConnectionStatus.on(({ online, suspended }) => {
    cancel();
    if (!online && !suspended) goOn();
  });
  return () => {
    cancel();
    remove();
  };
}
