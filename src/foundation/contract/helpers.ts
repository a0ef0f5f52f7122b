export { firstValueFrom } from '../async/first-value';
export { IntervalRegistry } from '../async/interval-registry';
export { deepMerge, ObjectFieldHelper } from '../merge';
export { onPageEnd } from '../page-end';
export { createSearchMatchers, filterList, remembered } from '../search';
export { toggled } from '../toggled';
