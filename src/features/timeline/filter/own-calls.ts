import type { TimelineQuickFilter } from './quick-filter';
import { TimelineFilter } from './timeline-filter';

export interface CallsOwner {
  readonly personId?: number;
  readonly companyId?: number;
}

const unlessOther = (wanted: number | undefined, own: number | undefined) =>
  wanted === own ? undefined : wanted;

/**
 * Whether nothing hides a call that the user has missed. Only then the newest one in sight tells that all before have
 * been seen, too.
 */
export function showsAllMissedCalls(filter: TimelineQuickFilter, owner: CallsOwner): boolean {
  const { callsFilter: calls = new TimelineFilter(), searchTerm } = filter;
  const { personalDirection, voipCallStatus, endTimeStart, endTimeEnd, personId, companyId } = calls;
  const rest = calls.with({
    personalDirection: undefined,
    voipCallStatus: 'All',
    orderField: 'starttime',
    orderDesc: true,
    hideAcceptedByOthers: false,
    personId: unlessOther(personId, owner.personId),
    companyId: unlessOther(companyId, owner.companyId),
  });
  return (
    filter.calls &&
    filter.voiceBox &&
    !searchTerm?.trim() &&
    personalDirection !== 'FromMe' &&
    (voipCallStatus === 'All' || voipCallStatus === 'Missed') &&
    !endTimeStart &&
    !endTimeEnd &&
    rest.equalsExceptTime(new TimelineFilter())
  );
}
