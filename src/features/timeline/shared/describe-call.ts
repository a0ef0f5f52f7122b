import type { CallParticipant } from '#api/messages/active-calls';
import type { HistoryCall } from '#api/messages/call-history';
import { ActivePersonIds } from '#ui/frame/contract/active-person-ids';
import { hasFailed } from '../fax/fax-status';

export interface CallViewer {
  readonly personId: number;
  readonly groupIds: ReadonlySet<number>;
}

/** What a call was to whoever looks at it; part of a text's key. */
export type CallOutcome =
  | 'incoming'
  | 'missed'
  | 'declined'
  | 'takenByOther'
  | 'outgoing'
  | 'notAnswered'
  | 'between'
  | 'betweenNotAnswered'
  | 'faxIn'
  | 'faxOut'
  | 'faxFailed';

export interface CallDescription {
  readonly outcome: CallOutcome;
  /** As in `icon-phone`. */
  readonly icon: string;
  readonly tone: 'tone-success' | 'tone-danger' | 'tone-neutral';
  /** Everybody but the viewer; two for a call between others. */
  readonly parties: readonly CallParticipant[];
  /** Whom the caller had meant, before the call came to another line. */
  readonly via?: CallParticipant;
  /** The colleague who answered instead. */
  readonly takenBy?: CallParticipant;
  readonly durationMsecs: number;
  readonly fromMe: boolean;
  readonly hasVoiceMessage: boolean;
  /** Reaches the other side; absent when there is none. */
  readonly callbackNumber?: string;
}

const looks: Readonly<Record<CallOutcome, readonly [icon: string, tone: CallDescription['tone']]>> = {
  incoming: ['icon-phone-in', 'tone-success'],
  missed: ['icon-phone-missed', 'tone-danger'],
  declined: ['icon-phone-missed', 'tone-neutral'],
  takenByOther: ['icon-phone-in', 'tone-neutral'],
  outgoing: ['icon-phone-out', 'tone-success'],
  notAnswered: ['icon-phone-out', 'tone-neutral'],
  between: ['icon-phone', 'tone-neutral'],
  betweenNotAnswered: ['icon-phone-missed', 'tone-neutral'],
  faxIn: ['icon-fax', 'tone-neutral'],
  faxOut: ['icon-fax', 'tone-neutral'],
  faxFailed: ['icon-fax', 'tone-danger'],
};

export const numberOf = ({ externalNumber, internalNumber, anonymous }: CallParticipant) =>
  anonymous ? undefined : externalNumber || internalNumber || undefined;

/** Who has spoken on a line that rings at many phones, or in place of its owner, if the server knows it. */
export function speakerOf({ displayPersonId, activePersonIds = [] }: CallParticipant): number | undefined {
  if (activePersonIds.length === 1) return activePersonIds[0];
  return displayPersonId > 0 ? displayPersonId : undefined;
}

export function describeCall(call: HistoryCall, { personId, groupIds }: CallViewer): CallDescription {
  const { sourceParticipant: source, targetParticipants = [], openTime, endTime, startTime } = call;
  const target = targetParticipants.at(-1);
  const isMine = (party: CallParticipant | undefined) =>
    !!party && ActivePersonIds.isMine(party, personId, groupIds);
  const toMe = targetParticipants.some(isMine);
  const fromMe = isMine(source);
  const takenByOther =
    toMe && !!openTime && !call.answeringMachine && !tookPart(targetParticipants, personId, isMine(target));

  const outcome = outcomeOf(call, { toMe, fromMe, takenByOther });
  const [icon, tone] = looks[outcome];
  const others = fromMe ? [target] : toMe ? [source] : [source, target];
  const parties = others.filter((party) => party !== undefined);
  const [meant, ...later] = calledLines(call);
  // Nobody is another one on the mobile phone.
  const isSaid =
    isMine(meant) || (!!meant?.displayPersonId && meant.displayPersonId === parties[0]?.displayPersonId);
  return {
    outcome,
    icon,
    tone,
    parties,
    via: parties.length === 1 && later.length && !isSaid ? meant : undefined,
    // Who answered may have passed it on.
    takenBy: takenByOther
      ? (targetParticipants.find(({ activePersonIds }) => activePersonIds?.length) ?? target)
      : undefined,
    durationMsecs: openTime ? Math.max(0, endTime - openTime) : Math.max(0, endTime - startTime),
    fromMe,
    hasVoiceMessage: !!call.voiceBoxMessage,
    callbackNumber: parties[0] && numberOf(parties[0]),
  };
}

/** A call to a group rings at many phones; the server tells which of them answered. */
const tookPart = (targets: readonly CallParticipant[], personId: number, isLast: boolean) =>
  targets.some(({ activePersonIds }) => activePersonIds?.includes(personId)) ||
  (isLast && !targets.at(-1)?.activePersonIds?.length);

/** All at which the call has rung, the first one as the caller had dialled it. */
function calledLines({ targetParticipants = [] }: HistoryCall): readonly CallParticipant[] {
  const isListed = (line: CallParticipant) =>
    targetParticipants.some(({ routeId }) => routeId === line.routeId);
  return targetParticipants.flatMap((party) => {
    const { initialCallee: first } = party;
    return first && !isListed(first) ? [first, party] : [party];
  });
}

/** Everybody whom the call has been at, from who called to who was reached in the end. */
export function wayOfCall(call: HistoryCall): readonly CallParticipant[] {
  const { sourceParticipant, referSourceParticipant, referTargetParticipant } = call;
  return [sourceParticipant, referSourceParticipant, ...calledLines(call), referTargetParticipant].filter(
    (party) => party !== undefined,
  );
}

interface Sides {
  readonly toMe: boolean;
  readonly fromMe: boolean;
  readonly takenByOther: boolean;
}

function outcomeOf(call: HistoryCall, sides: Sides): CallOutcome {
  const { answeringMachine, callClosedReason, fax, faxMessage, missed, openTime } = call;
  const answered = !!openTime && !answeringMachine;
  const { fromMe, toMe, takenByOther } = sides;
  if (faxMessage && hasFailed(faxMessage)) return 'faxFailed';
  if (fax) return fromMe ? 'faxOut' : 'faxIn';
  if (fromMe) return answered ? 'outgoing' : 'notAnswered';
  if (takenByOther) return 'takenByOther';
  if (toMe && !answered) return !missed && callClosedReason === 'Declined' ? 'declined' : 'missed';
  if (toMe) return 'incoming';
  return answered ? 'between' : 'betweenNotAnswered';
}
