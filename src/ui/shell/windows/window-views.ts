import type { Type } from '@angular/core';
import type { AppWindow } from '../../../foundation/contract/windows';
import { MainViewComponent } from '../../main-view.component';

/** What each window shows to those who are logged in; the others work without a view. */
export const windowViews: { readonly [W in AppWindow]?: Type<unknown> } = {
  Browser: MainViewComponent,
  Tq: MainViewComponent,
};
