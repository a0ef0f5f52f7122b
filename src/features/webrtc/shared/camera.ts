import { getLogger } from '#foundation/contract/logging';

const log = getLogger('Camera');

/** A film as wished, or at least any; nothing when there is none to be had. */
export async function openCamera(wishes: MediaTrackConstraints): Promise<MediaStream | undefined> {
  for (const video of [wishes, true]) {
    try {
      return await navigator.mediaDevices.getUserMedia({ video });
    } catch (error) {
      log.reason('Open the camera', error)();
    }
  }
  return undefined;
}

export async function hasCamera(): Promise<boolean> {
  try {
    const devices = await navigator.mediaDevices.enumerateDevices();
    return devices.some(({ kind }) => kind === 'videoinput');
  } catch (error) {
    log.reason('Enumerate media devices', error)();
    return false;
  }
}
