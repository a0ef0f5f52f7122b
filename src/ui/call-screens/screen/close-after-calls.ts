import { computed, DestroyRef, effect, inject, type Signal, untracked } from '@angular/core';
import { WindowHelper } from '../../../foundation/contract/windows';
import { WindowManagementService } from '../../../host/contract/windows';
import { osIntegrationSettings } from '../../settings/contract/os-integration-settings';
import { SettingsStoreService } from '../../settings/contract/settings-store';
import type { AppRef } from '../../shell/contract/layout';
import { dataEventToSignal } from '../../shell/contract/signals';
import { ActiveCallControlsService } from '../contract/active-call-controls';
import { isWriting } from '../panels/open-panel';

/** Nobody has to close the screen after a talk: it goes away as it came, unless somebody is busy there. */
export function closeAfterCalls(app: AppRef, hasCalls: Signal<boolean>): void {
  const windows = inject(WindowManagementService, { optional: true });
  const inCallWindow = WindowHelper.inWindow('Call');
  const automatic = dataEventToSignal(inject(ActiveCallControlsService).automaticClose);
  const pause = inject(SettingsStoreService).dataEvent(osIntegrationSettings.activeCallsWindowDurationMs);
  const stop = pause.on(() => {});
  inject(DestroyRef).onDestroy(() => {
    stop();
    pause.destroy();
  });
  const openedByUser = windows && dataEventToSignal(windows.callWindowManuallyOpened);
  const isWanted = computed(
    () => hasCalls() || isWriting(app) || (inCallWindow && (!automatic() || !!openedByUser?.())),
  );
  let hadCalls = false;
  effect((onCleanup) => {
    hadCalls ||= hasCalls();
    if (!hadCalls || isWanted()) return;
    const leave = () => {
      hadCalls = false;
      if (inCallWindow) windows?.closeWindow();
      else untracked(() => app.close());
    };
    const timer = setTimeout(leave, inCallWindow ? pause.value : 0);
    onCleanup(() => clearTimeout(timer));
  });
}
