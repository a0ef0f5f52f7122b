/*
 * Turns a call into what clients are shown: one ActiveCall per viewer, with a CallParticipant for
 * each side. describeCall first picks the viewer's own leg, on which the personal flags hang,
 * whereas describeSide reads all legs of a side, whoever they belong to. Both derive their result
 * afresh and leave the call unchanged.
 */
import { ActiveCall, CallParticipant, ConferenceEndPoint } from '#api/messages/active-calls';
import type { CallParty } from '#api/messages/call-signals';
import { JidHelper } from '#foundation/contract/jids';
import type { Call, Leg } from './call';

/** What the phones of a person have to do with a call; nothing any more when it goes on without them. */
export const legsOf = ({ legs, endTime }: Call, personId: number) =>
  legs.filter(
    ({ phone, state, wentOn }) => phone.personId === personId && !wentOn && (endTime || state !== 'ended'),
  );

/** A call as one of the company's people sees it, with the calls of those who are in the same room. */
export function describeCall(call: Call, viewerId: number, others: readonly Call[] = []): ActiveCall {
  // While the call runs, a viewer whose legs have all ended gets an empty list, so `mine` turns
  // false. Once endTime is set, ended legs count again unless they went on.
  const legs = legsOf(call, viewerId);
  const own = legs.find(({ state }) => state === 'open') ?? legs[0];
  // An ended call can have an openTime too, so the end is tested first: openTime 5000 with endTime
  // 9000 gives 'Closed'.
  const status = call.endTime ? 'Closed' : call.openTime ? 'Open' : 'Connecting';
  const runs = own !== undefined && status !== 'Closed';
  const talks = own?.state === 'open';
  // Needs an open leg that has a seat or whose phone isn't direct; a direct phone without a seat
  // gets false for both directions of sound.
  const passesServer = talks && (!!own.seat || !own.phone.direct);
  return ActiveCall.of({
    callId: call.id,
    otherCallids: [...(own?.formerCallIds ?? [])],
    participants: [
      describeSide(call, 'caller', viewerId),
      describeSide(call, 'called', viewerId),
      ...others.map((other) => describeSide(other, 'caller')),
    ],
    status,
    startTime: call.startTime,
    openTime: call.openTime,
    endTime: call.endTime,
    callClosedReason: call.closedReason,
    mine: own !== undefined,
    personalCallDirection: own && (own.side === 'caller' ? 'Source' : 'Target'),
    myEndpointId: own?.endPointId,
    myEndpointOpen: talks,
    myEndpointDeviceId: own?.phone.deviceIds[0],
    otherEndpointId: own?.other?.endPointId,
    onHold: own?.holding,
    canSendAudio: talks && !own.cannotSpeak,
    allowDisableSendAudio: passesServer,
    canReceiveAudio: talks && !own.cannotHear,
    allowDisableReceiveAudio: passesServer,
    allowHangup: runs,
    redirectAllowed: runs && own.state !== 'dialling',
    redirectToAnsweringMachineAllowed: runs && own.side === 'called',
    callRecordingAllowed: talks,
    callRecording: call.recording,
    callLiveTranscribingAllowed: talks,
    callLiveTranscribing: call.transcribing,
    callJournalEditAllowed: own !== undefined,
    callJournal: call.journal,
  });
}

/**
 * Reads the legs of one side three ways: all, those not ended, and those open. If one of two
 * phones has ended and the other rings, deviceIds covers both, activeDeviceIds only the ringing
 * one, and the status is 'Connecting'. A side without legs is 'Closed'.
 */
export function describeSide(call: Call, side: Leg['side'], viewerId?: number): CallParticipant {
  const legs = call.legs.filter((leg) => leg.side === side);
  const live = legs.filter(({ state }) => state !== 'ended');
  const open = legs.filter(({ state }) => state === 'open');
  const called = side === 'called' ? call.target : undefined;
  // An ended call stays with whoever has talked, such as a colleague who took it over.
  const talker = open[0] ?? (call.endTime ? legs.findLast(({ talked }) => talked) : undefined);
  // Whoever talks goes first, then the target, then the latest leg. So the called side shows its
  // target while phones merely ring, and the party of the answering phone once one is open. The
  // caller's side has no target here.
  const party: CallParty | undefined = talker?.phone.party ?? called ?? legs.at(-1)?.phone.party;
  // Whoever passes somebody on sees it as a call of their own.
  const personOf = ({ phone: { party, personId, scout } }: Leg) =>
    scout && personId !== viewerId ? party.personId : personId;
  // Several phones of one person give one id, and a missing or zero id is dropped.
  const people = (some: readonly Leg[]) => [...new Set(some.map(personOf))].filter(Boolean);
  const devices = (some: readonly Leg[]) => [...new Set(some.flatMap(({ phone }) => phone.deviceIds))];
  const hidden = (talker ?? legs.at(-1))?.anonymous;
  return CallParticipant.of({
    callId: call.id,
    caller: side === 'caller',
    external: !party?.internal,
    anonymous: hidden,
    ...(!hidden && {
      internalNumber: party?.internalNumber,
      externalNumber: party?.internal ? undefined : party?.preferredNumber,
      displayName: party?.preferredDisplayName,
      displayPersonId: party?.personId,
      displayCompanyId: party?.companyId,
    }),
    // Whoever answers for a team does so on its line.
    routeId: (called ?? party)?.preferredDatabaseRouteId,
    personIds: legs.length ? people(legs) : party?.personId ? [party.personId] : [],
    activePersonIds: people(live),
    deviceIds: devices(legs),
    activeDeviceIds: devices(live),
    openEndPointIds: open.map(({ endPointId }) => endPointId),
    status: open.length ? 'Open' : live.length ? 'Connecting' : 'Closed',
    initialCallee: called && firstCalled(call),
    conferenceId: call.conferenceId,
    conferenceDevice: JidHelper.isRoomConferenceNumber(called?.preferredNumber),
    conferenceEndPoint:
      call.conferenceId && legs.some(({ phone }) => phone.personId === call.conferenceOwnerId)
        ? ConferenceEndPoint.of({ conferenceId: call.conferenceId, role: 'Administrator' })
        : undefined,
  });
}

/** Who has let the call go on to somebody else. */
export function firstCalled({ broughtBy, passedOnBy: [first] = [] }: Call): CallParticipant | undefined {
  // Only the first of passedOnBy counts, and only without broughtBy: passed on by Jonas and then
  // Lena, the call names Jonas. With neither, the result is undefined.
  const party = broughtBy ?? first;
  return (
    party &&
    CallParticipant.of({
      internalNumber: party.internalNumber,
      displayName: party.preferredDisplayName,
      routeId: party.preferredDatabaseRouteId,
      personIds: party.personId ? [party.personId] : [],
      displayPersonId: party.personId,
    })
  );
}
