import type { Call } from '../contract/call-model';
import { type CallContext, log } from './context';
import type { media } from './media';
import type { muting } from './muting';

/** On a device of the user's own, as far as the server knows, which learns late of what waits here. */
const isTalk = ({ status, localHold, calls: [record] }: Call) =>
  status === 'Open' &&
  !localHold &&
  !!record?.myEndpointOpen &&
  !record.onHold &&
  !!record.myEndpointDeviceId;

/**
 * A person has one talk at a time, on whichever of their devices: the server's list of their calls reaches each of these,
 * and the one with the former talk lets it wait.
 */
export function keepOneTalk(
  context: CallContext,
  { hold, unhold }: Pick<ReturnType<typeof media>, 'hold' | 'unhold'>,
): void {
  const { lists } = context;
  let talks: readonly Call[] | undefined;
  let others: readonly Call[] | undefined;
  /** A call here, and the talk elsewhere for which it waits. */
  let waiting: readonly [string, string] | undefined;

  const includes = (list: readonly Call[] | undefined, { callId }: Call) =>
    !!list?.some((call) => call.callId === callId);
  /** The user has begun or answered it here; it may wait for another one. */
  const isCarried = (call: Call) => {
    const leg = context.legOf(call);
    return !!leg && (leg.outbound || !!leg.localOpenTime);
  };

  lists.ownActiveCalls.on(({ calls, serverTime }) => {
    if (!serverTime) return;
    const before = { talks, others };
    talks = calls.filter(isTalk);
    // In another tab, too, where it may have rung here as well.
    others = talks.filter((call) => !call.isActiveWebRtcCall && !isCarried(call));
    const here = calls.find((call) => call.isActiveWebRtcCall && call.status === 'Open');
    const elsewhere = before.others && others.find((call) => !includes(before.others, call));
    // The server tells every device the same; what it doesn't know yet has begun after all that it tells.
    const isOlder = (call: Call, than: Call) =>
      includes(before.talks, call) || (!!talks?.includes(call) && call.openClientTime < than.openClientTime);
    if (here && elsewhere && isOlder(here, elsewhere)) {
      const pair = [here.callId, elsewhere.callId] as const;
      hold(here)
        .then(() => (waiting = pair))
        .catch((error) => log.reason('Hold for another device', error)());
      return;
    }
    const [own, other] =
      waiting?.map((id) => lists.ownGroupCalls.value?.calls.find((call) => call.callId === id)) ?? [];
    if (!own?.localHold) {
      waiting = undefined;
      return;
    }
    // Somebody was only brought in from there.
    const hasJoined = other?.status === 'Open' && !!other.conferenceId && !other.calls[0]?.myEndpointOpen;
    if (!hasJoined || other.conferenceId !== own.conferenceId) return;
    waiting = undefined;
    unhold(own).catch((error) => log.reason('Going on after another device', error)());
  });
}

/**
 * A phone on the desk holds no call by itself, so the server lets nobody hear there what is said here: for as long as the
 * user talks here, or has passed the caller on.
 */
export function silenceOtherPhones(
  context: CallContext,
  { muteLocal, unmuteLocal }: Pick<ReturnType<typeof muting>, 'muteLocal' | 'unmuteLocal'>,
): void {
  const { forwards, lists, quiet } = context;
  let talks = false;
  let passedOn: readonly string[] = [];
  /** The ids of those that this client has silenced. */
  const own = new Set<string>();

  const change = (mute: typeof muteLocal, calls: readonly Call[]) => {
    for (const call of calls)
      mute(call, 'others are spoken to').catch((error) => log.reason('Another phone', error)());
  };

  function look(): void {
    const { calls = [] } = lists.ownActiveCalls.value ?? {};
    const before = { talks, passedOn };
    talks = calls.some((call) => call.isActiveWebRtcCall && call.status === 'Open');
    passedOn = forwards.all.value!.flatMap(({ back, callId }) => (back ? [] : callId));
    const begins = ({ callId }: Call) =>
      (talks && !before.talks) || (passedOn.includes(callId) && !before.passedOn.includes(callId));
    const others = calls.filter(
      (call) => isTalk(call) && context.phoneOf(call) && call.callActionInfo.canMuteLocal && begins(call),
    );
    // Another client may have gone for good, with all of its calls.
    const isElsewhere = calls.some((call) => call.calls[0]?.myEndpointOpen && !context.phoneOf(call));
    // Whom they take here is to hear them, too.
    const heard = calls.filter(
      (call) =>
        quiet.has(call) &&
        (call.isActiveWebRtcCall ||
          !(passedOn.includes(call.callId) || (own.has(call.callId) ? talks : isElsewhere))),
    );
    change(unmuteLocal, heard);
    change(muteLocal, others);
    // Until the user decides.
    quiet.set(others, true);
    for (const { callId } of others) own.add(callId);
  }
  lists.ownActiveCalls.on(look);
  forwards.all.on(look);
}
