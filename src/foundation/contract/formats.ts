export { IdGenerator } from '../format/ids';
export { PersonDisplayNameFormatter } from '../format/person-name';
export { StatsLoggingHelper } from '../format/timing-stats';
export { SemVerHelper } from '../format/versions';
export { LruCache } from '../lru-cache';
