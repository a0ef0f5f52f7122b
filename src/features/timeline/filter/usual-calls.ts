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
