import type { Call } from '../../calls/contract/call-model';
import { callType, canConnect, canSilenceRingingCall } from '../../calls/contract/call-model';

/** In the order in which they stand on a card, as hands learn places. */
const order = [
  'silence',
  'mute',
  'hold',
  'keypad',
  'camera',
  'screen',
  'forward',
  'voicemail',
  'record',
  'connect',
  'conference',
  'move',
] as const;

export type ToolName = (typeof order)[number];

export interface CallTool {
  readonly name: ToolName;
  /** For those that can be on. */
  readonly pressed?: boolean;
}

/** What a card offers besides answering and hanging up; whatever is impossible now is absent. */
export function callTools(call: Call, others: readonly Call[], showsPictures: boolean): readonly CallTool[] {
  const { callActionInfo: info, status, isWebRtcCall } = call;
  const open = status === 'Open';
  const partners = others.filter((other) => other !== call && other.status === 'Open');
  const tools: { readonly [T in ToolName]: readonly [offered: boolean, pressed?: boolean] } = {
    silence: [status === 'Connecting' && callType(call) === 'Incoming', !canSilenceRingingCall(call)],
    mute: [info.canMuteLocal || info.canUnmuteLocal, info.muteLocal],
    hold: [info.canHold],
    // Its line takes a moment, in which the others would move.
    keypad: [open && isWebRtcCall],
    camera: [showsPictures && (info.canEnableCamera || info.canDisableCamera), info.sendingVideo],
    screen: [
      showsPictures && (info.canEnableScreenSharing || info.canDisableScreenSharing),
      info.sharingScreen,
    ],
    forward: [info.canForward],
    voicemail: [status === 'Connecting' && info.canForwardToAnsweringMachine],
    record: [info.canRecordStart || info.canRecordStop, info.recording],
    connect: [canConnect(call, partners)],
    conference: [open && partners.length > 0],
    move: [info.canMoveToDevice && !isWebRtcCall],
  };
  return order.filter((name) => tools[name][0]).map((name) => ({ name, pressed: tools[name][1] }));
}
