import { effect, inject, untracked } from '@angular/core';
import { quickBarSetting } from '#features/settings/contract/quick-bar-settings';
import { getLogger } from '#foundation/contract/logging';
import { LayoutManagerImpl } from '../../layout/layout-manager';

const shownWidth = 48;

const log = getLogger('QuickBar');

/** It takes room, and is loaded, only for whoever has asked for it. */
export function showQuickBar(): void {
  const layout = inject(LayoutManagerImpl);
  const shown = quickBarSetting('shown');
  let isLoaded = false;
  effect(() => {
    const quickBarWidth = shown() ? shownWidth : 0;
    untracked(() => layout.state.parameters.update((parameters) => ({ ...parameters, quickBarWidth })));
    if (!quickBarWidth || isLoaded) return;
    isLoaded = true;
    log.reason('Load the quick bar', load(layout))();
  });
}

async function load(layout: LayoutManagerImpl): Promise<void> {
  const { QuickBarAreaComponent } = await import('./quick-bar-area.component');
  await layout.addArea({ id: 'QuickBar', areaType: 'QuickBar', component: QuickBarAreaComponent });
}
