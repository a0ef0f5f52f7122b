export {
  availableQuickFilters,
  callQuickFilters,
  chatQuickFilters,
  TimelineQuickFilter,
  type TimelineQuickFilterFields,
  type TimelineQuickFilterType,
} from '../filter/quick-filter';
export { type CallConditions, TimelineFilter } from '../filter/timeline-filter';
