import type { ActiveCall, CallParty, Data } from '#api/contract/messages';
import type { WebRtcCallInfo } from '#features/webrtc/contract/webrtc';
import type { AvailableCallDeviceSettings } from '../contract/call-control-settings';
import type { Call, ParticipantDisplay } from '../contract/call-model';
import { aboutSameTime, createCall } from '../model/call';
import { fromParticipant, fromParty, isMyActive, type Viewer } from '../model/party';
import { getCallActionInfo } from '../rules/action-flags';
import { isAnswerAllowed, type Leg } from '../rules/answer-permissions';
import { getCloseReason } from '../rules/close-reason';
import { getCurrentOpenDevice, type OwnDevice } from '../rules/own-device';
import { isSameCall, type ServerCallList } from './pvx-active-calls-service';

/** All that decides how calls look at a moment. */
export interface CallSources {
  readonly list?: ServerCallList;
  readonly legs: readonly Leg[];
  readonly viewer: Viewer;
  readonly device: OwnDevice;
  readonly available?: AvailableCallDeviceSettings;
  readonly silenced: ReadonlySet<string>;
  /** The ids of those in which the user is muted, on whichever device. */
  readonly muted: readonly string[];
  readonly serverTimeDelta: number;
  readonly now: number;
  /** As they were built the last time. */
  readonly previous: readonly Call[];
  /** Calls by the records that they were built from; empty after any other change to how they look. */
  readonly known: WeakMap<Data<ActiveCall>, Call>;
  /** Gives names to callers from outside. */
  readonly resolve: (party: ParticipantDisplay | undefined) => ParticipantDisplay | undefined;
}

/** The server's calls, and behind them those of which only this client knows so far; each one once. */
export function buildActiveCallList(sources: CallSources): readonly Call[] {
  const { list, legs } = sources;
  const fromServer = list?.calls.flatMap((record) => serverCall(record, sources) ?? []) ?? [];
  const taken = new Set(fromServer.flatMap((call) => legsOfCall(call.calls, legs)));
  const rest = Map.groupBy(
    legs.filter((leg) => !taken.has(leg)),
    ({ info }) => info.callId,
  );
  return [...fromServer, ...[...rest.values()].flatMap((group) => ownCall(group, sources) ?? [])];
}

const legsOfCall = (records: readonly Data<ActiveCall>[], legs: readonly Leg[]) =>
  legs.filter(({ info: { callId } }) => records.some((record) => isSameCall(record, callId)));

/** A call can ring on several phones that this client is. */
function chooseLeg(legs: readonly Leg[]): Leg | undefined {
  const live = legs.filter(({ info }) => !info.terminated);
  return live.find(({ info }) => info.callScreenCallId) ?? live[0];
}

/** Of hundreds of calls, the server has news of a few; the others stay the same objects. */
function serverCall(record: Data<ActiveCall>, sources: CallSources): Call | undefined {
  const legs = legsOfCall([record], sources.legs);
  if (legs.length) return mergedCall(record, legs, sources);
  const { known, serverTimeDelta } = sources;
  const before = known.get(record);
  if (before && aboutSameTime.similar(before.serverTimeDelta, serverTimeDelta)) return before;
  const call = mergedCall(record, legs, sources);
  if (call) known.set(record, call);
  return call;
}

function mergedCall(record: Data<ActiveCall>, legs: readonly Leg[], sources: CallSources): Call | undefined {
  const { list, viewer, resolve, now, previous, serverTimeDelta } = sources;
  const { callId, status, personalCallDirection } = record;
  if (!callId || !status) return undefined;
  const leg = chooseLeg(legs);
  const goesOnElsewhere = ({ info }: Leg) => status === 'Open' && info.terminatedReason === 'OtherHangup';
  // The user has left it since, whatever the server's last news say.
  const left = (each: Leg) => (each.info.terminatedTime ?? 0) > list!.localTime && !goesOnElsewhere(each);
  if (!leg && status !== 'Closed' && legs.some(left)) return undefined;

  const source = record.participants?.find(({ caller }) => caller);
  const target = record.participants?.find(({ caller }) => !caller);
  const { local, remote, outbound } = leg?.info ?? {};
  // A call that was picked up has begun elsewhere, though this client has dialled for it.
  const isCaller = personalCallDirection ? personalCallDirection === 'Source' : outbound;
  const party = (participant: typeof source, webRtc: Data<CallParty> | undefined) =>
    participant && resolve(fromParticipant(participant, viewer, webRtc));
  const caller = party(source, isCaller ? local : remote);
  const callee = party(target, isCaller ? remote : local);
  const own = caller?.me ? caller : callee?.me ? callee : undefined;
  const other = own === caller ? callee : caller;
  // And not one that somebody else in the group has taken.
  const mine = !!own && (!!leg || isMyActive(own, viewer));

  const question = { status, leg, call: record, own: own?.pvxParticipant };
  const openOn = leg ? 'WebRTC' : getCurrentOpenDevice(record, sources.available);
  const permissions = isAnswerAllowed({ ...question, device: sources.device, openOn });
  const toLocal = (time: number) => time && time + serverTimeDelta;
  const ended = legs.find(({ info }) => info.terminatedReason);
  const closedBefore = () => previous.find((call) => call.callId === callId)?.closeTime;
  return createCall({
    callId,
    ...legFields(leg),
    status,
    personalCallDirection,
    caller,
    callee,
    forwarder: own === callee && !callee?.initialCallee?.me ? callee?.initialCallee : undefined,
    otherInitial: other?.initialCallee,
    calls: [record],
    callActionInfo: getCallActionInfo({
      ...question,
      own: mine,
      permissions,
      // A phone on the desk has a microphone of its own.
      muted: !openOn && sources.muted.includes(callId),
    }),
    silenced: sources.silenced.has(callId),
    serverTimeDelta,
    startClientTime: toLocal(record.startTime),
    openClientTime: toLocal(record.openTime),
    closeTime: status === 'Closed' ? closedBefore() || record.endTime || now - serverTimeDelta : 0,
    closeReason:
      status === 'Closed'
        ? (ended?.info.terminatedReason ?? getCloseReason(record.callClosedReason))
        : undefined,
  });
}

function ownCall(legs: readonly Leg[], sources: CallSources): Call | undefined {
  const leg = chooseLeg(legs);
  if (!leg?.info.local || !leg.info.remote) return undefined;
  const { info } = leg;
  const status = isOpen(info) ? 'Open' : 'Connecting';
  const permissions = isAnswerAllowed({ status, leg, device: sources.device, openOn: 'WebRTC' });
  return createCall({
    ...legFields(leg),
    ...legParties(info, sources.resolve),
    callId: info.callId,
    status,
    personalCallDirection: info.outbound ? 'Source' : 'Target',
    calls: [],
    callActionInfo: getCallActionInfo({ status, own: true, permissions, leg }),
    silenced: sources.silenced.has(info.callId),
    serverTimeDelta: sources.serverTimeDelta,
    startClientTime: info.startTime,
    openClientTime: status === 'Open' ? Math.max(info.localOpenTime!, info.remoteOpenTime!) : 0,
    closeTime: 0,
  });
}

const isOpen = ({ localOpenTime, remoteOpenTime }: WebRtcCallInfo) => !!localOpenTime && !!remoteOpenTime;

const legFields = (leg: Leg | undefined) => ({
  webrtcCallId: leg?.info.webrtcCallId,
  callScreenCallId: leg?.info.callScreenCallId,
  onThisDevice: !!leg,
});

export function legParties(info: WebRtcCallInfo, resolve: CallSources['resolve']) {
  const { callId, outbound } = info;
  const status = isOpen(info) ? 'Open' : 'Connecting';
  const local = fromParty(info.local!, { me: true, caller: outbound, callId, status });
  const remote = fromParty(info.remote!, { me: false, caller: !outbound, callId, status });
  const [caller, callee] = outbound ? [local, remote] : [remote, local];
  return { caller: resolve(caller), callee: resolve(callee) };
}
