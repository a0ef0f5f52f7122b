import { Component, computed, inject } from '@angular/core';
import { NumberFormatHelper } from '#foundation/format/numbers';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { dataEventToSignal } from '../contract/signals';
import { ZoomService } from '../contract/zoom';

/** Makes everything smaller or larger, where the browser doesn't do it. */
@Component({
  selector: 'ui-zoom',
  imports: [TooltipDirective, TranslatePipe],
  template: `
    <fieldset class="line" [attr.aria-label]="'settings.zoom' | translate">
    @if (factor() !== 100) {
      <button class="link" type="button" (click)="zoom.zoomReset()">{{ 'zoom.reset' | translate }}</button>
    }
    <button
      class="btn btn-icon"
      type="button"
      [text-tooltip]="'zoom.decrease' | translate"
      [disabled]="!zoom.canDecrease()"
      (click)="zoom.zoomDecrease()"
    >
      −
    </button>
    <output class="num">{{ percent() }}</output>
    <button
      class="btn btn-icon"
      type="button"
      [text-tooltip]="'zoom.increase' | translate"
      [disabled]="!zoom.canIncrease()"
      (click)="zoom.zoomIncrease()"
    >
      +
    </button>
    </fieldset>
  `,
  styles: 'output { min-width: 3.5rem; text-align: center; }',
})
export class ZoomComponent {
  protected readonly zoom = inject(ZoomService);
  protected readonly factor = dataEventToSignal(this.zoom.zoomFactor, { initialValue: 100 });
  protected readonly percent = computed(() => NumberFormatHelper.formatPercent(this.factor()));
}
