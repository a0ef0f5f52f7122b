import { computed, DestroyRef, effect, inject, untracked } from '@angular/core';
import { CallControlService } from '#features/calls/contract/calls';
import { EmbeddedInfo } from '#foundation/contract/client';
import { WindowHelper } from '#foundation/contract/windows';
import { MobileNativeHelper } from '#foundation/platform/shell';
import { LayoutManager } from '#ui/frame/contract/layout';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { backFrom } from '../areas/back';
import { NavigationOpener } from '../areas/navigation';

const stay = () => undefined;
/** Marks the place in the browser's history that stands for whatever is open. */
const mark = 'opened';

/**
 * On a phone, the browser's way back is a gesture or a key that people use all the time. It leads out of what they have
 * opened, as in every app, and only then away from the page.
 */
export function leadBack(): void {
  // The phone's own application has its own way, and the page around an embedded one too.
  if (!WindowHelper.inWindow('Browser') || EmbeddedInfo.embedded || MobileNativeHelper.mobileNative) return;
  const layout = inject(LayoutManager);
  const menu = inject(NavigationOpener);
  const calls = dataEventToSignal(inject(CallControlService).ownActiveCalls);
  // They would end with the page.
  const phones = computed(() => !!calls()?.calls.some(({ isWebRtcCall }) => isWebRtcCall));
  const way = computed(() => {
    if (!layout.smallLayout()) return undefined;
    if (menu.isOpen()) return () => menu.close();
    if (layout.getAllAppRefs('Popup').length) return () => layout.closeAllPopups();
    return backFrom(layout.centerAppRef()) ?? (phones() ? stay : undefined);
  });
  const isMarked = () => !!(history.state as Record<string, unknown> | null)?.[mark];
  let returning = false;
  effect(() => {
    // Browsers skip places that came without anybody's touch, so one place has to do for all ways.
    if (way() && !isMarked() && !returning) history.pushState({ ...history.state, [mark]: true }, '');
  });
  const follow = () => {
    if (isMarked()) return;
    const go = untracked(way);
    if (!go) {
      history.back();
      return;
    }
    returning = true;
    go();
    history.forward();
    // The browser drops this step when the next one comes at once.
    setTimeout(() => {
      returning = false;
    }, 500);
  };
  addEventListener('popstate', follow);
  inject(DestroyRef).onDestroy(() => removeEventListener('popstate', follow));
}
