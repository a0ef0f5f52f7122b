import type { HeadsetActionType, HeadsetState } from '../../contract/headsets';

/** What a headset does just now; the same button means something else in each. */
export type WrappedHIDDeviceState =
  'idle' | 'listenForOffHook' | 'listenForPickup' | 'ringing' | 'inCall' | 'mute' | 'hold';

export function getWrappedDeviceState(
  { ring, mute, localHold, offhook, onDial }: HeadsetState,
  callOpen: boolean,
  listenForOffhook: boolean,
): WrappedHIDDeviceState {
  if (ring) return 'ringing';
  if (mute) return 'mute';
  if (localHold) return 'hold';
  if (offhook || onDial) return 'inCall';
  if (callOpen) return 'listenForPickup';
  return listenForOffhook ? 'listenForOffHook' : 'idle';
}

export interface PressedButton {
  readonly action: HeadsetActionType;
  readonly change: Partial<HeadsetState>;
}

/** Reports about telephony bear this number, in both directions. */
const telephonyReport = 5;

// The buttons of a report, and as they come together.
const hook = 0b0001;
const muteKey = 0b1000;
const hookWithMute = hook | muteKey;

const idle = { onDial: false, mute: false, localHold: false, ring: false, lock: false, offhook: false };
const hangup: PressedButton = { action: 'Hangup', change: idle };
const unmute: PressedButton = { action: 'UnMute', change: { mute: false } };

const meanings: Partial<Record<WrappedHIDDeviceState, Readonly<Record<number, PressedButton>>>> = {
  ringing: { [hook]: { action: 'Pickup', change: { offhook: true, ring: false } } },
  inCall: {
    [hook]: hangup,
    [muteKey]: hangup,
    [hookWithMute]: { action: 'Mute', change: { mute: true } },
  },
  mute: { [hook]: unmute, [hookWithMute]: unmute },
};

/** A report without buttons says that one was let go. */
export function readButton(
  state: WrappedHIDDeviceState,
  [report, buttons = 0]: readonly number[],
): PressedButton | undefined {
  if (report === telephonyReport && buttons === 0) return undefined;
  return meanings[state]?.[buttons];
}

/** The lights of a headset, each a bit. */
export function lightsReport({ offhook, mute, ring, localHold }: HeadsetState): readonly number[] {
  const lights = [offhook, ring, localHold, mute].reduce(
    (bits, on, index) => bits | (Number(on) << index),
    0,
  );
  return [telephonyReport, lights];
}
