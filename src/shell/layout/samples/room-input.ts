import { Component, inject } from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';
import type { RoomSettings } from './apps';

/** The footer of a room; what is typed survives a restart, as it stands in the app's settings. */
@Component({
  selector: 'sample-room-input',
  template: `<input class="input" aria-label="Nachricht" [value]="app.appSettings().draft ?? ''" (input)="type($event)" />`,
  styles: ':host { padding: var(--space-3) var(--space-4) } .input { width: 100% }',
})
export class RoomInputComponent {
  protected readonly app: AppRef<RoomSettings> = inject(AppRef);

  protected type({ target }: Event): void {
    const draft = (target as HTMLInputElement).value;
    this.app.appSettings.update((settings) => ({ ...settings, draft }));
    this.app.setAppNotificationInfo(draft !== '');
  }

  focus(): void {}
}
