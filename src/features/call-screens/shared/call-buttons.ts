import { type CallDeviceType } from '#features/calls/contract/call-control-settings';
import { type Call, canSilenceRingingCall, isFax } from '#features/calls/contract/call-model';
import { deviceTypeIcons } from '#features/calls/shared/dial-target';

interface ButtonLook {
  readonly icon: string;
  readonly activeIcon?: string;
}

/** Everything that can be done with a call besides answering and ending it, in the order of its places. */
const looks = {
  SilenceRinging: { icon: 'speaker-off' },
  MuteLocal: { icon: 'mic', activeIcon: 'mic-off' },
  ToggleHold: { icon: 'hold' },
  Keypad: { icon: 'keypad' },
  Camera: { icon: 'video' },
  Screen: { icon: 'screen' },
  Sound: { icon: 'speaker', activeIcon: 'speaker-off' },
  Forward: { icon: 'forward' },
  Connect: { icon: 'merge' },
  Conference: { icon: 'conference' },
  Journal: { icon: 'note' },
  Chat: { icon: 'chat' },
  Attention: { icon: 'attention' },
  RttChat: { icon: 'edit' },
  Record: { icon: 'record' },
  Transcribe: { icon: 'transcribe' },
  AnsweringMachine: { icon: 'voicemail' },
  MoveDevice: { icon: 'laptop' },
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
  /** Can be used again when the call goes on. */
  readonly disabled?: boolean;
}

/** What a call's buttons depend on besides the call itself. */
export interface ButtonSurroundings {
  readonly canConnectWithAnyCall: boolean;
  readonly canCreateConference: boolean;
  /** Whether this window can show pictures. */
  readonly showsPictures: boolean;
  /** With what the user phones now. */
  readonly device?: CallDeviceType;
  /** Whether the other side can be written to. */
  readonly canChat?: boolean;
}

type Offer = readonly [visible: boolean, active?: boolean];

/** Whatever is impossible now is absent. */
export function callButtons(call: Call, around: ButtonSurroundings): readonly CallButtonInfo[] {
  const { callActionInfo: info, status, isWebRtcCall } = call;
  const rings = status === 'Connecting';
  const talks = !isFax(call);
  // Nobody sees them while the call waits, and resuming brings them back.
  const pictures = talks && around.showsPictures && call.state !== 'Hold';
  const offers: { readonly [T in CallButtonType]: Offer } = {
    SilenceRinging: [rings && call.personalCallDirection === 'Target', !canSilenceRingingCall(call)],
    MuteLocal: [talks && (info.canMuteLocal || info.canUnmuteLocal), info.muteLocal],
    ToggleHold: [talks && (info.canHold || info.canUnhold)],
    // Its line takes a moment, in which the others would move.
    Keypad: [talks && call.state === 'Open' && isWebRtcCall],
    Camera: [pictures && (info.canEnableCamera || info.canDisableCamera), info.sendingVideo],
    Screen: [pictures && (info.canEnableScreenSharing || info.canDisableScreenSharing), info.sharingScreen],
    Sound: [talks && (info.canMuteRemote || info.canUnmuteRemote), info.muteRemote],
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
    const [visible, active] = offers[type];
    if (!visible) return [];
    if (type === 'ToggleHold' && info.canUnhold) return { type, icon: 'resume', labelKey: 'callCard.resume' };
    if (type === 'MoveDevice') {
      const { device = 'WebRTC' } = around;
      return {
        type,
        icon: deviceTypeIcons[device].replace('icon-', ''),
        labelKey: `callCard.tool.MoveDevice.${device}`,
      };
    }
    const { icon, activeIcon = icon }: ButtonLook = looks[type];
    return { type, icon: active ? activeIcon : icon, labelKey: `callCard.tool.${type}`, active };
  });
}

const order = Object.keys(looks) as CallButtonType[];

/** Puts buttons that are kept for a moment back into their places. */
export const inOrder = (buttons: readonly CallButtonInfo[]) =>
  buttons.toSorted((a, b) => order.indexOf(a.type) - order.indexOf(b.type));

/** When there is no room for all, the last place leads to the others. */
export function divideButtons<T>(buttons: readonly T[], places: number, hasMore: boolean) {
  const fits = buttons.length + Number(hasMore) <= places;
  const end = fits ? buttons.length : Math.max(places - 1, 0);
  return { main: buttons.slice(0, end), more: buttons.slice(end) };
}

/** The ways out of a call; with more than one, the user is asked. */
export type CallEnding = 'Reject' | 'EndConference' | 'Hangup';

export function callEndings(
  { callActionInfo: info }: Call,
  canEndConference: boolean,
): readonly CallEnding[] {
  if (info.canReject) return ['Reject'];
  const ways: readonly (readonly [CallEnding, boolean])[] = [
    ['Hangup', info.canHangup],
    ['EndConference', canEndConference],
  ];
  return ways.filter(([, offered]) => offered).map(([way]) => way);
}
