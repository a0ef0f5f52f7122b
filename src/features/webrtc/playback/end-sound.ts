import type { CallCloseReason, CallFailure, CallHangup } from '../contract/webrtc';

const folder = 'assets/base/general/sound-files';
export const ringBackSound = `${folder}/freizeichen.wav`;
const busySound = `${folder}/besetzt.wav`;
const defaultHangupSound = `${folder}/callended.wav`;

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
  hangupSound = defaultHangupSound,
): string | undefined {
  const ending = reason && endings[reason];
  if (ending === 'busy') return busySound;
  return ending && hangupSound;
}
