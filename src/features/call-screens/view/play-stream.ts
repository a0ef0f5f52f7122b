import type { MediaTrackInfo } from '#features/webrtc/contract/media';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';

const log = getLogger('PlayStream');
/** A track without frames never begins, and the next one is not to wait for it. */
const beginMsecs = 3000;

/** An element that is told to play twice at once refuses the first time, so each waits for the one before. */
const steps = new WeakMap<HTMLVideoElement, Promise<void>>();

/** Shows one track, or nothing. Its sound is played elsewhere. */
export function setMediaStreamToVideoElement(
  info: MediaTrackInfo | undefined,
  element: HTMLVideoElement,
): Promise<void> {
  const step = (steps.get(element) ?? Promise.resolve()).then(() => play(info?.track, element));
  steps.set(element, step);
  return step;
}

async function play(track: MediaStreamTrack | undefined, element: HTMLVideoElement): Promise<void> {
  const shown = element.srcObject as MediaStream | null;
  // The same picture again would flicker.
  if (track && shown?.getTracks()[0] === track) return;
  element.srcObject = track ? new MediaStream([track]) : null;
  if (!track) return;
  await PromiseHelper.timeoutPromise(element.play(), beginMsecs).catch((error) => {
    // Whoever looks elsewhere meanwhile takes the element along. And over a slow line, a picture comes late.
    if (error?.name !== 'AbortError') log.reason('Playing a picture', error, { logErrorAsWarn: true })();
  });
}
