import { Component, effect, input, type OnDestroy, signal } from '@angular/core';
import type { LoginNotificationItem } from '../login-model';

const gatherMsecs = 500;

/** What the application has to say before the login, such as the progress of an update. */
@Component({
  selector: 'login-notifications',
  host: { class: 'stack' },
  template: `
    @for (item of notificationsToDisplay(); track trackingId(item)) {
      <div class="banner" role="status">
        @if (item.showLoadingIndicator) {
          <span class="spinner" aria-hidden="true"></span>
        } @else if (item.iconCssClass) {
          <i [class]="item.iconCssClass" aria-hidden="true"></i>
        }
        <div class="grow">
          <strong>{{ item.message }}</strong>
          @for (line of item.subMessages; track $index) {
            <p>{{ line }}</p>
          }
        </div>
        @for (button of item.buttons; track $index) {
          <button class="btn btn-s" type="button" (click)="button.action($index)">{{ button.text }}</button>
        }
      </div>
    }
  `,
})
export class LoginNotificationsComponent implements OnDestroy {
  readonly notifications = input.required<readonly LoginNotificationItem[]>();

  protected readonly notificationsToDisplay = signal<readonly LoginNotificationItem[]>([]);
  private timer?: ReturnType<typeof setTimeout>;

  constructor() {
    effect(() => {
      this.notifications();
      // A burst of changes shows once, as it ended.
      this.timer ??= setTimeout(() => this.display(), gatherMsecs);
    });
  }

  ngOnDestroy(): void {
    clearTimeout(this.timer);
  }

  private display(): void {
    this.timer = undefined;
    this.notificationsToDisplay.set(this.notifications());
  }

  /** The progress of an update stays one item, although each step is a new notification. */
  protected trackingId({ id, notificationType, createdMs }: LoginNotificationItem): string {
    return notificationType === 'AutoUpdateProgress' ? notificationType : `${id}#${createdMs}`;
  }
}
