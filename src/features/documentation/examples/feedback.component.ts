import { Component, computed } from '@angular/core';
import { NotificationComponent } from '#features/notifications/shared/notification';
import { FeedbackDisplayComponent } from '#ui/forms/shared/feedback-display.component';
import type { AppNotification } from '#ui/frame/contract/notification';
import { ExampleComponent } from './example';

const usage =
  '{feedback-display key=translationKey message=text-message allowClose=true|false mode=Default|Success|Warning|Error|Info }';

@Component({
  selector: 'feedback-example',
  imports: [FeedbackDisplayComponent],
  template: `
    @let shown = feedback();
    <feedback-display
      [messageKey]="shown.messageKey"
      [message]="shown.message"
      [colorMode]="shown.colorMode"
      [allowClose]="shown.allowClose"
    />
  `,
})
export class FeedbackExampleComponent extends ExampleComponent {
  protected readonly feedback = computed(() => {
    const { key, message, mode = 'default' } = this.parameters();
    return {
      messageKey: key || undefined,
      // Whoever writes a page sees how it is done.
      message: message || (key ? undefined : usage),
      colorMode: mode.toLowerCase() as 'default',
      allowClose: this.isOn('allowClose'),
    };
  });
}

const looks = {
  warning: { notificationType: 'Warn', iconCssClass: 'icon-warning tone-warning' },
  error: { notificationType: 'Error', iconCssClass: 'icon-error tone-danger' },
  info: { notificationType: 'Info', iconCssClass: 'icon-info tone-neutral' },
} as const;

const expiresMsecs = 10_000;

@Component({
  selector: 'notification-example',
  imports: [NotificationComponent],
  template: '<notification-item [notification]="notification()" />',
})
export class NotificationExampleComponent extends ExampleComponent {
  protected readonly notification = computed((): AppNotification => {
    const { title_key, message_key, type, buttons, expires } = this.parameters();
    const now = Date.now();
    return {
      id: '',
      ...(looks[type as keyof typeof looks] ?? { notificationType: 'Info' }),
      createdMs: now,
      displayedMs: now,
      expiresAfterCreatedMs: expires ? expiresMsecs : undefined,
      message: { key: title_key },
      subMessages: [{ key: message_key }],
      buttons: buttons?.split(',').map((messageKey) => ({ messageKey })) ?? [],
    };
  });
}
