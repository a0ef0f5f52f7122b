import { Component, inject, signal } from '@angular/core';
import { environment } from '#foundation/contract/client';
import { AutoUpdateService } from '#host/contract/auto-update';
import { AppRef } from '#ui/frame/contract/layout';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';

@Component({
  selector: 'about-popup',
  imports: [TranslatePipe],
  host: { role: 'dialog', 'aria-labelledby': 'about-title' },
  template: `
    <h2 class="title" id="about-title">{{ 'app.about' | translate }}</h2>
    <p class="muted">{{ 'app.about.version' | translate: version : codename }}</p>
    @if (update(); as update) {
      <p>{{ 'app.about.update.' + update | translate }}</p>
    }
  `,
  styles: ':host { padding: var(--space-4) }',
})
export class AboutComponent {
  protected readonly version = environment.version;
  protected readonly codename = environment.codename;
  private readonly updates = inject(AutoUpdateService, { optional: true });
  /** Only desktop applications bring themselves up to date. */
  protected readonly update = this.updates
    ? dataEventToSignal(this.updates.autoUpdateStatus)
    : signal(undefined);

  constructor() {
    inject(AppRef).setLayoutingPreferences({ preferPopupPlacement: ['BottomRightAligned'] });
  }
}
