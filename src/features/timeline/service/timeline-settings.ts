import type { TimelineSettings, TimelineType } from '../contract/open';
import { QUICK_FILTER_CALLS, QUICK_FILTER_CHAT, TimelineQuickFilter } from '../filter/quick-filter';
import { TimelineFilter } from '../filter/timeline-filter';

/** How much was loaded belongs to this look at the timeline, not to the next one. */
export function createTimelineSettings(
  timelineType: TimelineType,
  filter: TimelineQuickFilter,
): TimelineSettings {
  const { historyDate: _date, historyCount: _count, ...kept } = filter.toJson();
  return { timelineType, filter: kept };
}

export const filterOf = ({ filter }: TimelineSettings): TimelineQuickFilter =>
  TimelineQuickFilter.fromJson(filter);

export type OwnTimeline = 'My' | 'Chat' | 'Calls';

const kindsOfOwn = {
  My: undefined,
  Chat: new Set(QUICK_FILTER_CHAT),
  Calls: new Set(QUICK_FILTER_CALLS),
} as const;

export const ownTimelineSettings = (timeline: OwnTimeline, ownActive: boolean): TimelineSettings =>
  createTimelineSettings(
    timeline === 'Calls' ? 'Calls' : 'Own',
    new TimelineQuickFilter({
      own: true,
      ownActive,
      quickFilters: kindsOfOwn[timeline],
      mergeSimilarCalls: timeline === 'Calls',
    }),
  );

export const callsTimelineSettings = (callsFilter: TimelineFilter, searchTerm?: string): TimelineSettings =>
  createTimelineSettings(
    'Calls',
    new TimelineQuickFilter({ callsFilter, searchTerm, quickFilters: new Set(QUICK_FILTER_CALLS) }),
  );

/** For a timeline that was kept: its calls are those of the last weeks, not of the weeks in which it was kept. */
export function renewTimelineSettings(settings: TimelineSettings, now?: Date): TimelineSettings {
  const filter = filterOf(settings);
  if (!filter.callsFilter) return settings;
  const renewed = filter.with({ callsFilter: filter.callsFilter.ofLastWeeks(now) });
  return { ...settings, filter: createTimelineSettings(settings.timelineType, renewed).filter };
}

/** Whether a window that shows the one needs no second timeline for the other. Calls of a number are found by a search. */
export function isSameTimeline(a: TimelineSettings, b: TimelineSettings): boolean {
  const subjectOf = (settings: TimelineSettings) => {
    const filter = filterOf(settings);
    return filter.own ? filter.with({ searchTerm: undefined }) : filter;
  };
  return a.timelineType === b.timelineType && subjectOf(a).similar(subjectOf(b));
}
