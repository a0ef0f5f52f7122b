import {
  CallHistoryActionCallbackRequest,
  CallHistoryActionFax,
  CallHistoryActionRecordedCall,
  type CallHistoryActionRequest,
  CallHistoryActionVoiceBox,
  CallHistoryActionVoipCall,
  type HistoryCall,
} from '#api/messages/call-history';

/** The call as it is afterwards; nothing when the action means another one. */
export function actOn(
  call: HistoryCall,
  action: CallHistoryActionRequest,
  { personId, now }: { readonly personId: number; readonly now: number },
): HistoryCall | 'deleted' | undefined {
  const after = call.deepCopy();
  const { voiceBoxMessage, faxMessage, callRecording = [], callbackRequest } = after;
  if (action instanceof CallHistoryActionVoipCall) {
    return action.voipCallId === call.id ? 'deleted' : undefined;
  }
  if (action instanceof CallHistoryActionVoiceBox) {
    if (voiceBoxMessage?.id !== action.voiceBoxMessageId) return undefined;
    if (action.action === 'Delete') after.voiceBoxMessage = undefined;
    else voiceBoxMessage.readFlag = true;
  } else if (action instanceof CallHistoryActionFax) {
    if (faxMessage?.id !== action.faxMessageId) return undefined;
    if (action.action === 'Delete') after.faxMessage = undefined;
    else faxMessage.readflag = true;
  } else if (action instanceof CallHistoryActionRecordedCall) {
    after.callRecording = callRecording.filter(({ id }) => id !== action.recordedCallId);
    if (after.callRecording.length === callRecording.length) return undefined;
  } else if (action instanceof CallHistoryActionCallbackRequest) {
    if (callbackRequest?.id !== action.callbackRequestId) return undefined;
    if (action.action === 'Delete') after.callbackRequest = undefined;
    else if (action.action === 'Assign') callbackRequest.assignedToPersonId = action.assignToPersonId ?? 0;
    else Object.assign(callbackRequest, { done: true, doneAt: new Date(now), doneByPersonId: personId });
  }
  return after;
}
