import type { Call } from '../contract/call-model';
import { backAfterMsecs, type Forward } from '../contract/calls';
import { wentOn } from '../model/call';
import { targetOf } from '../shared/forward-target';
import { type CallContext, log } from './context';
import type { ending } from './ending';

/** What arrives is soon forgotten by all screens. */
const most = 10;

/** Remembers to whom the user has passed calls on, which the server does not tell, and notices those that come back. */
export function followForwards(
  { around, forwards, lists }: CallContext,
  { hangup }: Pick<ReturnType<typeof ending>, 'hangup'>,
): (call: Call, to: string) => void {
  /** Those that have been elsewhere. */
  const gone = new Set<string>();
  /** Those that wait for somebody to answer, with the conference in which they did so from the beginning. */
  const held = new Map<string, string | undefined>();

  /** The user talks to them again, alone or with others. */
  const isTakenBack = ({ callId, conferenceId, state }: Call) =>
    held.has(callId) &&
    (state === 'Open' || (state === 'Hold' && !!conferenceId && conferenceId !== held.get(callId)));

  function look(late?: Forward): void {
    const { calls = [] } = lists.ownActiveCalls.value ?? {};
    const taken: Call[] = [];
    const now = forwards.value!.flatMap((forward) => {
      const call = calls.find(({ callId }) => callId === forward.callId);
      if (!call || call.state === 'Ended') gone.add(forward.callId);
      const target = targetOf(forward, calls);
      if (call?.state === 'Hold' && !held.has(call.callId)) held.set(call.callId, call.conferenceId);
      if (call && isTakenBack(call)) {
        if (target?.state === 'Ringing' && !target.onThisDevice) taken.push(target);
        return [];
      }
      const ringsAgain = call?.state === 'Ringing' && gone.has(forward.callId);
      const waits = call?.state === 'Hold' || ringsAgain;
      if (forward.back) return waits ? forward : [];
      const isRefused = target ? target.state === 'Ended' && !wentOn(target) : forward === late && !!call;
      if (!isRefused && !ringsAgain) return forward;
      // Who has gone on with it has it already.
      return waits ? { ...forward, back: true } : [];
    });
    forwards.triggerIfChanged(now);
    lists.ringForWaiting(now.flatMap(({ back, callId }) => (back ? callId : [])));
    // Whoever answered there would take them away from the user.
    for (const target of taken)
      hangup(target, 'taken back').catch((error) => log.reason('It goes on ringing there', error)());
  }
  lists.ownActiveCalls.on(() => look());

  return ({ callId }, to) => {
    const forward = { callId, to, since: around.clock.now() };
    gone.delete(callId);
    held.delete(callId);
    forwards.trigger([...forwards.value!.filter((one) => one.callId !== callId), forward].slice(-most));
    const { forwardBackOnIdleMsec } = around.callSettings.value?.callForwardSettings ?? {};
    // Nobody has answered, and not every server tells.
    around.clock.after(forwardBackOnIdleMsec || backAfterMsecs, () => look(forward));
  };
}
