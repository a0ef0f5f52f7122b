import type { Call } from '../contract/call-model';

const hasOpenEndpoint = ({ status, calls: [record] }: Call) =>
  status === 'Open' && !!record?.myEndpointId && record.myEndpointOpen;

/** Only where the user talks on both sides, two others can be left to each other. */
export const canConnect = (call: Call, others: readonly Call[]) =>
  hasOpenEndpoint(call) && others.some((other) => other.callId !== call.callId && hasOpenEndpoint(other));
