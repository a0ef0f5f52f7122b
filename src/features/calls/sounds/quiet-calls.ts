import { DestroyRef, inject } from '@angular/core';
import { pauseSound } from '#ui/widgets/playback';
import { isTalking } from '../contract/call-model';
import { CallControlService } from '../contract/calls';

/** No voice message goes on over a call that begins; one that is started during the call is meant to be heard. */
export function pauseSoundForCalls(): void {
  let known: ReadonlySet<string> = new Set();
  const remove = inject(CallControlService, { optional: true })?.ownActiveCalls.on(({ calls }) => {
    const talks = calls.filter(isTalking).map(({ callId }) => callId);
    if (talks.some((callId) => !known.has(callId))) pauseSound();
    known = new Set(talks);
  });
  if (remove) inject(DestroyRef).onDestroy(remove);
}
