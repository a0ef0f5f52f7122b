import { ActiveCall, CallParticipant } from '../../src/api/messages/active-calls';
import type { CallParty } from '../../src/api/messages/call-signals';
import type { Call, Leg } from './call';

/** A call as one of the company's people sees it. */
export function describeCall(call: Call, viewerId: number): ActiveCall {
  const own = call.legs.find(({ phone }) => phone.personId === viewerId);
  const status = call.endTime ? 'Closed' : call.openTime ? 'Open' : 'Connecting';
  const caller = call.legs.filter((leg) => leg === call.legs[0]);
  const called = call.legs.slice(1);
  return ActiveCall.of({
    callId: call.id,
    participants: [
      describeParty(call, caller[0]?.phone.party, caller, true),
      describeParty(
        call,
        called.find(({ state }) => state === 'open')?.phone.party ?? call.target,
        called,
        false,
      ),
    ],
    status,
    startTime: call.startTime,
    openTime: call.openTime,
    endTime: call.endTime,
    callClosedReason: call.closedReason,
    mine: own !== undefined,
    personalCallDirection: own && (own === caller[0] ? 'Source' : 'Target'),
    myEndpointId: own?.endPointId,
    myEndpointOpen: own?.state === 'open',
    myEndpointDeviceId: own?.phone.deviceIds[0],
    otherEndpointId: own?.other?.endPointId,
    onHold: own?.holding,
    allowHangup: own !== undefined && status !== 'Closed',
    redirectAllowed: own !== undefined && status !== 'Closed',
  });
}

function describeParty(
  call: Call,
  party: CallParty | undefined,
  legs: readonly Leg[],
  caller: boolean,
): CallParticipant {
  const live = legs.filter(({ state }) => state !== 'ended');
  const open = legs.filter(({ state }) => state === 'open');
  const people = (some: readonly Leg[]) => [...new Set(some.map(({ phone }) => phone.personId))];
  const devices = (some: readonly Leg[]) => [...new Set(some.flatMap(({ phone }) => phone.deviceIds))];
  return CallParticipant.of({
    callId: call.id,
    caller,
    external: !party?.internal,
    internalNumber: party?.internalNumber,
    externalNumber: party?.internal ? undefined : party?.preferredNumber,
    displayName: party?.preferredDisplayName,
    routeId: party?.preferredDatabaseRouteId,
    personIds: legs.length ? people(legs) : party?.personId ? [party.personId] : [],
    activePersonIds: people(live),
    displayPersonId: party?.personId,
    displayCompanyId: party?.companyId,
    deviceIds: devices(legs),
    activeDeviceIds: devices(live),
    openEndPointIds: open.map(({ endPointId }) => endPointId),
    status: open.length ? 'Open' : live.length ? 'Connecting' : 'Closed',
  });
}
