import { untracked } from '@angular/core';
import { environment } from '#foundation/contract/client';
import { getLogger } from '#foundation/contract/logging';
import type { LayoutState } from '../state/layout-state';
import type { AppRefImpl } from './app-ref';

const log = getLogger('LayoutManager');

/** Tells whoever writes an app for a side bar that it offers no size with which it fits there. */
export function verifyLayoutingPreferences(state: LayoutState, app: AppRefImpl): void {
  const { sizes } = untracked(app.layoutingPreferences);
  const inSideBar = app.createdInArea === 'LeftBar' || app.createdInArea === 'RightBar';
  if (!sizes?.length || !inSideBar || untracked(state.results.viewPortInfo).smallOrPrint) return;
  const { sidebarMarginMin, sidebarMinWidth } = untracked(state.parameters);
  const room = sidebarMinWidth - 2 * sidebarMarginMin;
  if (sizes.some(({ width = 0 }) => width <= room)) return;
  const message = `Sidebar app ${app.appId} requires at least one size with less width than ${room}. Please offer one, and make the app stretchable.`;
  if (environment.production) log.w(message)();
  else log.e(message)();
}
