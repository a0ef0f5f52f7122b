import { computed, effect, inject, untracked } from '@angular/core';
import { CallControlService } from '../calls/contract/calls';
import { dialpadApp } from '../calls/contract/dial-pad';
import { NotificationService } from '../notifications/contract/notifications';
import { LayoutManager } from '../shell/contract/layout';
import { dataEventToSignal } from '../shell/contract/signals';
import { TypeRegistryService } from '../shell/contract/type-registry';
import { callCardsApp } from './contract/apps';

const appId = 'app.callCards';

/** Brings the cards over everything else as soon as there is something to say, and takes them away again. */
export function showCallCards(): void {
  const layout = inject(LayoutManager);
  inject(TypeRegistryService).addAppType(callCardsApp, dialpadApp);
  const calls = dataEventToSignal(inject(CallControlService).ownActiveCalls);
  const notifications = dataEventToSignal(inject(NotificationService).onChanged);
  const wanted = computed(() => !!calls()?.calls.length || !!notifications()?.length);
  effect(() => {
    if (wanted()) untracked(() => void layout.openApp('PopupImportant', appId, callCardsApp));
    else untracked(() => layout.remove(appId));
  });
}
