import { effect, inject, untracked } from '@angular/core';
import { dialpadApp } from '#features/calls/contract/dial-pad';
import { displayedHere } from '#features/notifications/shared/displayed-here';
import { LayoutManager } from '#ui/frame/contract/layout';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import {
  activeCallsApp,
  callCardsApp,
  callDropApp,
  notificationAreaApp,
  quickDialApp,
  shareApp,
} from './contract/apps';

const appId = 'app.callCards';

/** Brings the cards over everything else as soon as there is something to say. */
export function showCallCards(): void {
  const layout = inject(LayoutManager);
  const types = [
    callCardsApp,
    activeCallsApp,
    callDropApp,
    notificationAreaApp,
    quickDialApp,
    shareApp,
    dialpadApp,
  ];
  inject(TypeRegistryService).addAppType(...types);
  const displayed = displayedHere();
  const effectRef = effect(() => {
    const { calls, notifications } = displayed();
    if (!calls.length && !notifications.length) return;
    // They stay, though empty, as somebody may still write an answer to a message whose time is over.
    untracked(() => void layout.openApp('PopupImportant', appId, callCardsApp));
    effectRef.destroy();
  });
}
