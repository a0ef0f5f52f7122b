import { Component, computed, effect, signal } from '@angular/core';
import { systemClock } from '../../../foundation/clock';
import { NotificationItemComponent } from '../area/notification-item.component';
import { messageReader } from '../area/read-message';
import type { AppNotification } from '../contract/notification';
import { displayedHere } from '../contract/notification-display';

/** Whoever stays with a message for so long has read it; others only pass by on their way. */
const readMsecs = 2000;

/** The notifications of this moment, one below the other. */
@Component({
  selector: 'notification-toasts',
  imports: [NotificationItemComponent],
  host: { class: 'stack' },
  template: `
    @for (notification of list(); track notification.id) {
      <notification-item
        [notification]="notification"
        (pointerenter)="held.set(notification)"
        (pointerleave)="release($event)"
        (focusin)="held.set(notification)"
        (focusout)="release($event)"
        (done)="held.set(undefined)"
      />
    }
  `,
})
export class NotificationToastsComponent {
  private readonly displayed = displayedHere();
  /** Stays while somebody reads or answers it, even when its time is over. */
  protected readonly held = signal<AppNotification | undefined>(undefined);

  protected readonly list = computed(() => {
    const { notifications } = this.displayed();
    const held = this.held();
    const all =
      held && !notifications.some(({ id }) => id === held.id) ? [...notifications, held] : notifications;
    return all.toSorted((a, b) => b.createdMs - a.createdMs);
  });

  constructor() {
    const read = messageReader();
    effect((onCleanup) => {
      const held = this.held();
      if (held?.notificationType !== 'ChatMessage') return;
      onCleanup(systemClock.after(readMsecs, () => held.chatInfo && read(held.chatInfo)));
    });
  }

  /** A pointer that leaves takes nothing away from somebody who types. */
  protected release({ currentTarget, relatedTarget }: FocusEvent | PointerEvent): void {
    const item = currentTarget as HTMLElement;
    if (item.contains(relatedTarget as Node | null) || item.contains(document.activeElement)) return;
    this.held.set(undefined);
  }
}
