import type { Call } from '../../calls/contract/call-model';

/** Two conferences never do. */
export const canBecomeOne = (a: Call, b: Call) =>
  a.callId !== b.callId && a.status === 'Open' && b.status === 'Open' && !(a.conferenceId && b.conferenceId);

/** The open calls that a call could become one with. */
export const partnersOf = (call: Call, calls: readonly Call[] = []): readonly Call[] =>
  calls.filter((other) => canBecomeOne(call, other));
