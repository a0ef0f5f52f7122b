import { Component, inject } from '@angular/core';
import { environment } from '../../../../foundation/contract/client';
import { TranslatePipe } from '../../../widgets/translate';
import { AppRef } from '../../contract/layout';

@Component({
  selector: 'about-popup',
  imports: [TranslatePipe],
  host: { role: 'dialog', 'aria-labelledby': 'about-title' },
  template: `
    <h2 class="title" id="about-title">{{ 'app.about' | translate }}</h2>
    <p class="muted">{{ 'app.about.version' | translate: version : codename }}</p>
  `,
  styles: ':host { padding: var(--space-4) }',
})
export class AboutComponent {
  protected readonly version = environment.version;
  protected readonly codename = environment.codename;

  constructor() {
    inject(AppRef).setLayoutingPreferences({ preferPopupPlacement: ['BottomRightAligned'] });
  }
}
