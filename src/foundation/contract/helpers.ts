export { ArrayHelper, mergeReferenced } from '../arrays';
export { firstValueFrom } from '../async/first-value';
export { type Interval, IntervalRegistry } from '../async/interval-registry';
export { IdHelper } from '../ids';
export { ShutdownHelper } from '../shutdown';
