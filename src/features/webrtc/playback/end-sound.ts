import { defaultSounds } from '#features/calls/contract/sound-settings';
import type { CallCloseReason, CallFailure, CallHangup } from '../contract/webrtc';

export const ringBackSound = defaultSounds.dialToneFile;
const busySound = 'assets/base/general/sound-files/besetzt.wav';

type Ending = 'busy' | 'hangup';

const endings: Partial<Record<CallCloseReason, Ending>> = {
  Busy: 'busy',
  DND: 'busy',
  Declined: 'busy',
  NotFound: 'busy',
  Failed: 'busy',
  MakeCallFailed: 'busy',
  RenegotiateFailed: 'busy',
  LocalHangup: 'hangup',
  RemoteHangup: 'hangup',
  OtherHangup: 'hangup',
} satisfies Record<CallFailure, 'busy'> & Record<CallHangup, 'hangup'>;

/** Nothing for a call that goes on, on hold or with other media. */
export function endSound(
  reason: CallCloseReason | undefined,
  hangupSound = defaultSounds.hangupFile,
): string | undefined {
  const ending = reason && endings[reason];
  if (ending === 'busy') return busySound;
  return ending && hangupSound;
}
