export { callQuickFilters, TimelineQuickFilter } from '../filter/quick-filter';
export { TimelineFilter } from '../filter/timeline-filter';
