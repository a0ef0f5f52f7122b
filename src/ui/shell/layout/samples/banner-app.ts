import { Component, inject } from '@angular/core';
import { AppRef } from '../../contract/layout';

@Component({
  selector: 'sample-banner',
  host: { class: 'ink' },
  template: `
    <div class="line">
      <strong class="grow">Nele Petersen ruft an</strong>
      <button class="btn btn-danger" type="button" (click)="app.close()">Ablehnen</button>
    </div>
  `,
  styles: ':host { padding: var(--space-3) var(--space-4) }',
})
export class BannerApp {
  protected readonly app = inject(AppRef);

  constructor() {
    this.app.setLayoutingPreferences({ sizes: [{ height: 56 }] });
  }
}
