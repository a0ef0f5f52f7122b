import { NgTemplateOutlet } from '@angular/common';
import { Component, inject, input } from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';
import type { PopupSettings } from '#ui/frame/contract/popup';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { TranslatePipe } from '#ui/widgets/translate';

/** The picture of a row. Where nobody can point at the row, a tap on the picture opens its popup instead. */
@Component({
  selector: 'row-picture',
  imports: [NgTemplateOutlet, PopupAnchorDirective, TranslatePipe],
  template: `
    <ng-template #picture><ng-content /></ng-template>
    @if (popup() && app?.viewPortInfo()?.small) {
      <button type="button" tabindex="-1" [clickPopup]="popup()">
        <ng-container [ngTemplateOutlet]="picture" />
        <span class="visually-hidden">{{ 'people.details' | translate }}</span>
      </button>
    } @else {
      <ng-container [ngTemplateOutlet]="picture" />
    }
  `,
  styles: `
    /* Above the button that fills the row. */
    button { position: relative; z-index: 1; display: block; cursor: pointer; }
  `,
})
export class RowPictureComponent {
  readonly popup = input<PopupSettings>();

  protected readonly app = inject(AppRef, { optional: true });
}
