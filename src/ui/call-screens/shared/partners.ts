import type { Call } from '../../calls/contract/call-model';

/** The open calls that a call could become one with; two conferences never do. */
export const partnersOf = (call: Call, calls: readonly Call[] = []): readonly Call[] =>
  call.status !== 'Open'
    ? []
    : calls.filter(
        (other) =>
          other.callId !== call.callId &&
          other.status === 'Open' &&
          (!call.conferenceId || !other.conferenceId),
      );
