import { computed, inject, type Signal } from '@angular/core';
import { flattenEntries, type NavigationEntry, NavigationService } from '#ui/frame/contract/navigation';

const shortcutIds = ['app.documentation', 'app.unifiedSettings'];

/** Entries of the menu that also have a button of their own. */
export function menuShortcuts(): Signal<readonly NavigationEntry[]> {
  const { tree } = inject(NavigationService);
  return computed(() =>
    flattenEntries(tree())
      .map(({ entry }) => entry)
      .filter(({ id }) => shortcutIds.includes(id)),
  );
}
