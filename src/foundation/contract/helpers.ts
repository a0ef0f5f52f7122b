export { firstValueFrom } from '../async/first-value';
export { IntervalRegistry } from '../async/interval-registry';
export { deepMerge, ObjectFieldHelper } from '../merge';
export { createSearchMatchers, filterList, remembered } from '../search';
export { ShutdownHelper } from '../shutdown';
export { toggled } from '../toggled';
