import type { Provider } from '@angular/core';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';
import { LayoutManager } from '#ui/frame/contract/layout';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { KeyboardRules } from '../keyboard/window-keyboard';
import { LayoutManagerImpl } from './layout-manager';
import { WindowTypeRegistry } from './type-registry';

/** One layout for each window; `<layout-manager />` shows it. */
export const layoutServices: Provider[] = [
  { provide: TypeRegistryService, useClass: WindowTypeRegistry },
  KeyboardRules,
  { provide: WindowKeyboard, useExisting: KeyboardRules },
  LayoutManagerImpl,
  { provide: LayoutManager, useExisting: LayoutManagerImpl },
];
