export { ArrayHelper, mergeReferenced } from '../arrays';
export { firstValueFrom } from '../async/first-value';
export { type Interval, IntervalRegistry } from '../async/interval-registry';
export { IdHelper } from '../ids';
export { BoundedBuffer, SimpleRingBuffer } from '../log/buffers';
export { deepMerge, ObjectFieldHelper } from '../merge';
export { createSearchMatchers, filterList } from '../search';
export { type ClockSource, ServerClockService } from '../server-clock';
export { ShutdownHelper } from '../shutdown';
