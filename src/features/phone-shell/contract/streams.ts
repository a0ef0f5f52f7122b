import { MobileNativeHelper } from '#foundation/platform/shell';

/**
 * In the app of a phone, microphone and cameras belong to its telephony. What the page is given in place of a stream can be
 * sent and shown, but not heard, measured or changed here, and the phone chooses by itself where one speaks and listens.
 */
export const streamsOfPhone = MobileNativeHelper.mobileNative;

/** A microphone whose sound the page can record; absent where it has none of its own. */
export function recordableMicrophone(): (() => Promise<MediaStream>) | undefined {
  const devices = (navigator as Partial<Navigator>).mediaDevices;
  // The telephony has taken the place of the device's own member, and left that of all such devices alone.
  const open = streamsOfPhone ? globalThis.MediaDevices?.prototype.getUserMedia : devices?.getUserMedia;
  return devices && open && (() => open.call(devices, { audio: true }));
}
