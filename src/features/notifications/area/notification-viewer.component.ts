import { Component, inject } from '@angular/core';
import { TranslateService } from '#foundation/contract/texts';
import { type AppHooks, AppRef } from '#ui/frame/contract/layout';
import { lineText, type NotificationText } from '#ui/frame/contract/notification';
import type { NotificationViewerPopupSettings } from './viewer-app';

/** One notification in full, for texts that are longer than a notification may be. */
@Component({
  selector: 'notification-viewer-popup',
  host: { class: 'stack' },
  template: `
    @if (app.appSettings().notification; as shown) {
      @if (shown.message; as message) { <p>{{ say(message) }}</p> }
      @for (line of shown.subMessages; track $index) { <p class="caption">{{ say(line) }}</p> }
      <time class="caption muted">{{ time(shown.createdMs) }}</time>
    }
  `,
  styles: ':host { padding: var(--space-4); user-select: text; overflow-wrap: anywhere; }',
})
export class NotificationViewerPopupComponent implements AppHooks {
  protected readonly app: AppRef<NotificationViewerPopupSettings> = inject(AppRef);
  private readonly texts = inject(TranslateService);

  constructor() {
    this.app.setTitle('app.notification.viewer.title');
    this.app.setLayoutingPreferences({ sizes: [{ width: 410 }], preferPopupPlacement: ['LeftBelow'] });
  }

  /** What went wrong in the last session is of no interest now. */
  afterAppInitialized(restoring: boolean): void {
    if (restoring) this.app.close();
  }

  protected say(line: NotificationText): string {
    return lineText(this.texts, line);
  }

  protected time(timestamp: number): string {
    const format = new Intl.DateTimeFormat(this.texts.getUsedLocale(), {
      dateStyle: 'long',
      timeStyle: 'short',
    });
    return format.format(timestamp);
  }
}
