import type { RingToneInfo } from '../../calls/contract/ring-tones';
import type { CallSoundSettings, ToneWishes } from '../contract/ring-tones';

export interface Tone {
  readonly file: string;
  readonly volumePercent: number;
}

const folder = 'assets/base/general/sound-files';
export const defaultRingTone = `${folder}/klingelton.wav`;
export const defaultCallWaitingTone = `${folder}/anklopfen.wav`;

/** What is heard when several windows want something; the latest wish decides which caller it is about. */
export function chooseTone(wishes: readonly ToneWishes[], settings: CallSoundSettings): Tone | undefined {
  const { ringToneWebRtcEnabled = true, ringTonePhoneEnabled = true } = settings;
  const ringing = wishes.findLast(({ webRtc }) => ringToneWebRtcEnabled && webRtc.length)?.webRtc;
  const elsewhere = wishes.findLast(({ phone }) => ringTonePhoneEnabled && phone.length)?.phone;
  const [call] = ringing ?? elsewhere ?? [];
  if (!call) return undefined;
  // Nobody wants a loud tone while talking.
  if (wishes.some(({ callOpen }) => callOpen)) {
    const { callWaitingFile, callWaitingVolumePercent = 30 } = settings;
    return { file: callWaitingFile || defaultCallWaitingTone, volumePercent: callWaitingVolumePercent };
  }
  return toneOf(call, settings);
}

/** The caller's own tone goes before that of the line, and that before the one for colleagues. */
function toneOf(call: RingToneInfo, settings: CallSoundSettings): Tone {
  const { ringToneFile, ringToneVolumePercent = 100, internalCallFile, internalCallVolumePercent } = settings;
  const special = [
    settings.contactRingtoneSettings?.get(call.callerContactId ?? 0),
    settings.routeRingtoneSettings?.get(`${call.ringingRouteId}`),
    call.callerInternal
      ? { ringtoneFile: internalCallFile, ringtoneVolumePercentage: internalCallVolumePercent }
      : undefined,
  ].find((tone) => tone?.ringtoneFile);
  return {
    file: special?.ringtoneFile ?? (ringToneFile || defaultRingTone),
    volumePercent: special?.ringtoneVolumePercentage ?? ringToneVolumePercent,
  };
}
