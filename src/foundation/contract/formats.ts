export { IdGenerator } from '../format/ids';
export { PersonDisplayNameFormatter } from '../format/person-name';
export { shownName } from '../format/shown-name';
export { StatsLoggingHelper, TickStatsRing } from '../format/timing-stats';
export { SemVerHelper } from '../format/versions';
export { LruCache } from '../lru-cache';
