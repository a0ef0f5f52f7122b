import { DestroyRef, inject, signal, untracked } from '@angular/core';
import { OneClickCallService } from '#features/calls/contract/call-initiation';
import { CallControlService } from '#features/calls/contract/calls';
import { getLogger } from '#foundation/contract/logging';

const log = getLogger('OneClickDial');

/** Dials a number as soon as it is chosen, for those who want that; it can be stopped for a moment. */
export function injectOneClickDial(call: () => void) {
  const settings = inject(OneClickCallService);
  const calls = inject(CallControlService);
  /** How long it still waits in all, while it does. */
  const waiting = signal<number | undefined>(undefined);
  let timer: ReturnType<typeof setTimeout> | undefined;
  const abort = () => {
    clearTimeout(timer);
    waiting.set(undefined);
  };
  inject(DestroyRef).onDestroy(abort);

  const obstacle = (number: string | undefined, allowed: boolean) => {
    if (!number?.trim()) return 'there is no phone number';
    if (!allowed) return 'options say no';
    const talks = calls.ownActiveCalls.value?.calls.some(({ status }) => status !== 'Closed');
    if (talks) return 'user has own active calls';
    return settings.oneClickCall.value ? undefined : 'the setting is off';
  };
  return {
    waiting: waiting.asReadonly(),
    abort,
    start(number: string | undefined, allowed = true): void {
      untracked(abort);
      const reason = obstacle(number, allowed);
      if (reason) {
        log.d(`Not executing one-click-dial, because ${reason}`)();
        return;
      }
      const msecs = settings.oneClickCallWaitMs.value ?? 0;
      if (msecs <= 0) {
        call();
        return;
      }
      waiting.set(msecs);
      timer = setTimeout(() => {
        const late = obstacle(number, allowed);
        abort();
        if (!late) call();
      }, msecs);
    },
  };
}
