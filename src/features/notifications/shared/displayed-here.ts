import { computed, inject, type Signal } from '@angular/core';
import { exampleEvents } from '#features/tour/shared/examples';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import {
  type Displayed,
  NotificationDisplayService,
  nothingDisplayed,
} from '../contract/notification-display';

/** With an example of each, while the tour speaks of them. */
export function displayedHere(): Signal<Displayed> {
  const source = inject(NotificationDisplayService).onChange;
  const displayed = dataEventToSignal(source, { initialValue: nothingDisplayed });
  const example = exampleEvents();
  return computed(() => {
    const { calls, notifications, conferences } = displayed();
    const shown = example();
    if (!shown) return displayed();
    return {
      calls: [...calls, shown.call],
      notifications: [...notifications, ...shown.notifications],
      conferences,
    };
  });
}
