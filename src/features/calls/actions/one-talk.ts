import type { Call } from '../contract/call-model';
import { type CallContext, log } from './context';
import type { media } from './media';

/** On a device of the user's own, as far as the server knows, which learns late of what waits here. */
export const isTalk = ({ status, localHold, calls: [record] }: Call) =>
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
