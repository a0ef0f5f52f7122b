import type { Provider } from '@angular/core';
import { LayoutManager } from '#ui/frame/contract/layout';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { LayoutManagerImpl } from './layout-manager';
import { WindowTypeRegistry } from './type-registry';

/** One layout for each window; `<layout-manager />` shows it. */
export const layoutServices: Provider[] = [
  { provide: TypeRegistryService, useClass: WindowTypeRegistry },
  LayoutManagerImpl,
  { provide: LayoutManager, useExisting: LayoutManagerImpl },
];
