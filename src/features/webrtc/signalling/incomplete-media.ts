import { getLogger } from '#foundation/contract/logging';
import type { MediaStreamType, ScreenOptions } from '../contract/media';
import type { WebRtcCallRecord } from './web-rtc-call-record';

const log = getLogger('WebRtcCallController');

/** Who cannot be seen can still talk, and who cannot be heard can still listen. Gives what went wrong. */
export async function openWhatWorks(
  call: WebRtcCallRecord,
  type: MediaStreamType,
  options?: ScreenOptions,
): Promise<unknown> {
  try {
    await call.media.openOrChangeUserMedia(type, options);
    return undefined;
  } catch (error) {
    if (call.terminated || type === 'Audio') return error;
    return (await openWhatWorks(call, 'Audio')) ?? error;
  }
}

/** The user may have plugged in a microphone, or allowed the one there is. */
export async function openMissing(call: WebRtcCallRecord): Promise<void> {
  if (!call.open || call.localHold || call.media.currentStreams) return;
  await call.media
    .openOrChangeUserMedia('Audio')
    .catch((error) => log.d(`${call.debugInfo} is still without a microphone`, error)());
}
