import type { IEvent } from '#foundation/contract/events';
import { call, describeService, event, oneWay } from '#foundation/contract/messaging';
import type { CallSnapshot } from '../integration/call-snapshot';
import { flag, optional, type Read, record, text } from './records';

export interface CallsOfUser {
  /** In milliseconds, 0 when unknown. */
  readonly serverTime: number;
  readonly localTime: number;
  readonly calls: readonly CallSnapshot[];
}

export interface WantedCall {
  readonly number?: string;
  readonly video: boolean;
  readonly callScreenCallId?: string;
}

/** The phone's own call screen, which shows our calls beside those of the phone. */
export abstract class CallBridge {
  abstract updateCallList(calls: CallsOfUser): void;
  /** Takes a call away that did not come about. */
  abstract closeCallScreenCall(callScreenCallId: string): Promise<void>;

  abstract readonly initiateCallEvent: IEvent<WantedCall>;
  abstract readonly callAnswered: IEvent<{ readonly callId: string; readonly video: boolean }>;
  abstract readonly callEnded: IEvent<{ readonly callId: string }>;
  abstract readonly callRejected: IEvent<{ readonly callId: string }>;
  abstract readonly callMute: IEvent<{ readonly callId: string; readonly mute: boolean }>;
  abstract readonly callHold: IEvent<{ readonly callId: string; readonly hold: boolean }>;
  abstract readonly callGrouped: IEvent<{ readonly callId: string; readonly otherCallId: string }>;
  abstract readonly callUngrouped: IEvent<{ readonly callId: string }>;
  abstract readonly dtmfEntered: IEvent<{ readonly callId: string; readonly digits: string }>;

  /** Before a call is answered, so that the phone knows that it is busy. */
  abstract beforeOpenCall(opened: OpenedCall): Promise<void>;
  abstract playDialTone(play: boolean): void;
  /** The phone rings by itself, as the user wants it. */
  abstract setRinging(tone: { readonly file: string; readonly volumePercent: number }): void;
}

export interface OpenedCall {
  readonly callId: string;
  readonly incoming: boolean;
  readonly video: boolean;
  readonly startTime: number;
  readonly openTime: number;
  readonly number?: string;
  readonly displayName?: string;
}

/** Keys of a telephone, and nothing that a dial command could hide in. */
const digits: Read<string> = (value) => {
  const keys = text(value);
  if (!/^[\d*#A-D,]{1,64}$/i.test(keys)) throw new Error('Expected keys of a telephone');
  return keys;
};

const callOnly = record<{ callId: string }>({ callId: text });

export const callBridgeDescription = describeService(CallBridge, 'callBridge', {
  updateCallList: oneWay(),
  closeCallScreenCall: call(),
  initiateCallEvent: event({
    result: record<WantedCall>({
      number: optional(text),
      video: (value) => value === true,
      callScreenCallId: optional(text),
    }),
  }),
  callAnswered: event({
    result: record<{ callId: string; video: boolean }>({
      callId: text,
      video: (value) => value === true,
    }),
  }),
  callEnded: event({ result: callOnly }),
  callRejected: event({ result: callOnly }),
  callMute: event({ result: record<{ callId: string; mute: boolean }>({ callId: text, mute: flag }) }),
  callHold: event({ result: record<{ callId: string; hold: boolean }>({ callId: text, hold: flag }) }),
  callGrouped: event({
    result: record<{ callId: string; otherCallId: string }>({ callId: text, otherCallId: text }),
  }),
  callUngrouped: event({ result: callOnly }),
  dtmfEntered: event({ result: record<{ callId: string; digits: string }>({ callId: text, digits }) }),
  beforeOpenCall: call(),
  playDialTone: oneWay(),
  setRinging: oneWay(),
});
