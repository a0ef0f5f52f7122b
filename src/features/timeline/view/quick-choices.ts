import type { VoipCallStatusType } from '#api/messages/call-history';
import type { TimelineType } from '../contract/open';
import {
  availableQuickFilters,
  QUICK_FILTER_CALLS,
  QUICK_FILTER_CHAT,
  type TimelineQuickFilter,
  type TimelineQuickFilterType,
} from '../filter/quick-filter';
import { type CallConditions, TimelineFilter } from '../filter/timeline-filter';

/** One of a few views of the same timeline. */
export interface QuickChoice {
  /** Of a text in the translation files. */
  readonly label: string;
  readonly isChosen: boolean;
  choose(): TimelineQuickFilter;
}

const kinds: readonly (readonly [label: string, kinds: readonly TimelineQuickFilterType[]])[] = [
  ['generic.all', availableQuickFilters],
  ['timeline.own.calls', QUICK_FILTER_CALLS],
  ['timeline.own.chat', QUICK_FILTER_CHAT],
];

const states: readonly (readonly [label: string, status: VoipCallStatusType])[] = [
  ['generic.all', 'All'],
  ['timeline.calls.missed', 'Missed'],
  ['timeline.calls.voiceMessages', 'VoiceBox'],
];

const has = (filter: TimelineQuickFilter, wanted: readonly TimelineQuickFilterType[]) =>
  wanted.every((kind) => filter.quickFilters.has(kind));

/** Among calls, people look for those that they have missed; elsewhere, for calls or messages. */
export function createQuickFilterOptions(
  type: TimelineType,
  filter: TimelineQuickFilter,
  mayChat: boolean,
): readonly QuickChoice[] {
  if (type === 'Room') return [];
  if (type === 'Calls') {
    const callsFilter = filter.callsFilter ?? new TimelineFilter();
    // Whom the user did not reach has missed the call, not the user.
    const toMe = (status: VoipCallStatusType): CallConditions =>
      filter.own ? { personalDirection: status === 'All' ? undefined : 'ToMe' } : {};
    return states.map(([label, voipCallStatus]) => ({
      label,
      isChosen: callsFilter.voipCallStatus === voipCallStatus,
      choose: () =>
        filter.with({ callsFilter: callsFilter.with({ voipCallStatus, ...toMe(voipCallStatus) }) }),
    }));
  }
  const [calls, chat] = [has(filter, QUICK_FILTER_CALLS), has(filter, QUICK_FILTER_CHAT)];
  const chosen = calls === chat ? 0 : calls ? 1 : 2;
  return (mayChat ? kinds : kinds.slice(0, -1)).map(([label, quickFilters], index) => ({
    label,
    isChosen: index === chosen,
    choose: () => filter.with({ quickFilters: new Set(quickFilters) }),
  }));
}
