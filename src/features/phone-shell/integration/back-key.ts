import { untracked } from '@angular/core';
import { getLogger } from '#foundation/contract/logging';
import type { LayoutManager } from '#ui/frame/contract/layout';

export interface MenuControl {
  readonly isOpen: () => boolean;
  open(): Promise<unknown>;
  close(): void;
}

const log = getLogger('NativeIntegrationService');

/** What the phone's back key does: out of the menu, back to where an app was opened, or out of the popups. */
export function goBack(
  layout: Pick<LayoutManager, 'centerAppRef' | 'closeAllPopups' | 'getAppRef'>,
  menu: Pick<MenuControl, 'isOpen' | 'close'>,
): void {
  untracked(() => {
    const app = layout.centerAppRef();
    const target = app?.backToTarget();
    if (menu.isOpen()) menu.close();
    else if (typeof target === 'function') target();
    else if (target && layout.getAppRef(target.appId)) {
      target.focus();
      app?.closeByUser();
    } else if (layout.closeAllPopups()) log.i('Native back closed a popup')();
  });
}
