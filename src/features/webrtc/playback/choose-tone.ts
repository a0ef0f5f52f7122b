import type { RingToneInfo } from '#features/calls/contract/ring-tones';
import type { AudioNotificationSettings } from '#features/calls/contract/sound-settings';
import type { ToneWishes } from '../contract/ring-tones';

export interface Tone {
  readonly file: string;
  readonly volumePercent: number;
}

/** What is heard when several windows want something; the latest wish decides which caller it is about. */
export function chooseTone(
  wishes: readonly ToneWishes[],
  settings: AudioNotificationSettings,
): Tone | undefined {
  const { ringToneWebRtcEnabled, ringTonePhoneEnabled } = settings;
  const ringing = wishes.findLast(({ webRtc }) => ringToneWebRtcEnabled && webRtc.length)?.webRtc;
  const elsewhere = wishes.findLast(({ phone }) => ringTonePhoneEnabled && phone.length)?.phone;
  const [call] = ringing ?? elsewhere ?? [];
  if (!call) return undefined;
  // Nobody wants a loud tone while talking.
  if (wishes.some(({ callOpen }) => callOpen)) {
    return { file: settings.callWaitingFile, volumePercent: settings.callWaitingVolumePercent };
  }
  return toneOf(call, settings);
}

/** The caller's own tone goes before that of the line, and that before the one for colleagues. */
function toneOf(call: RingToneInfo, settings: AudioNotificationSettings): Tone {
  const { ringToneFile, ringToneVolumePercent, internalCallFile, internalCallVolumePercent } = settings;
  const special = [
    settings.contactRingtoneSettings[`${call.callerContactId}`],
    settings.routeRingtoneSettings[`${call.ringingRouteId}`],
    call.callerInternal
      ? { ringtoneFile: internalCallFile, ringtoneVolumePercentage: internalCallVolumePercent }
      : undefined,
  ].find((tone) => tone?.ringtoneFile);
  return {
    file: special?.ringtoneFile ?? ringToneFile,
    volumePercent: special?.ringtoneVolumePercentage ?? ringToneVolumePercent,
  };
}
