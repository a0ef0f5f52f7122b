export { QUICK_FILTER_CALLS as callQuickFilters, TimelineQuickFilter } from '../filter/quick-filter';
export { TimelineFilter } from '../filter/timeline-filter';
