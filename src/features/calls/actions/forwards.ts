import type { Call } from '../contract/call-model';
import { backAfterMsecs, type Forward } from '../contract/calls';
import { wentOn } from '../model/call';
import { targetOf } from '../shared/forward-target';
import { type CallContext, log } from './context';
import type { ending } from './ending';

/**
 * Remembers to whom the user has passed calls on, which the server does not tell. They wait on whichever device they are,
 * and all of these notice who comes back.
 */
export function followForwards(
  context: CallContext,
  { hangup }: Pick<ReturnType<typeof ending>, 'hangup'>,
): (call: Call, to: string) => void {
  const { around, forwards, lists } = context;
  const { callSettings, clock, controller } = around;
  // Each of them by the time at which it was passed on.
  const known = new Set<number>();
  const late = new Set<number>();
  /** Those that have been elsewhere. */
  const gone = new Set<number>();
  /** Those that wait for somebody to answer, with the conference in which they did so from the beginning. */
  const held = new Map<number, string | undefined>();

  /** The user talks to them again, alone or with others. */
  const isTakenBack = ({ since }: Forward, { conferenceId, state }: Call) =>
    held.has(since) &&
    (state === 'Open' || (state === 'Hold' && !!conferenceId && conferenceId !== held.get(since)));

  /** Whoever answered there would take them away from the user, or from the next one. */
  const stopRinging = (forward: Forward) => {
    const target = targetOf(forward, lists.ownActiveCalls.value?.calls ?? []);
    if (target?.state !== 'Ringing' || target.onThisDevice) return;
    hangup(target, 'taken back').catch((error) => log.reason('It goes on ringing there', error)());
  };

  function look(): void {
    const { calls = [], serverTime } = lists.ownActiveCalls.value ?? {};
    if (!serverTime) return;
    const taken: Forward[] = [];
    const follow = (forward: Forward): readonly Forward[] => {
      const { back, callId, since } = forward;
      const call = calls.find((one) => one.callId === callId);
      if (!call || call.state === 'Ended') {
        gone.add(since);
        return back ? [] : [forward];
      }
      const target = targetOf(forward, calls);
      const ringsAgain = call.state === 'Ringing' && gone.has(since);
      const waits = call.state === 'Hold' || ringsAgain;
      if (waits && !held.has(since)) held.set(since, call.conferenceId);
      if (isTakenBack(forward, call)) {
        taken.push(forward);
        return [];
      }
      const isRefused = target ? target.state === 'Ended' && !wentOn(target) : late.has(since);
      if (back || !(isRefused || ringsAgain)) return [forward];
      if (waits) return [{ ...forward, back: true }];
      // Another device is about to let them wait.
      return context.legOf(call) || context.phoneOf(call) ? [] : [forward];
    };
    const now = new Map(forwards.all.value!.map((forward) => [forward.since, follow(forward)]));
    if (forwards.all.value!.some((forward) => now.get(forward.since)![0] !== forward))
      forwards.change((all) => all.flatMap((forward) => now.get(forward.since) ?? forward));
    const waiting = forwards.all.value!.filter(({ back }) => back);
    lists.ringForWaiting(waiting.map(({ callId }) => callId));
    taken.forEach(stopRinging);
  }

  forwards.all.on((all) => {
    for (const { back, callId, since } of all) {
      if (back || known.has(since)) continue;
      known.add(since);
      // Until somebody answers, the caller hears nothing of what is said here.
      const call = lists.activeCallById(callId);
      const leg = call && context.legOf(call);
      if (leg) controller.hold(leg.webrtcCallId).catch((error) => log.reason('They do not wait', error)());
      // Nobody has answered, and not every server tells.
      clock.after(callSettings.value?.callForwardSettings?.forwardBackOnIdleMsec || backAfterMsecs, () => {
        late.add(since);
        look();
      });
    }
    look();
  });
  lists.ownActiveCalls.on(look);

  return ({ callId, serverTimeDelta }, to) => {
    const forward = { callId, to, since: clock.now() - serverTimeDelta };
    const former = forwards.all.value!.filter((one) => one.callId === callId);
    forwards.change((all) => [...all.filter((one) => one.callId !== callId), forward]);
    former.forEach(stopRinging);
  };
}
