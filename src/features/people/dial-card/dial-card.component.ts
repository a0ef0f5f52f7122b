import { Component, inject } from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';
import type { VcardPhoneNumber } from '../contract/dial-card';
import { DialCardViewComponent } from './dial-card-view.component';

/** A dial card in a popup, which goes when something was done. */
@Component({
  selector: 'dial-card-app',
  imports: [DialCardViewComponent],
  template: `
    <dial-card
      [target]="app.appSettings()"
      (done)="app.close()"
      (removed)="app.close()"
      (resized)="app.recalcPopupSize()"
    />
  `,
})
export class DialCardComponent {
  protected readonly app = inject<AppRef<VcardPhoneNumber>>(AppRef);

  constructor() {
    this.app.setLayoutingPreferences({
      sizes: [{ width: 320 }],
      // Beside a list, so that its other rows stay in reach.
      preferPopupPlacement: ['RightBelow', 'RightAbove', 'BottomLeftAligned', 'TopLeftAligned', 'LeftBelow'],
      preventAppFocus: !this.app.appSettings().options?.autoFocus,
    });
  }
}
