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
    if (call.terminated) return error;
    if (type !== 'Audio') return (await openWhatWorks(call, 'Audio')) ?? error;
    await call.media
      .openOrChangeUserMedia('Audio', { withoutMicrophone: true })
      .catch((reason) => log.d(`${call.debugInfo} has no media at all`, reason)());
    return error;
  }
}

/** Where it is not the page that opens microphones, the user may have allowed them meanwhile. */
export async function openMissing(call: WebRtcCallRecord): Promise<void> {
  if (!call.open || call.localHold || call.media.currentStreams) return;
  await call.media
    .openOrChangeUserMedia('Audio')
    .catch((error) => log.d(`${call.debugInfo} is still without a microphone`, error)());
}
