import { Component, ElementRef, inject, viewChild } from '@angular/core';
import { type AppHooks, AppRef } from '#ui/frame/contract/layout';
import { FocusHelper } from '#ui/frame/shared/focus-helper';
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
export class DialCardComponent implements AppHooks {
  protected readonly app = inject<AppRef<VcardPhoneNumber>>(AppRef);
  private readonly card = viewChild.required(DialCardViewComponent);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  constructor() {
    this.app.setLayoutingPreferences({
      sizes: [{ width: 320 }],
      // Beside a list, so that its other rows stay in reach.
      preferPopupPlacement: ['RightBelow', 'RightAbove', 'BottomLeftAligned', 'TopLeftAligned', 'LeftBelow'],
    });
  }

  /** Whoever only looked somebody up in the middle of a message must not call them with the next blank. */
  focus(): void {
    const isByKey = document.activeElement?.matches('button:focus-visible, a:focus-visible');
    if (this.app.appSettings().options?.autoFocus === 'DialoutButton') this.card().focus();
    else if (isByKey) FocusHelper.focusWithinNodes(this.element);
    else {
      this.element.tabIndex = -1;
      this.element.focus({ preventScroll: true });
    }
  }
}
