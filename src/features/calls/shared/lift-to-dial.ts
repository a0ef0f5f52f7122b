import { effect, inject } from '@angular/core';
import { HeadsetControlService } from '../contract/headset-control';

/** As long as a view shows the number, taking the headset off the hook dials it. */
export function liftToDial(number: () => string | undefined): void {
  const headsets = inject(HeadsetControlService, { optional: true });
  const id = crypto.randomUUID();
  effect((onCleanup) => {
    const shown = number();
    if (!headsets || !shown) return;
    headsets.registerCallOpenTriggerId(id, shown);
    onCleanup(() => headsets.unregisterCallOpenTriggerId(id));
  });
}
