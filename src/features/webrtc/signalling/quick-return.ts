import type { ApiClientService } from '#api/contract/api-client';
import type { Clock } from '#foundation/clock';
import type { IDataEvent, Remover } from '#foundation/contract/events';
import type { WebRtcCallInfo } from '../contract/webrtc';

const pause = 1500;

/** Whoever talks may want to hold or hang up at any moment, so each failed attempt is followed by the next one soon. */
export function returnQuicklyDuringCalls(
  api: Pick<ApiClientService, 'onConnectionStatus' | 'forceRecheck'>,
  calls: IDataEvent<readonly WebRtcCallInfo[]>,
  clock: Clock,
): Remover {
  let cancel = () => {};
  const remove = api.onConnectionStatus.on(({ online, suspended }) => {
    cancel();
    if (online || suspended || !calls.value?.some(({ terminated }) => !terminated)) return;
    cancel = clock.after(pause, () => void api.forceRecheck());
  });
  return () => {
    cancel();
    remove();
  };
}
