import { CallActionLiveTranscribeRequest, CallActionRecordRequest } from '#api/messages/call-actions';
import { RejectionReason } from '#foundation/contract/errors';
import type { Call } from '../contract/call-model';
import { ownParty } from '../model/call';
import type { CallContext } from './context';

const requests = { recording: CallActionRecordRequest, transcribing: CallActionLiveTranscribeRequest };
const failures = { recording: 'recordStart', transcribing: 'transcribeStart' };
type Kind = keyof typeof requests;

const kinds = Object.keys(requests) as Kind[];

interface Kept {
  readonly kind: Kind;
  readonly callId: string;
  /** The server has confirmed it. */
  readonly runs: boolean;
  /** The user's other calls in the same conference. */
  readonly others: readonly string[];
}

/** Records talks and writes them down: those of a conference for as long as it lasts, whoever leaves it. */
export function keeping(context: CallContext) {
  let begun: readonly Kept[] = [];

  const keep = (kind: Kind, enable: boolean) => async (call: Call) => {
    if (!call) throw RejectionReason.internal('no call');
    const { callId, calls } = context.latest(call);
    if (!ownParty(call)) throw RejectionReason.internal('not mine');
    begun = begun.filter((one) => one.kind !== kind || one.callId !== callId);
    if (enable) begun = [...begun, { kind, callId, runs: false, others: [] }];
    const request = requests[kind].of({ callId, endPointId: calls[0]?.myEndpointId, enable });
    return context.ask(request, (message = 'record error') => message);
  };

  context.lists.ownActiveCalls.on(({ calls }) => {
    const open = calls.filter(({ status }) => status === 'Open');
    // Only whoever has it from the server can pass it on.
    for (const { calls: records, callActionInfo, webrtcCallId } of open) {
      if (!records.length || webrtcCallId === undefined) continue;
      const kept = kinds.filter((kind) => callActionInfo[kind]);
      context.around.controller.showKeeping(webrtcCallId, kept);
    }
    const before = begun;
    begun = before.flatMap((one) => {
      const call = open.find(({ callId }) => callId === one.callId);
      const runs = !!call?.callActionInfo[one.kind];
      // Somebody else has ended it.
      if (!call || (one.runs && !runs)) return [];
      const isOther = ({ callId, conferenceId }: Call) =>
        callId !== one.callId && !!conferenceId && conferenceId === call.conferenceId;
      return { ...one, runs, others: open.filter(isOther).map(({ callId }) => callId) };
    });
    for (const { callId, kind, others } of before) {
      if (open.some((call) => call.callId === callId)) continue;
      const next = open.find((call) => others.includes(call.callId));
      if (!next || next.callActionInfo[kind]) continue;
      const goOn = keep(kind, true);
      goOn(next).catch((error) =>
        context.around.notifications.publishError(error, { key: `call.${failures[kind]}.failed` }),
      );
    }
  });

  return {
    recordStart: keep('recording', true),
    recordStop: keep('recording', false),
    transcribeStart: keep('transcribing', true),
    transcribeStop: keep('transcribing', false),
  };
}
