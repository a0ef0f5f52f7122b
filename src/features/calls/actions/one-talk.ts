import type { Call } from '../contract/call-model';
import { getCurrentOpenDevice } from '../rules/own-device';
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
  { lists }: CallContext,
  { hold, unhold }: Pick<ReturnType<typeof media>, 'hold' | 'unhold'>,
): void {
  let talks: readonly Call[] | undefined;
  /** A call here, and the talk elsewhere for which it waits. */
  let waiting: readonly [string, string] | undefined;

  lists.ownActiveCalls.on(({ calls, serverTime }) => {
    if (!serverTime) return;
    const before = talks;
    talks = calls.filter(isTalk);
    const wasThere = ({ callId }: Call) => !!before?.some((call) => call.callId === callId);
    const here = calls.find((call) => call.isActiveWebRtcCall && call.status === 'Open');
    // In another tab, too, where it may have rung here as well.
    const elsewhere = talks.find((call) => !call.isActiveWebRtcCall && before && !wasThere(call));
    // The server tells every device the same; what it doesn't know yet has begun after all that it tells.
    const isOlder = (call: Call, than: Call) =>
      wasThere(call) || (!!talks?.includes(call) && call.openClientTime < than.openClientTime);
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
 * A phone on the desk holds no call by itself, so the server lets nobody hear there what is said here. On every other
 * device, it does so for whoever was passed on from here.
 */
export function silenceOtherPhones(
  context: CallContext,
  { muteLocal, unmuteLocal }: Pick<ReturnType<typeof muting>, 'muteLocal' | 'unmuteLocal'>,
): void {
  const { around, forwards, lists } = context;
  let talks = false;
  let passedOn: readonly string[] = [];
  const isOnPhone = ({ calls: [record] }: Call) =>
    !!getCurrentOpenDevice(record!, around.settings.availableCallDeviceSettings.value);

  const change = (mute: typeof muteLocal, calls: readonly Call[]) => {
    for (const call of calls)
      mute(call, 'others are spoken to').catch((error) => log.reason('Another phone', error)());
  };

  function look(): void {
    const { calls = [] } = lists.ownActiveCalls.value ?? {};
    const before = { talks, passedOn };
    talks = calls.some((call) => call.isActiveWebRtcCall && call.status === 'Open');
    passedOn = forwards.value!.flatMap(({ back, callId }) => (back ? [] : callId));
    const begins = (call: Call) =>
      (talks && !before.talks && isOnPhone(call)) ||
      (passedOn.includes(call.callId) && !before.passedOn.includes(call.callId));
    const others = calls.filter(
      (call) => !call.onThisDevice && isTalk(call) && call.callActionInfo.canMuteLocal && begins(call),
    );
    const silent = calls.filter(({ callId }) => context.silentMeanwhile.includes(callId));
    // Whom they take here is to hear them, too.
    const heard = silent.filter(
      (call) => call.isActiveWebRtcCall || !(talks || passedOn.includes(call.callId)),
    );
    const stay = silent.filter((call) => !heard.includes(call));
    context.silentMeanwhile = [...stay, ...others].map(({ callId }) => callId);
    change(unmuteLocal, heard);
    change(muteLocal, others);
  }
  lists.ownActiveCalls.on(look);
  forwards.on(look);
}
