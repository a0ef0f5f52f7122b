import type { CallForwardSettings, Data } from '#api/contract/messages';
import { DataEventDispatcher } from '#foundation/contract/events';
import { answering } from './actions/answering';
import { conferences } from './actions/conferences';
import { CallContext, type CallSurroundings, log } from './actions/context';
import { dialling } from './actions/dialling';
import { ending } from './actions/ending';
import { forwarding } from './actions/forwarding';
import { keeping } from './actions/keeping';
import { media } from './actions/media';
import { muting } from './actions/muting';
import { keepOneTalk } from './actions/one-talk';
import { silenceOtherPhones } from './actions/other-phones';
import { mutedCalls, SharedIds } from './actions/shared-calls';
import type { CallControlService } from './contract/calls';
import { CallLists } from './lists/call-lists';
import { goOnAfterCrash } from './phone/carried-call';
import { Registration } from './phone/registration';

/** Brings the lists and the actions together; each of them lives in a file of its own. */
export function createCallControl(around: CallSurroundings): CallControlService & { destroy(): void } {
  const muted = new SharedIds(around.share?.(mutedCalls));
  const lists = new CallLists({ ...around, muted: muted.all });
  const registration = new Registration(around);
  const context = new CallContext(around, lists, registration, muted);
  goOnAfterCrash(context, registration).catch((error) => log.reason('The talk before a crash', error)());
  const { ownActiveCalls, ownGroupCalls, allCalls, anyCalls, currentWebRtcCall, heldWebRtcCall } = lists;
  const { ringingWebRtc, ringingNonWebRtc, silencedWebRtc } = lists.ringing;
  const callForwardSettings = new DataEventDispatcher<Data<CallForwardSettings>>();
  const stopSettings = around.callSettings.on(({ callForwardSettings: stored }) => {
    if (stored) callForwardSettings.triggerIfChanged(stored);
  });
  const mediaActions = media(context);
  const muteActions = muting(context);
  const endActions = ending(context);
  keepOneTalk(context, mediaActions);
  silenceOtherPhones(context, muteActions);
  return {
    ownActiveCalls,
    ownGroupCalls,
    allCalls,
    anyCalls,
    currentWebRtcCall,
    heldWebRtcCall,
    ringingWebRtc,
    ringingNonWebRtc,
    silencedWebRtc,
    activeCallById: (id) => lists.activeCallById(id),
    observeOwnGroupCallById: (id) => lists.observeOwnGroupCallById(id),
    observeCallStatistics: (id, timeoutMsecs) => lists.observeCallStatistics(id, timeoutMsecs),
    monitorCalls: (routeIds, includeInitialCallee) => lists.monitorCalls(routeIds, includeInitialCallee),
    awaitWebrtcAvailable: () => registration.awaitAvailable(),

    ...dialling(context),
    ...answering(context),
    ...endActions,
    ...forwarding(context, endActions),
    ...mediaActions,
    ...muteActions,
    ...keeping(context),
    ...conferences(context, mediaActions),

    callForwardSettings,
    setDnd: (on, message) => around.setDnd(on, message),

    destroy() {
      stopSettings();
      registration.destroy();
      lists.destroy();
    },
  };
}
