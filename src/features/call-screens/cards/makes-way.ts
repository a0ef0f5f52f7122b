import { inject, linkedSignal, type Signal } from '@angular/core';
import { LayoutManager } from '#ui/frame/contract/layout';

/** Popups make way for a call, but none goes back under the hands of somebody who types in it when the call is over. */
export function keepsPopupsAside(hasCalls: () => boolean): Signal<boolean> {
  const layout = inject(LayoutManager);
  return linkedSignal<{ readonly hasCalls: boolean; readonly hasPopups: boolean }, boolean>({
    source: () => ({ hasCalls: hasCalls(), hasPopups: layout.areaVisible('Popup') }),
    computation: (now, last) => now.hasCalls || (!!last?.value && now.hasPopups),
  });
}
