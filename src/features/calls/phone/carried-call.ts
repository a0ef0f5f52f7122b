import type { WebRtcCallInfo } from '#features/webrtc/contract/webrtc';
import { EqualityHelper } from '#foundation/contract/equality';
import type { StoredSettingInfo } from '#ui/frame/contract/settings-store';
import { type CallContext, log } from '../actions/context';
import { callHasCallId, ownParty } from '../model/call';
import type { Registration } from './registration';

/** The talk for which this computer is the phone. */
export interface CarriedCall {
  readonly callId: string;
  readonly muted: boolean;
}

/** A window that crashes leaves it behind. */
export const carriedCall: StoredSettingInfo<CarriedCall | null> = {
  key: 'carriedCall',
  storeLocation: 'Local',
  defaultValue: null,
};

const carriedOf = (legs: readonly WebRtcCallInfo[] = []): CarriedCall | null => {
  const talk = legs.find(({ callId, currentWebRtcCall, localOpenTime }) => {
    return callId && currentWebRtcCall && localOpenTime;
  });
  return talk ? { callId: talk.callId, muted: talk.localMute } : null;
};

/** When the window that carried a talk is back after a crash, the talk is heard again, and whoever was muted stays so. */
export async function goOnAfterCrash(
  context: CallContext,
  phone: Pick<Registration, 'awaitAvailable'>,
): Promise<void> {
  const { around, lists } = context;
  const { carried, controller } = around;
  if (!carried) return;
  const lost = await carried.awaitTriggered();
  let noted = lost;
  controller.calls.on((legs) => {
    const talk = carriedOf(legs);
    if (EqualityHelper.equals(talk, noted)) return;
    noted = talk;
    carried.set(talk).catch((error) => log.reason('The talk could not be noted', error)());
  });
  if (!lost) return;

  const { ownActiveCalls } = lists;
  await ownActiveCalls.awaitChecked(({ serverTime }) => serverTime > 0);
  const find = () => ownActiveCalls.value?.calls.find((call) => callHasCallId(call, lost.callId));
  if (find()?.status !== 'Open') return;
  try {
    if (!(await phone.awaitAvailable())) return;
    const call = find();
    if (call?.status !== 'Open') return;
    const { muted } = lost;
    const leg = context.legOf(call);
    if (leg) {
      // The far end has missed the sound, and proposes a new connection.
      if (muted) around.userMedia.setLocalMute(leg.webrtcCallId, true);
      await controller.answerCall(leg.webrtcCallId, 'Audio');
      return;
    }
    const { routeId } = ownParty(call) ?? {};
    const from = context.requirePhone('go on after a crash');
    await context.dialCode(from, '*898*', call.callId, { call, type: 'Audio', routeId, muted });
  } catch (error) {
    around.notifications.publishError(error, { key: 'callControlService.soundLost' });
  }
}
