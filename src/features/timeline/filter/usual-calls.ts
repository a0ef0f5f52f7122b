import type { RightsService } from '#ui/frame/contract/rights';
import type { TimelineQuickFilter } from './quick-filter';
import { TimelineFilter } from './timeline-filter';

/** What a timeline begins with: only the calls of everybody are narrowed down from the start. */
export const usualCallsOf = (
  { own, groupChat, jid, personId }: TimelineQuickFilter,
  rights: Pick<RightsService, 'hasRight'>,
): TimelineFilter =>
  own || groupChat || jid || personId
    ? new TimelineFilter()
    : TimelineFilter.createDefaultFilter((right) => rights.hasRight(right));

/** Whether a timeline leaves out kinds of entries or calls that others show; `onlyCalls` are all that some have. */
export function hidesSomething(
  { allSelected, callsFilter }: TimelineQuickFilter,
  onlyCalls: boolean,
  now = new Date(),
): boolean {
  if (!allSelected && !onlyCalls) return true;
  if (!callsFilter) return false;
  const { personalDirection, startTimeStart, startTimeEnd, endTimeStart, endTimeEnd } = callsFilter;
  const usualStart = new TimelineFilter().ofLastWeeks(now).startTimeStart!;
  const isShorter = !!startTimeStart && startTimeStart > usualStart;
  return (
    isShorter ||
    [startTimeEnd, endTimeStart, endTimeEnd].some(Boolean) ||
    !callsFilter.equalsExceptTime(new TimelineFilter({ personalDirection }))
  );
}
