import type { AppWindow } from '../../../foundation/contract/windows';
import { openMainWindow } from './main-window';

/** Sets up the layout of each kind of window; runs where `inject` works. */
export const windowLayouts: { readonly [W in AppWindow]?: () => Promise<void> } = {
  Browser: openMainWindow,
  Tq: openMainWindow,
};
