import { Component, computed, inject } from '@angular/core';
import { TranslateService } from '../../../foundation/contract/texts';
import { dataEventToSignal } from '../../shell/contract/signals';
import { ToastComponent, type Tone } from '../../widgets/toast';
import type { AppNotification, NotificationText, NotificationType } from '../contract/notification';
import { NotificationService } from '../contract/notifications';

const tones: Partial<Record<NotificationType, Tone>> = { Error: 'danger', Warn: 'warning' };

/** The notifications of this moment, one below the other. */
@Component({
  selector: 'notification-toasts',
  imports: [ToastComponent],
  host: { class: 'stack' },
  template: `
    @for (notification of list(); track notification.id) {
      <ui-toast
        [heading]="say(notification.message)"
        [tone]="toneOf(notification)"
        [icon]="iconOf(notification)"
        [expiresAfterMs]="notification.expiresAfterDisplayedMs"
        (closed)="service.remove(notification.id)"
      >
        @for (line of notification.subMessages; track $index) { <p class="muted">{{ say(line) }}</p> }
        @if (notification.buttons.length) {
          <div class="toast-body line">
            @for (button of notification.buttons; track $index) {
              <button class="btn" type="button" (click)="service.triggerButtonByIndex(notification.id, $index)">
                {{ say({ msg: button.message, key: button.messageKey }) }}
              </button>
            }
          </div>
        }
      </ui-toast>
    }
  `,
})
export class NotificationToastsComponent {
  protected readonly service = inject(NotificationService);
  private readonly texts = inject(TranslateService);
  private readonly all = dataEventToSignal(this.service.onChanged, { initialValue: [] });
  protected readonly list = computed(() => this.all().toReversed());

  protected say({ msg, key, args }: NotificationText = {}): string {
    return msg ?? (key ? this.texts.getTranslation(key, args) : '');
  }

  protected toneOf({ iconCssClass, notificationType }: AppNotification): Tone {
    const own = iconCssClass?.match(/tone-(\w+)/)?.[1] as Tone | undefined;
    return own ?? tones[notificationType] ?? 'accent';
  }

  protected iconOf({ iconCssClass }: AppNotification): string | undefined {
    return iconCssClass?.match(/icon-([\w-]+)/)?.[1];
  }
}
