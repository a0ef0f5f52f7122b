export { firstValueFrom } from '../async/first-value';
export { IntervalRegistry } from '../async/interval-registry';
export { deepMerge, ObjectFieldHelper } from '../merge';
export { createSearchMatchers, filterList } from '../search';
export { ShutdownHelper } from '../shutdown';
export { toggled } from '../toggled';
