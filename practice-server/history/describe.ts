/*
 * Turns a call that has ended into the entry that the history keeps, and adapts such an entry to
 * whoever looks at it. `remember` works out from the legs who rang, talked or declined, has
 * `describeParty` describe each side and `createEntry` compute durations and direction, and then
 * corrects what only the whole call can tell. `seenBy` takes a finished entry and one viewer. It
 * concludes from the lists of persons and active persons who has declined, so it depends on how
 * `remember` fills them.
 */
import { CallParticipant } from '#api/messages/active-calls';
import { HistoryCall } from '#api/messages/call-history';
import type { CallParty } from '#api/messages/call-signals';
import { type Call, callerOf, type Leg } from '../calls/call';
import { type Target, voiceMail } from '../calls/directory';
import { firstCalled } from '../calls/records';
import { sides } from './filter';

/** One side of a past call; `active` are those who really talked, or whose phones rang in vain. */
export function describeParty(
  { party, personIds }: Target,
  fields: {
    readonly caller?: boolean;
    /**
     * Left out, it means all persons of this side; an empty list means that nobody was active.
     */
    readonly active?: readonly number[];
    readonly anonymous?: boolean;
  } = {},
): CallParticipant {
  const { internal, internalNumber, preferredNumber, personId, companyId } = party;
  // An empty list falls back to the party's own person, so `remember` has to clear the ids
  // afterwards where nobody is to be listed.
  const persons = personIds.length || !personId ? personIds : [personId];
  return CallParticipant.of({
    caller: fields.caller,
    anonymous: fields.anonymous,
    external: !internal,
    internalNumber,
    externalNumber: internal ? undefined : preferredNumber,
    // Nobody has dialled what they don't know.
    dialedNumber: fields.anonymous ? undefined : (internalNumber ?? preferredNumber),
    displayName: party.preferredDisplayName,
    routeId: party.preferredDatabaseRouteId,
    companyIds: companyId ? [companyId] : [],
    personIds: [...persons],
    activePersonIds: [...(fields.active ?? persons)],
    displayPersonId: personId,
    displayCompanyId: companyId,
    status: 'Closed',
  });
}

type Sides = Pick<HistoryCall, 'startTime' | 'openTime' | 'endTime' | 'callClosedReason'> & {
  readonly source: CallParticipant;
  readonly target: CallParticipant;
  /** Whose lines have passed the call on. */
  readonly before?: readonly CallParticipant[];
};

/**
 * An `openTime` of 0 stands for a call that was never answered; it then rang until its end. With
 * start 1000, open 4000 and end 10000 it rang for 3000 and was talked on for 6000. With open 0 it
 * rang for 9000, was talked on for 0 and counts as missed.
 */
export function createEntry(
  id: number,
  callId: string,
  { source, target, before = [], ...times }: Sides,
): HistoryCall {
  return HistoryCall.of({
    ...times,
    id,
    callId,
    sourceParticipant: source,
    targetParticipants: [...before, target],
    dialedNumber: target.dialedNumber,
    dialedNumberBeautified: target.dialedNumber,
    missed: !times.openTime,
    incoming: source.external,
    outgoing: target.external,
    internalRingDurationMsec: (times.openTime || times.endTime) - times.startTime,
    internalTalkingDurationMsec: times.openTime ? times.endTime - times.openTime : 0,
    callJournalReadAllowed: true,
    callJournalEditAllowed: true,
    callDeleteAllowed: true,
  });
}

/** What stays of a call that has just ended. */
export function remember(id: number, call: Call): HistoryCall | undefined {
  const caller = callerOf(call);
  if (!caller) return undefined;
  const { party, personId, scout } = caller.phone;
  const fetches = call.legs.some(({ phone }) => phone.scout?.fetches);
  // It has brought somebody to the phone, and another call tells the rest.
  if (fetches && call.legs.some(({ talked }) => talked)) return undefined;
  const describeTarget = (party: CallParty) => {
    // Legs belong to a party by the identity of the object, not by its number, so a copy of the
    // party would find none.
    const legs = call.legs.filter(({ side, calledAs }) => side === 'called' && calledAs === party);
    // Somebody may have several legs, hence the set; phones without a person drop out.
    const idsOf = (some: readonly Leg[]) =>
      [...new Set(some.map(({ phone }) => phone.personId))].filter(Boolean);
    const personIds = idsOf(legs);
    const talked = idsOf(legs.filter((leg) => leg.talked));
    const declined = idsOf(legs.filter((leg) => leg.declined));
    const inVain = personIds.filter((id) => !declined.includes(id));
    const isLast = party === call.target && !talked.length;
    // Where somebody talked, only they are active, and a line that has passed the call on gets an
    // empty list if nobody talked there. At the last target of a call in vain, `undefined` makes
    // `describeParty` take everybody, unless somebody declined: if 101 and 106 rang and 106
    // declined, [101] remains.
    const active = isLast ? (declined.length ? inVain : undefined) : talked;
    // Who is connected with another caller may have hidden the number, too.
    return describeParty({ party, personIds }, { active, anonymous: legs.some((leg) => leg.anonymous) });
  };
  const entry = createEntry(id, call.id, {
    startTime: call.startTime,
    openTime: call.openTime ?? 0,
    endTime: call.endTime ?? 0,
    callClosedReason: call.closedReason as HistoryCall['callClosedReason'],
    source: describeParty(
      { party, personIds: personId && !scout ? [personId] : [] },
      { caller: true, anonymous: caller.anonymous },
    ),
    target: describeTarget(call.target),
    before: call.passedOnBy?.map(describeTarget),
  });
  // Nobody has called whoever was to be called back and didn't answer.
  if (fetches) Object.assign(entry.sourceParticipant!, { personIds: [], activePersonIds: [] });
  // The list has at least the target itself, so there is a first one even if no line has passed
  // the call on.
  if (call.broughtBy) entry.targetParticipants![0]!.initialCallee = firstCalled(call);
  // Whoever has talked before was not missed.
  entry.answeringMachine =
    call.target === voiceMail &&
    !call.legs.some(({ side, talked, phone }) => side === 'called' && talked && phone.personId);
  // Its open time alone would make a call that ended at the voice mail look answered.
  entry.missed ||= entry.answeringMachine;
  entry.callJournal = call.journal;
  return entry;
}

/** Whoever has hidden the number is known to nobody else, and whoever has declined a call hasn't missed it. */
export function seenBy(viewerId: number, call: HistoryCall): HistoryCall {
  const isHidden = ({ anonymous, personIds }: CallParticipant) => anonymous && !personIds?.includes(viewerId);
  const last = call.targetParticipants?.at(-1);
  // `remember` leaves whoever declined among the persons of the last target but not among the
  // active ones. Earlier targets can't be judged like that, as their active list is also empty
  // when the phones just rang.
  const hasDeclined =
    call.missed && last?.personIds?.includes(viewerId) && !last.activePersonIds?.includes(viewerId);
  if (!sides(call).some(isHidden) && !hasDeclined) return call;
  const hide = (party: CallParticipant) => {
    const { anonymous, caller, external, initialCallee } = party;
    return isHidden(party)
      ? CallParticipant.of({ anonymous, caller, external, initialCallee, status: 'Closed' })
      : party;
  };
  // The stored entry serves other viewers too, so only a copy is changed.
  const seen = call.deepCopy();
  return Object.assign(seen, {
    sourceParticipant: seen.sourceParticipant && hide(seen.sourceParticipant),
    targetParticipants: seen.targetParticipants?.map(hide),
    ...(hasDeclined && { missed: false, callClosedReason: 'Declined' }),
  });
}
