import { computed, effect, inject, type Signal, untracked } from '@angular/core';
import { CallControlService } from '#features/calls/contract/calls';
import { AppRef } from '#ui/frame/contract/layout';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import type { TimelineSettings } from '../contract/open';

/** The chat of a conference closes after it, once all is sent that is written there; tells whether that is over. */
export function endWithConference(): Signal<boolean> {
  const app = inject<AppRef<TimelineSettings>>(AppRef);
  const calls = inject(CallControlService, { optional: true })?.ownActiveCalls;
  const list = calls && dataEventToSignal(calls);
  const isOver = computed(() => {
    const { conferenceId } = app.appSettings();
    // Before the server has told, nobody knows.
    if (!conferenceId || !list?.()?.serverTime) return false;
    return !list()!.calls.some((call) => call.conferenceId === conferenceId && call.status === 'Open');
  });
  const holdsWords = computed(() => {
    const { editorInnerHTML, uploadedFiles = [] } = app.appSettings().draft ?? {};
    return !!editorInnerHTML || uploadedFiles.length > 0;
  });
  effect(() => {
    if (isOver() && !holdsWords() && !app.closeProhibited()) untracked(() => app.closeByUser());
  });
  return isOver;
}
