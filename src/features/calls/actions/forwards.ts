import { DataEventDispatcher } from '#foundation/contract/events';
import type { Call } from '../contract/call-model';
import { backAfterMsecs, type Forward } from '../contract/calls';
import { wentOn } from '../model/call';
import { targetOf } from '../shared/forward-target';
import type { CallContext } from './context';

/** What arrives is soon forgotten by all screens. */
const most = 10;

/** Remembers to whom the user has passed calls on, which the server does not tell, and notices those that come back. */
export function followForwards({ around, lists }: CallContext) {
  const forwards = new DataEventDispatcher<readonly Forward[]>([]);
  /** Those that have been elsewhere. */
  const gone = new Set<string>();

  function look(late?: Forward): void {
    const { calls = [] } = lists.ownActiveCalls.value ?? {};
    const now = forwards.value!.flatMap((forward) => {
      const call = calls.find(({ callId }) => callId === forward.callId);
      if (!call || call.state === 'Ended') gone.add(forward.callId);
      const ringsAgain = call?.state === 'Ringing' && gone.has(forward.callId);
      const waits = call?.state === 'Hold' || ringsAgain;
      if (forward.back) return waits ? forward : [];
      const target = targetOf(forward, calls);
      const isRefused = target ? target.state === 'Ended' && !wentOn(target) : forward === late && !!call;
      if (!isRefused && !ringsAgain) return forward;
      // Who has gone on with it has it already.
      return waits ? { ...forward, back: true } : [];
    });
    forwards.triggerIfChanged(now);
    lists.ringForWaiting(now.flatMap(({ back, callId }) => (back ? callId : [])));
  }
  lists.ownActiveCalls.on(() => look());

  function begin({ callId }: Call, to: string): void {
    const forward = { callId, to, since: around.clock.now() };
    gone.delete(callId);
    forwards.trigger([...forwards.value!.filter((one) => one.callId !== callId), forward].slice(-most));
    const { forwardBackOnIdleMsec } = around.callSettings.value?.callForwardSettings ?? {};
    // Nobody has answered, and not every server tells.
    around.clock.after(forwardBackOnIdleMsec || backAfterMsecs, () => look(forward));
  }

  return { forwards, begin };
}
