import {
  type Call,
  ConferenceCallHelper,
  callHasCallId,
  ownParty,
} from '#features/calls/contract/call-model';

const isRoom = (call: Call) => {
  const { conferenceDevice, bridgeConferenceId } = ownParty(call)?.pvxParticipant ?? {};
  return !!conferenceDevice || !!bridgeConferenceId;
};

/** Of the calls that make up a conference, the one through which the user takes part. */
function getCallToSelectForConference(calls: readonly Call[], conferenceId: string): Call | undefined {
  const members = calls.filter((call) => call.conferenceId === conferenceId);
  const own = members.filter((call) => ownParty(call) && !isRoom(call));
  const open = own
    .filter((call) => ownParty(call)?.status === 'Open')
    .sort((a, b) => startOf(b) - startOf(a));
  return open.find(({ isWebRtcCall }) => isWebRtcCall) ?? open[0] ?? own[0] ?? members[0];
}

const startOf = ({ openClientTime, startClientTime }: Call) => openClientTime || startClientTime;

/** Decides which of the user's calls the screen shows. */
export class CallSelectionHelper {
  private webRtcCallId?: string;

  /** Nothing when there are several and the user has not chosen: then they are listed. */
  findSelectedCall(calls: readonly Call[], pickedId: string | undefined): Call | undefined {
    const current = calls.find(({ callActionInfo }) => callActionInfo.currentWebRtcCall);
    const isNew = current && current.callId !== this.webRtcCallId;
    this.webRtcCallId = current?.callId;
    // It comes forward once; after that, the user may look at another one.
    if (isNew) return current;

    const picked = pickedId ? calls.find((call) => callHasCallId(call, pickedId)) : undefined;
    if (picked && !(picked.conferenceId && ownParty(picked)?.status === 'Closed')) return picked;

    const plain = calls.filter((call) => ownParty(call) && !call.conferenceId);
    if (plain.length) return plain.length === 1 ? plain[0] : undefined;
    const [conference, another] = ConferenceCallHelper.filterConferenceCallIds(calls);
    return conference && !another ? getCallToSelectForConference(calls, conference) : undefined;
  }
}
