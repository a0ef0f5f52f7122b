import { type CallDeviceType } from '#features/calls/contract/call-control-settings';
import { type Call, canSilenceRingingCall, isFax } from '#features/calls/contract/call-model';
import { deviceTypeIcons } from '#features/calls/shared/dial-target';
import type { MediaStreamType } from '#features/webrtc/contract/media';

interface ButtonLook {
  readonly icon: string;
  readonly activeIcon?: string;
}

/** Everything that can be done with a call besides answering and ending it, in the order of its places. */
const looks = {
  MuteLocal: { icon: 'mic', activeIcon: 'mic-off' },
  ToggleHold: { icon: 'hold' },
  // Near enough to be reached by a few keys.
  Forward: { icon: 'forward' },
  SilenceRinging: { icon: 'speaker-off' },
  Keypad: { icon: 'keypad' },
  Camera: { icon: 'video' },
  Screen: { icon: 'screen' },
  Sound: { icon: 'speaker', activeIcon: 'speaker-off' },
  Connect: { icon: 'merge' },
  Conference: { icon: 'conference' },
  Journal: { icon: 'note' },
  Chat: { icon: 'chat' },
  MoveDevice: { icon: 'laptop' },
  AnsweringMachine: { icon: 'voicemail' },
  Attention: { icon: 'attention' },
  RttChat: { icon: 'edit' },
  Record: { icon: 'record' },
  Transcribe: { icon: 'transcribe' },
  SwitchScreen: { icon: 'screen' },
  Devices: { icon: 'headset' },
} as const satisfies Record<string, ButtonLook>;

export type CallButtonType = keyof typeof looks;

/** What opens for a call; a card shows it below its buttons, the call view above them. */
export type CallPanel =
  | 'Keypad'
  | 'Sound'
  | 'Forward'
  | 'Journal'
  | 'RttChat'
  | 'Connect'
  | 'Conference'
  | 'Devices'
  | 'Participants';

export interface CallButtonInfo {
  readonly type: CallButtonType;
  readonly icon: string;
  /** Of a text that names what happens next. */
  readonly labelKey: string;
  /** For those that can be on. */
  readonly active?: boolean;
  /** Keeps its place until it can be used, or can be used again. */
  readonly disabled?: boolean;
  /** Always waits behind "more", so that the others stay where they are when it comes or goes. */
  readonly seldom?: boolean;
}

/** What a call's buttons depend on besides the call itself. */
export interface ButtonSurroundings {
  readonly canConnectWithAnyCall: boolean;
  readonly canCreateConference: boolean;
  /** Whether this window can show pictures. */
  readonly showsPictures: boolean;
  /** What calls of this client can send. */
  readonly mediaTypes?: readonly MediaStreamType[];
  /** The user has just answered, and the line takes a moment. */
  readonly isAnswering?: boolean;
  /** With what the user phones now. */
  readonly device?: CallDeviceType;
  /** Whether the other side can be written to. */
  readonly canChat?: boolean;
}

type Offer = readonly [offered: boolean, active?: boolean, comes?: boolean];

/** Whatever is impossible is absent, but what a call that begins will offer has its place from the start. */
export function callButtons(call: Call, around: ButtonSurroundings): readonly CallButtonInfo[] {
  const { callActionInfo: info, status, isWebRtcCall } = call;
  const { isAnswering = false, mediaTypes = [] } = around;
  const rings = status === 'Connecting' && !isAnswering;
  const talks = !isFax(call);
  const begins = talks && (isAnswering || (call.state === 'Open' && isWebRtcCall && !info.canHold));
  // Nobody sees them while the call waits, and resuming brings them back.
  const pictures = talks && around.showsPictures && call.state !== 'Hold';
  const offers: { readonly [T in CallButtonType]: Offer } = {
    SilenceRinging: [rings && call.personalCallDirection === 'Target', !canSilenceRingingCall(call)],
    MuteLocal: [talks && (info.canMuteLocal || info.canUnmuteLocal), info.muteLocal, begins],
    ToggleHold: [talks && (info.canHold || info.canUnhold), undefined, begins],
    Keypad: [talks && call.state === 'Open' && isWebRtcCall, undefined, begins],
    Camera: [
      pictures && (info.canEnableCamera || info.canDisableCamera),
      info.sendingVideo,
      begins && pictures && mediaTypes.includes('Video'),
    ],
    Screen: [
      pictures && (info.canEnableScreenSharing || info.canDisableScreenSharing),
      info.sharingScreen,
      begins && pictures && mediaTypes.includes('Screen'),
    ],
    Sound: [talks && (info.canMuteRemote || info.canUnmuteRemote), info.muteRemote, begins],
    Forward: [talks && info.canForward],
    AnsweringMachine: [info.canForwardToAnsweringMachine],
    Attention: [info.canRequestAttention, info.requestingAttention],
    Connect: [talks && around.canConnectWithAnyCall],
    Conference: [talks && around.canCreateConference],
    // Before there is anything to write down.
    Journal: [info.canEditCallJournal && !rings],
    Chat: [!!around.canChat],
    RttChat: [info.canSendRtt],
    Record: [talks && (info.canRecordStart || info.canRecordStop), info.recording],
    Transcribe: [talks && (info.canTranscribeStart || info.canTranscribeStop), info.transcribing],
    SwitchScreen: [pictures && info.sharingScreen && info.canDisableScreenSharing],
    Devices: [pictures && status === 'Open' && isWebRtcCall],
    MoveDevice: [
      talks && !info.canAccept && info.canMoveToDevice && !(isWebRtcCall && around.device === 'WebRTC'),
    ],
  };
  return order.flatMap((type) => {
    const [offered, active, comes] = offers[type];
    if (!offered && !comes) return [];
    const seldom = !rings && order.indexOf(type) >= order.indexOf('AnsweringMachine');
    // Nor does a double click on "answer" reach what comes in its place.
    const common = { type, disabled: !offered || isAnswering, seldom };
    if (type === 'ToggleHold' && info.canUnhold)
      return { ...common, icon: 'resume', labelKey: 'callCard.resume' };
    if (type === 'MoveDevice') {
      const { device = 'WebRTC' } = around;
      return {
        ...common,
        icon: deviceTypeIcons[device].replace('icon-', ''),
        labelKey: `callCard.tool.MoveDevice.${device}`,
      };
    }
    const { icon, activeIcon = icon }: ButtonLook = looks[type];
    return { ...common, icon: active ? activeIcon : icon, labelKey: `callCard.tool.${type}`, active };
  });
}

const order = Object.keys(looks) as CallButtonType[];

/** What is gone for now waits in its place, or the others would move under the finger. */
export function withGone(
  now: readonly CallButtonInfo[],
  before: readonly CallButtonInfo[],
): readonly CallButtonInfo[] {
  const gone = before.filter(({ seldom, type }) => !seldom && !now.some((button) => button.type === type));
  return [...now, ...gone.map((button) => ({ ...button, disabled: true }))].toSorted(
    (a, b) => order.indexOf(a.type) - order.indexOf(b.type),
  );
}

/** When there is no room for all, the last place leads to the others. */
export function divideButtons<T extends { readonly seldom?: boolean }>(
  buttons: readonly T[],
  places: number,
  hasMore: boolean,
) {
  const often = buttons.filter(({ seldom }) => !seldom);
  const fits = often.length + Number(hasMore || often.length < buttons.length) <= places;
  const main = fits ? often : often.slice(0, Math.max(places - 1, 0));
  return { main, more: buttons.filter((button) => !main.includes(button)) };
}

/** The ways out of a call; with more than one, the user is asked. */
export type CallEnding = 'Reject' | 'EndConference' | 'DissolveConference' | 'Hangup';

export function callEndings(
  { callActionInfo: info }: Call,
  { endsAll, dissolves }: { readonly endsAll: boolean; readonly dissolves: boolean },
): readonly CallEnding[] {
  if (info.canReject) return ['Reject'];
  const ways: readonly (readonly [CallEnding, boolean])[] = [
    ['Hangup', info.canHangup],
    ['DissolveConference', dissolves],
    ['EndConference', endsAll],
  ];
  return ways.filter(([, offered]) => offered).map(([way]) => way);
}
