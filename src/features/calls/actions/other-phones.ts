import type { Call } from '../contract/call-model';
import { type CallContext, log } from './context';
import type { muting } from './muting';
import { isTalk } from './one-talk';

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
