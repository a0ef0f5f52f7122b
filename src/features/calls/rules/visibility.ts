import type { Call, CallList } from '../contract/call-model';
import { ownParty } from '../model/call';
import type { Viewer } from '../model/party';

export interface CallFilter {
  /** Also calls that wait until the user is free. */
  readonly waiting?: boolean;
  /** Also calls that will ring at the user's devices later. */
  readonly ringingDelay?: boolean;
  readonly onlyRinging?: boolean;
  /** Without those that others in the user's groups have taken. */
  readonly onlyOwn?: boolean;
}

/** Whether a call concerns the user. */
export function isCallVisible(call: Call, viewer: Viewer, filter: CallFilter = {}): boolean {
  const { status, personalCallDirection, calls } = call;
  if (!ownParty(call)) return false;
  if (!filter.waiting && calls.some((record) => record.waiting)) return false;
  if (!filter.ringingDelay && calls.some((record) => record.ringDelay)) return false;
  if (filter.onlyRinging && (status !== 'Connecting' || personalCallDirection !== 'Target')) return false;
  return !filter.onlyOwn || isOwn(call, viewer);
}

function isOwn(call: Call, { personId }: Viewer): boolean {
  const { me, pvxParticipant } = ownParty(call) ?? {};
  if (!pvxParticipant) return !!me;
  const { activePersonIds, personIds } = pvxParticipant;
  return !!(call.status === 'Closed' ? personIds : activePersonIds)?.includes(personId);
}

/** For calls that ring on a desk phone rather than here. */
export const isCallRingingAtUserDevice = ({ status, callee }: Call, personId: number) =>
  status === 'Connecting' && !!callee?.pvxParticipant?.activePersonIds?.includes(personId);

/** For whatever tells of calls outside their own screens. */
export const ownActiveCallsForNotification = (
  { calls }: CallList,
  viewer: Viewer,
  filter: Omit<CallFilter, 'onlyRinging'>,
) => calls.filter((call) => isCallVisible(call, viewer, filter));
