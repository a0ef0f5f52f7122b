import { Component, ElementRef, effect, inject, viewChild } from '@angular/core';
import type { AppNotification } from '../../../notifications/contract/notification';
import { NotificationService } from '../../../notifications/contract/notifications';
import { NotificationTextPipe } from '../../../notifications/shared/notification-text';
import { ToastComponent, type Tone } from '../../../widgets/toast';
import { AppRef } from '../../contract/layout';
import { importantNotifications } from './important-notifications';

/** What must be seen at once, above everything else. */
@Component({
  selector: 'notification-banner',
  imports: [NotificationTextPipe, ToastComponent],
  template: `
    <div class="stack" [class.below-bar]="!app.viewPortInfo().small" #stack>
      @for (notification of notifications(); track notification.id) {
        <ui-toast
          [heading]="notification.message | notificationText"
          [tone]="toneOf(notification)"
          [icon]="iconOf(notification)"
          (closed)="service.remove(notification.id)"
        >
          @for (line of notification.subMessages; track $index) {
            <p>{{ line | notificationText }}</p>
          }
          @if (notification.buttons.length) {
            <div class="toast-body line">
              @for (button of notification.buttons; track $index) {
                <button
                  [class]="'btn ' + (button.cssClass ?? '')"
                  type="button"
                  (click)="service.triggerButtonByIndex(notification.id, $index)"
                >
                  {{ { msg: button.message, key: button.messageKey } | notificationText }}
                </button>
              }
            </div>
          }
        </ui-toast>
      }
    </div>
  `,
  styles: `
    :host { pointer-events: none; }
    .stack { align-items: flex-end; padding: var(--space-2); }
    /* The window's own buttons stay in reach. */
    .below-bar { padding-block-start: calc(3.5rem + var(--space-2)); }
    ui-toast { pointer-events: auto; }
  `,
})
export class NotificationBannerComponent {
  protected readonly service = inject(NotificationService);
  protected readonly notifications = importantNotifications();
  protected readonly app = inject(AppRef);
  private readonly stack = viewChild.required<ElementRef<HTMLElement>>('stack');

  constructor() {
    effect((onCleanup) => {
      const stack = this.stack().nativeElement;
      // Whatever stands below has to know how much room this takes.
      const update = () => this.app.setLayoutingPreferences({ sizes: [{ height: stack.offsetHeight }] });
      const observer = new ResizeObserver(update);
      observer.observe(stack);
      onCleanup(() => observer.disconnect());
    });
    effect(() => this.service.markDisplayed(this.notifications().map(({ id }) => id)));
  }

  protected toneOf({ iconCssClass }: AppNotification): Tone | undefined {
    return iconCssClass?.match(/tone-(\w+)/)?.[1] as Tone | undefined;
  }

  protected iconOf({ iconCssClass }: AppNotification): string | undefined {
    return iconCssClass?.match(/icon-([\w-]+)/)?.[1];
  }
}
