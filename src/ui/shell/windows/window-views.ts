import type { Type } from '@angular/core';
import type { AppWindow } from '../../../foundation/contract/windows';

const mainView = () => import('../../main-view.component').then((file) => file.MainViewComponent);

/** What each window shows to those who are logged in; the others work without a view. */
export const windowViews: { readonly [W in AppWindow]?: () => Promise<Type<unknown>> } = {
  Browser: mainView,
  Tq: mainView,
};
