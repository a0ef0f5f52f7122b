import { type Call, ownParty } from '#features/calls/contract/call-model';
import { isSameConference } from '../conference/other-members';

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

/**
 * The open calls that a call could be connected with, or become a conference with. A conference can only grow, and stands
 * there once, however many calls it consists of.
 */
export function partnersOf(
  call: Call,
  way: 'Connect' | 'Conference',
  calls: readonly Call[] = [],
): readonly Call[] {
  // With whom the user talks now, they mean first.
  const partners = calls
    .filter((other) => canBecomeOne(call, other))
    .toSorted((a, b) => Number(b.state === 'Open') - Number(a.state === 'Open'));
  if (way === 'Connect') return partners.filter((other) => !call.conferenceId && !other.conferenceId);
  return partners.filter(
    (other, i) => i === partners.findIndex((one) => isSameConference(one, other) || one === other),
  );
}
