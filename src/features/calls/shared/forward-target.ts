import { type Call, callType } from '../contract/call-model';
import type { Forward } from '../contract/calls';

const soonMsecs = 2000;

/** Some servers ring the new one in the user's name, at once; what the user calls later is another matter. */
export const targetOf = (
  { callId, since }: Pick<Forward, 'callId' | 'since'>,
  calls: readonly Call[],
): Call | undefined =>
  calls.find(
    (call) =>
      call.callId !== callId &&
      callType(call) === 'Outgoing' &&
      Math.abs(call.startClientTime - call.serverTimeDelta - since) < soonMsecs,
  );
