import {
  type Call,
  otherParty,
  ownParty,
  type ParticipantDisplay,
  wentOn,
} from '#features/calls/contract/call-model';
import type { VcardPhoneNumber } from '#features/people/contract/dial-card';
import type { CallCloseReason } from '#features/webrtc/contract/webrtc';
import { PhonenumberHelper } from '#foundation/contract/phone-numbers';

export interface ShownState {
  readonly look: 'is-ringing' | 'is-active' | 'is-hold' | 'is-hold is-back' | 'is-over';
  /** Of a text about the state. */
  readonly key: string;
  /** Of whom the text speaks. */
  readonly name?: string;
  /** Since when a time runs beside it. */
  readonly since?: number;
}

const endings: Partial<Record<CallCloseReason, string>> = {
  Busy: 'busy',
  Declined: 'declined',
  DND: 'dnd',
  NotFound: 'notFound',
  Failed: 'failed',
  MakeCallFailed: 'failed',
  RenegotiateFailed: 'failed',
};

/** What a card says first. */
export function shownState(call: Call): ShownState {
  const { state, openClientTime: since, closeReason, callActionInfo } = call;
  if (state === 'Ended') {
    const why = wentOn(call) ? undefined : closeReason && endings[closeReason];
    // Whoever has talked was there.
    const unanswered = isMissed(call) ? 'missed' : isTaken(call) ? 'taken' : why;
    const ending = since ? why === 'failed' && 'brokenOff' : unanswered;
    return { look: 'is-over', key: `callCard.ended.${ending || 'normal'}` };
  }
  const type = call.personalCallDirection === 'Target' ? 'Incoming' : 'Outgoing';
  if (state === 'Ringing')
    return { look: 'is-ringing', key: `callCard.ringing.${type}`, since: call.startClientTime };
  if (state === 'Hold') return { look: 'is-hold', key: 'callCard.held', since };
  if (callActionInfo.remoteHold) return { look: 'is-hold', key: 'callCard.remoteHeld', since };
  return { look: 'is-active', key: 'callCard.open', since };
}

/** The caller has given up, and nobody has answered elsewhere. */
export const isMissed = ({ calls, closeReason, openClientTime, personalCallDirection }: Call) =>
  personalCallDirection === 'Target' &&
  !openClientTime &&
  (closeReason === 'RemoteHangup' || calls[0]?.callClosedReason === 'Canceled');

/** Others have answered, or the user has on another device. */
const isTaken = (call: Call) => call.personalCallDirection === 'Target' && wentOn(call);

/** Put before the reason of a call by whoever has placed it, in one of our languages. */
const justification = /^\s*(?:Anlass|Reason):\s*/;

export function justificationOf({ calls }: Call): string | undefined {
  const details = calls[0]?.callJournal?.details ?? '';
  return justification.test(details) ? details.replace(justification, '').trim() : undefined;
}

/** How long the call has taken; for one that is over, all of it. */
export function shownTime(call: Call, now: number): string | undefined {
  const { openClientTime: opened, endClientTime: ended } = call;
  if (ended) return opened && ended - opened > 1000 ? callTime(ended - opened) : undefined;
  const { since } = shownState(call);
  return since ? callTime(now - since) : undefined;
}

/** As on a clock: 04:12, and 1:04:12 after an hour. */
export function callTime(msecs: number): string {
  const seconds = Math.max(0, Math.floor(msecs / 1000));
  const parts = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60];
  const [first, ...rest] = parts[0] ? parts : parts.slice(1);
  return [
    String(first).padStart(parts[0] ? 1 : 2, '0'),
    ...rest.map((part) => String(part).padStart(2, '0')),
  ].join(':');
}

export const partyName = (party: ParticipantDisplay | undefined): string => {
  const { displayName, anonymous, internalNumber, externalNumber } = party ?? {};
  return displayName || (anonymous ? '' : internalNumber || externalNumber || '');
};

/** Nothing for somebody who does not want to be known, or of whom the number is all that is known. */
export function numberToShow(party: ParticipantDisplay | undefined): string {
  const { anonymous, internalNumber, externalNumber } = party ?? {};
  const number = internalNumber || externalNumber || '';
  return anonymous || PhonenumberHelper.isNumberMatch(number, partyName(party)) ? '' : number;
}

/** Empty for somebody who does not want to be known; a call between others has two names. */
export const callName = (call: Call): string => {
  if (!ownParty(call) && call.callee) return [call.caller, call.callee].map(partyName).join(' → ');
  return partyName(otherParty(call));
};

/** The card of somebody in a call; the number of somebody unknown can be stored from there. */
export function contactOf(party: ParticipantDisplay): VcardPhoneNumber | undefined {
  const { anonymous, displayCompanyId, displayPersonId, externalNumber, internalNumber } = party;
  const options = { noOneClickDial: true };
  if (displayPersonId) return { personId: displayPersonId, options };
  const phoneNumber = anonymous ? undefined : externalNumber || internalNumber;
  const companyId = displayCompanyId || undefined;
  return companyId || phoneNumber ? { companyId, phoneNumber, options } : undefined;
}
