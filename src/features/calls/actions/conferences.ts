import {
  CallActionConferenceCallRequest,
  type ConferenceAction,
  type EndPointId,
} from '#api/messages/call-actions';
import type { Call, ParticipantDisplay } from '../contract/call-model';
import { mergedCallsIn, ownCallsIn } from '../rules/end-conference';
import { getEndPointId } from '../rules/end-points';
import { type CallContext, log } from './context';
import type { media } from './media';

/** A party with the one on the other side of the same call. */
type Sides = readonly [ParticipantDisplay | undefined, ParticipantDisplay | undefined];
const sidesOf = ({ caller, callee }: Call): readonly Sides[] => [
  [caller, callee],
  [callee, caller],
];

interface OwnEndPoint {
  readonly call: Call;
  readonly endPoint: EndPointId;
}

const ownEndPoints = (call: Call): readonly OwnEndPoint[] =>
  sidesOf(call).flatMap(([party, other]) => {
    const endPoint = party?.me ? getEndPointId(party, other) : undefined;
    return endPoint ? [{ call, endPoint }] : [];
  });

/** What a conference of these calls is made of; nothing when it would be two. The user stays in it over one of their calls. */
function planConference(calls: readonly Call[], known: readonly Call[], staysOver: (call: Call) => boolean) {
  const [existingConferenceId, second] = new Set(calls.flatMap(({ conferenceId }) => conferenceId ?? []));
  if (second) return undefined;
  const members = known.filter(({ conferenceId }) => conferenceId && conferenceId === existingConferenceId);
  const own = new Map(
    [...calls, ...members].flatMap(ownEndPoints).map((one) => [one.endPoint.endPointId, one]),
  );
  const others = calls
    .filter(({ conferenceId }) => !conferenceId)
    .flatMap(sidesOf)
    .flatMap(([party, other]) => (party && !party.me ? (getEndPointId(party, other) ?? []) : []));

  const candidates = [...own.values()];
  // Otherwise they talk on another device.
  const staying =
    candidates.find(({ call }) => staysOver(call)) ??
    candidates.find(({ call }) => call.state === 'Open') ??
    candidates[0];
  return {
    existingConferenceId,
    endPoints: staying ? [...others, staying.endPoint] : others,
    terminateEndPoints: candidates.filter((one) => one !== staying).map(({ endPoint }) => endPoint),
  };
}

const isCurrent = ({ callActionInfo, localHold }: Call) => callActionInfo.currentWebRtcCall && !localHold;

export function conferences(context: CallContext, { unhold }: Pick<ReturnType<typeof media>, 'unhold'>) {
  const send = (action: ConferenceAction, fields: Partial<CallActionConferenceCallRequest>) =>
    context.ask(
      CallActionConferenceCallRequest.of({
        performForUserId: context.around.login.user.value?.userId,
        action,
        ...fields,
      }),
      (message) => message ?? 'conference error',
    );

  async function join(calls: readonly Call[], staysOver = isCurrent): Promise<boolean> {
    if (!calls.length) return false;
    const { ownGroupCalls, allCalls } = context.lists;
    const known = [ownGroupCalls, allCalls].flatMap(({ value }) => value?.calls ?? []);
    const plan = planConference(
      calls.map((call) => context.latest(call)),
      known,
      staysOver,
    );
    if (!plan) {
      log.w('Cannot (yet) connect two different conferences')();
      return false;
    }
    return send('Join', { ...plan, personalConferenceId: plan.existingConferenceId ? undefined : 'adhoc' });
  }

  const leave = (call: Call, callerSide: boolean) => {
    const { caller, callee, conferenceId } = call;
    const endPoint = callerSide ? getEndPointId(caller, callee) : getEndPointId(callee, caller);
    return send('Leave', { existingConferenceId: conferenceId, endPoints: endPoint && [endPoint] });
  };

  /** A conference that does not change is seen by everybody, and needs no message. */
  const orFalse = (what: string, attempt: Promise<boolean>) =>
    attempt.catch((error) => {
      log.reason(`Conference error (${what})`, error)();
      return false;
    });

  return {
    joinAdhocConference: (calls: readonly Call[]) => orFalse('join', join(calls)),
    /** Whoever brings somebody in comes back as they were: muted, with their camera, and on the same device. */
    async addToConference(calls: readonly Call[]): Promise<boolean> {
      const conference = calls.find(({ conferenceId }) => conferenceId);
      if (!(await join(calls, ({ callId }) => callId === conference?.callId))) return false;
      const own = conference && context.latest(conference);
      return !own?.callActionInfo.canUnhold || unhold(own);
    },
    terminateConference: (existingConferenceId: string) =>
      send('TerminateConference', { existingConferenceId }),
    async dissolveConference(existingConferenceId: string): Promise<boolean> {
      const { calls = [] } = context.lists.ownActiveCalls.value ?? {};
      const own = ownCallsIn(existingConferenceId, calls);
      const merged = mergedCallsIn(existingConferenceId, calls);
      const endPoints = merged.flatMap(ownEndPoints).map(({ endPoint }) => endPoint);
      if (!merged.length || !(await send('Leave', { existingConferenceId, endPoints }))) return false;
      // Nobody is to be heard by chance.
      for (const call of own) {
        const leg = context.legOf(call);
        if (leg && !leg.localHold) await context.around.controller.hold(leg.webrtcCallId);
      }
      return true;
    },
    removeFromConference: (call: Call, callerSide: boolean) =>
      orFalse('leave', leave(context.latest(call), callerSide)),

    async removeParticipantFromConference(conferenceId: string, personId: number): Promise<boolean> {
      const calls = context.lists.allCalls.value?.calls.filter((call) => call.conferenceId === conferenceId);
      const isPerson = (party: ParticipantDisplay | undefined) =>
        party?.pvxParticipant?.displayPersonId === personId;
      const requests = (calls ?? []).flatMap((call) => [
        ...(isPerson(call.callee) ? [leave(call, false)] : []),
        ...(isPerson(call.caller) ? [leave(call, true)] : []),
      ]);
      const all = Promise.all(requests).then(
        (answers) => answers.length > 0 && answers.every((done) => done),
      );
      return orFalse('terminate', all);
    },
  };
}
