import { type CallDeviceType } from '#features/calls/contract/call-control-settings';
import {
  type Call,
  type CallActionInfo,
  canSilenceRingingCall,
  isFax,
  otherParty,
} from '#features/calls/contract/call-model';
import { deviceTypeIcons } from '#features/calls/shared/dial-target';
import { type MediaStreamType, mediaStreamType } from '#features/webrtc/contract/media';
import type { Keeping } from '#features/webrtc/contract/webrtc';
import { contactOf } from '../shared/call-state';
import type { CallControlMenu } from './call-control-menu';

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
  /** The user calls somebody else meanwhile, with whom both will be possible. */
  readonly partnerComes?: boolean;
  /** What calls of this client can send. */
  readonly mediaTypes?: readonly MediaStreamType[];
  /** The user has just answered, and the line takes a moment. */
  readonly isAnswering?: boolean;
  /** Of a conference, the calls through which it is recorded, and written down. */
  readonly recorded?: Call;
  readonly transcribed?: Call;
  /** With what the user phones now. */
  readonly device?: CallDeviceType;
  /** Whether the other side can be written to. */
  readonly canChat?: boolean;
  /** Where the participants can be seen: whether those who speak keep a place in sight. */
  readonly prefersSpeakers?: boolean;
}

/** Whether it can be used, whether it is on, and whether it soon can be used. */
type Offer = readonly [offered: boolean, active?: boolean, comes?: boolean];

/** A call and its surroundings, as buttons see them. */
interface Situation extends ButtonSurroundings {
  readonly call: Call;
  readonly info: CallActionInfo;
  readonly rings: boolean;
  /** As a fax does not. */
  readonly talks: boolean;
  /** It talks, and its line takes a moment. */
  readonly begins: boolean;
  /** And it will do so in this client. */
  readonly beginsHere: boolean;
  /** Nobody sees them while the call waits, and resuming brings them back. */
  readonly pictures: boolean;
}

export interface CallButton {
  readonly icon: string;
  readonly activeIcon?: string;
  readonly offer: (situation: Situation) => Offer;
  /** What opens, or what happens. */
  readonly press: CallPanel | ((call: Call, menu: CallControlMenu) => unknown);
  /** In a conference, the one of its calls that this is done with is meant. */
  readonly keeps?: Keeping;
  /** Afterwards the call is elsewhere; what the others do can be taken back at once. */
  readonly handsOver?: boolean;
  /** Of the text that says what did not happen, where it depends on what the button would have done. */
  readonly failure?: (info: CallActionInfo) => string;
}

/** For the log. */
export const reason = 'button of a call';

/** Everything that can be done with a call besides answering and ending it, in the order of its places. */
export const buttons = {
  MuteLocal: {
    icon: 'mic',
    activeIcon: 'mic-off',
    offer: ({ begins, info, talks }) => [
      talks && (info.canMuteLocal || info.canUnmuteLocal),
      info.muteLocal,
      // Nobody but who has silenced a guest lets him be heard again.
      begins || (talks && info.muteLocal),
    ],
    press: (call, { control }) =>
      call.callActionInfo.muteLocal ? control.unmuteLocal(call, reason) : control.muteLocal(call, reason),
    failure: ({ muteLocal }) => (muteLocal ? 'unmuteLocal' : 'muteLocal'),
  },
  ToggleHold: {
    icon: 'hold',
    offer: ({ beginsHere, info, talks }) => [
      talks && (info.canHold || info.canUnhold),
      undefined,
      beginsHere,
    ],
    press: (call, { control }) => (call.callActionInfo.canUnhold ? control.unhold(call) : control.hold(call)),
  },
  // Near enough to be reached by a few keys.
  Forward: {
    icon: 'forward',
    offer: ({ beginsHere, info, talks }) => [talks && info.canForward, undefined, beginsHere],
    press: 'Forward',
  },
  SilenceRinging: {
    icon: 'speaker-off',
    offer: ({ call, rings }) => [
      rings && call.personalCallDirection === 'Target',
      !canSilenceRingingCall(call),
    ],
    press: (call, { control }) => control.silence(call),
  },
  Keypad: {
    icon: 'keypad',
    offer: ({ beginsHere, call, info, talks }) => [
      talks && info.canSendDtmf,
      undefined,
      beginsHere || (talks && call.state === 'Open' && call.isWebRtcCall),
    ],
    press: 'Keypad',
  },
  Camera: {
    icon: 'video',
    offer: ({ beginsHere, info, mediaTypes, pictures }) => [
      pictures && (info.canEnableCamera || info.canDisableCamera),
      info.sendingVideo,
      beginsHere && pictures && !!mediaTypes?.includes('Video'),
    ],
    press: (call, { control }) =>
      call.sendingVideo
        ? control.unhold(call, mediaStreamType(false, call.sharingScreen))
        : control.enableCamera(call),
  },
  Screen: {
    icon: 'screen',
    offer: ({ beginsHere, info, mediaTypes, pictures }) => [
      pictures && (info.canEnableScreenSharing || info.canDisableScreenSharing),
      info.sharingScreen,
      beginsHere && pictures && !!mediaTypes?.includes('Screen'),
    ],
    press: (call, { control }) =>
      call.sharingScreen
        ? control.unhold(call, mediaStreamType(call.sendingVideo, false))
        : control.enableScreenSharing(call),
  },
  Sound: {
    icon: 'speaker',
    activeIcon: 'speaker-off',
    offer: ({ begins, info, talks }) => [
      talks && (info.canMuteRemote || info.canUnmuteRemote),
      info.muteRemote,
      begins,
    ],
    press: 'Sound',
  },
  Connect: {
    icon: 'merge',
    offer: ({ call, canConnectWithAnyCall, partnerComes, talks }) => [
      talks && canConnectWithAnyCall,
      undefined,
      talks && !call.conferenceId && partnerComes,
    ],
    press: (call, menu) => menu.connect(call, menu.onlyPartnerOf(call, 'Connect')!),
    handsOver: true,
  },
  Conference: {
    icon: 'conference',
    offer: ({ canCreateConference, partnerComes, talks }) => [
      talks && canCreateConference,
      undefined,
      talks && partnerComes,
    ],
    press: (call, menu) => menu.control.joinAdhocConference([call, menu.onlyPartnerOf(call, 'Conference')!]),
    handsOver: true,
  },
  // Before it is answered, there is nothing to write down.
  Journal: {
    icon: 'note',
    offer: ({ info, rings }) => [info.canEditCallJournal && !rings],
    press: 'Journal',
  },
  Chat: {
    icon: 'chat',
    offer: ({ canChat }) => [!!canChat],
    press: (call, menu) => menu.chat(call),
  },
  MoveDevice: {
    icon: 'laptop',
    offer: ({ call, device, info, talks }) => [
      talks && !info.canAccept && info.canMoveToDevice && !(call.isWebRtcCall && device === 'WebRTC'),
    ],
    press: (call, { control }) => control.moveToDevice(call),
    handsOver: true,
  },
  AnsweringMachine: {
    icon: 'voicemail',
    offer: ({ info }) => [info.canForwardToAnsweringMachine],
    press: (call, { control }) => control.forwardToAnsweringMachine(call),
    handsOver: true,
  },
  Attention: {
    icon: 'attention',
    offer: ({ info }) => [info.canRequestAttention, info.requestingAttention],
    press: (call, { control }) => control.requestAttention(call, !call.callActionInfo.requestingAttention),
    failure: () => 'requestAttention',
  },
  RttChat: { icon: 'edit', offer: ({ info }) => [info.canSendRtt], press: 'RttChat' },
  Record: {
    icon: 'record',
    offer: ({ call, recorded = call, talks }) => {
      const { canRecordStart, canRecordStop, recording } = recorded.callActionInfo;
      return [talks && (canRecordStart || canRecordStop), recording];
    },
    press: (call, { control }) =>
      call.callActionInfo.recording ? control.recordStop(call) : control.recordStart(call),
    keeps: 'recording',
    failure: ({ recording }) => (recording ? 'recordStop' : 'recordStart'),
  },
  Transcribe: {
    icon: 'transcribe',
    offer: ({ call, transcribed = call, talks }) => {
      const { canTranscribeStart, canTranscribeStop, transcribing } = transcribed.callActionInfo;
      return [talks && (canTranscribeStart || canTranscribeStop), transcribing];
    },
    press: (call, { control }) =>
      call.callActionInfo.transcribing ? control.transcribeStop(call) : control.transcribeStart(call),
    keeps: 'transcribing',
    failure: ({ transcribing }) => (transcribing ? 'transcribeStop' : 'transcribeStart'),
  },
  PreferSpeaker: {
    icon: 'persons',
    offer: ({ call, prefersSpeakers }) => [
      !!call.conferenceId && prefersSpeakers !== undefined,
      prefersSpeakers,
    ],
    press: (_, { view }) => view.preferSpeakers.set(!view.preferSpeakers.value),
    failure: () => 'preferSpeakers',
  },
  SwitchScreen: {
    icon: 'screen',
    offer: ({ info, pictures }) => [pictures && info.sharingScreen && info.canDisableScreenSharing],
    press: (call, { control }) => control.switchScreenSharing(call),
  },
  Devices: {
    icon: 'headset',
    offer: ({ call, pictures }) => [pictures && call.status === 'Open' && call.isWebRtcCall],
    press: 'Devices',
  },
  // Where somebody new is kept.
  Contact: {
    icon: 'person',
    offer: ({ call, rings }) => {
      const other = otherParty(call);
      return [!rings && !call.conferenceId && !!other && !other.me && !!contactOf(other)];
    },
    press: (call, menu) => menu.showContact(call),
  },
} as const satisfies Record<string, CallButton>;

export type CallButtonType = keyof typeof buttons;

const order = Object.keys(buttons) as CallButtonType[];

/** The last two ask with whom, if there are several. */
export const opensPanel = (type: CallButtonType) =>
  typeof buttons[type].press === 'string' || type === 'Connect' || type === 'Conference';

/** It rings at the other end. */
export const isDialled = ({ personalCallDirection, status }: Call) =>
  status === 'Connecting' && personalCallDirection === 'Source';

/** Whatever is impossible is absent, but what a call that begins will offer has its place from the start. */
export function callButtons(call: Call, around: ButtonSurroundings): readonly CallButtonInfo[] {
  const { callActionInfo: info, status, isWebRtcCall } = call;
  const { device = 'WebRTC', isAnswering = false } = around;
  const rings = status === 'Connecting' && !isAnswering;
  const talks = !isFax(call);
  const opensHere = (isDialled(call) || call.state === 'Open') && isWebRtcCall && !info.canHold;
  const beginsHere = talks && (opensHere || (isAnswering && device === 'WebRTC'));
  const begins = beginsHere || (talks && isAnswering);
  const pictures = talks && call.state !== 'Hold';
  const situation = { ...around, device, call, info, rings, talks, begins, beginsHere, pictures };
  return order.flatMap((type) => {
    const { icon, activeIcon = icon, offer }: CallButton = buttons[type];
    const [offered, active, comes] = offer(situation);
    if (!offered && !comes) return [];
    const seldom = !rings && order.indexOf(type) >= order.indexOf('AnsweringMachine');
    // Nor does a double click on "answer" reach what comes in its place.
    const common = { type, disabled: !offered || isAnswering, seldom };
    if (type === 'ToggleHold' && info.canUnhold)
      return { ...common, icon: 'resume', labelKey: 'callCard.resume' };
    // Whoever has no chat has a history all the same.
    if (type === 'Chat' && !call.conferenceId && !otherParty(call)?.internal)
      return { ...common, icon: 'clock', labelKey: 'callCard.tool.History' };
    if (type === 'MoveDevice') {
      return {
        ...common,
        icon: deviceTypeIcons[device].replace('icon-', ''),
        labelKey: `callCard.tool.MoveDevice.${device}`,
      };
    }
    return { ...common, icon: active ? activeIcon : icon, labelKey: `callCard.tool.${type}`, active };
  });
}

/** It keeps its place, and is no longer on. */
const asGone = (button: CallButtonInfo): CallButtonInfo => ({
  ...button,
  disabled: true,
  ...(button.active && { active: false, icon: buttons[button.type].icon }),
});

/** What is gone for now waits in its place, or the others would move under the finger. */
export function withGone(
  now: readonly CallButtonInfo[],
  before: readonly CallButtonInfo[],
): readonly CallButtonInfo[] {
  const gone = before.filter(({ seldom, type }) => !seldom && !now.some((button) => button.type === type));
  return [...now, ...gone.map(asGone)].toSorted((a, b) => order.indexOf(a.type) - order.indexOf(b.type));
}

/** The same ones in the same places, as far as they can still be used. */
export const asBefore = (
  now: readonly CallButtonInfo[],
  before: readonly CallButtonInfo[],
): readonly CallButtonInfo[] =>
  before.map((button) => now.find(({ type }) => type === button.type) ?? asGone(button));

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
