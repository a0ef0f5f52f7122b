import { type Call, ownParty } from '#features/calls/contract/call-model';

/** Nobody is drawn into the talks of others. */
const takesPart = (call: Call) => !!call.conferenceId || !!ownParty(call);

/** Two conferences never do. */
export const canBecomeOne = (a: Call, b: Call) =>
  a.callId !== b.callId &&
  a.status === 'Open' &&
  b.status === 'Open' &&
  !(a.conferenceId && b.conferenceId) &&
  takesPart(a) &&
  takesPart(b);

/** The open calls that a call could become one with. */
export const partnersOf = (call: Call, calls: readonly Call[] = []): readonly Call[] =>
  calls.filter((other) => canBecomeOne(call, other));
