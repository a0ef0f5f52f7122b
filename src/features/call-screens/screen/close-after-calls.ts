import { computed, DestroyRef, effect, inject, type Signal, untracked } from '@angular/core';
import { osIntegrationSettings } from '#features/settings/contract/os-integration-settings';
import { WindowHelper } from '#foundation/contract/windows';
import { WindowManagementService } from '#host/contract/windows';
import type { AppRef } from '#ui/frame/contract/layout';
import { injectSetting } from '#ui/frame/contract/settings-store';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { ActiveCallControlsService } from '../contract/active-call-controls';

/** Nobody has to close the screen after a talk: it goes away as it came, unless somebody is busy there. */
export function closeAfterCalls(app: AppRef, hasCalls: Signal<boolean>, isReading: Signal<boolean>): void {
  const windows = inject(WindowManagementService, { optional: true });
  const inCallWindow = WindowHelper.inWindow('Call');
  const automatic = dataEventToSignal(inject(ActiveCallControlsService).automaticClose);
  const pause = injectSetting(osIntegrationSettings.activeCallsWindowDurationMs);
  const openedByUser = windows && dataEventToSignal(windows.callWindowManuallyOpened);
  const isWanted = computed(
    () => hasCalls() || (inCallWindow ? !automatic() || !!openedByUser?.() : isReading()),
  );
  const lastUse = inCallWindow ? followUse() : () => 0;
  // A tab that comes back with the window had one then.
  let hadCalls = !inCallWindow && untracked(app.layoutManager.loadingState);
  effect((onCleanup) => {
    hadCalls ||= hasCalls();
    if (!hadCalls || isWanted()) return;
    const leave = () => {
      hadCalls = false;
      if (inCallWindow) windows?.closeWindow();
      else untracked(() => app.close());
    };
    let timer: ReturnType<typeof setTimeout>;
    const leaveIn = (msecs: number) => {
      timer = setTimeout(() => {
        const rest = lastUse() + pause.value - Date.now();
        if (rest > 0) leaveIn(rest);
        else leave();
      }, msecs);
    };
    leaveIn(inCallWindow ? pause.value : 0);
    onCleanup(() => clearTimeout(timer));
  });
}

/** When somebody last turned to this window or did something in it, such as dialling the next number. */
function followUse(): () => number {
  let last = 0;
  const note = () => {
    last = Date.now();
  };
  const events = ['focus', 'keydown', 'pointerdown'];
  for (const name of events) addEventListener(name, note, true);
  inject(DestroyRef).onDestroy(() => {
    for (const name of events) removeEventListener(name, note, true);
  });
  return () => last;
}
