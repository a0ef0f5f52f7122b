export { IdGenerator } from '../format/ids';
export { NumberFormatHelper } from '../format/numbers';
export { type NamedPerson, PersonDisplayNameFormatter, type TitlePosition } from '../format/person-name';
export { StatsLoggingHelper, type TickStats, TickStatsRing } from '../format/timing-stats';
export { SemVerHelper } from '../format/versions';
export { LruCache } from '../lru-cache';
export { TextMeasure } from '../text-measure';
