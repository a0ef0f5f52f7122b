import { Component, inject, input } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallTransfers } from '../places/transfers';
import { CallControlMenu } from './call-control-menu';
import { PhoneRimDirective } from './phone-rim.directive';

/** What one needs most where there is room for little: to go on with a call that waits, and to be silent in a talk. */
@Component({
  selector: 'first-tool',
  imports: [PhoneRimDirective, TooltipDirective, TranslatePipe],
  template: `
    @let info = call().callActionInfo;
    @if (info.canUnhold || transfers.canTakeBack(call())) {
      <button class="btn btn-icon btn-quiet" type="button" phoneRim data-first-stop="waiting" [text-tooltip]="'callCard.resume' | translate" (click)="actions.takeBack(call())">
        <i class="icon icon-resume" aria-hidden="true"></i>
      </button>
    } @else if (info.canMuteLocal || info.canUnmuteLocal) {
      <button
        class="btn btn-icon btn-quiet"
        type="button"
        data-first-stop="running"
        [attr.aria-pressed]="info.muteLocal"
        [text-tooltip]="'callCard.tool.MuteLocal' | translate"
        (click)="actions.press('MuteLocal', call())"
      >
        <i [class]="'icon icon-mic' + (info.muteLocal ? '-off' : '')" aria-hidden="true"></i>
      </button>
    }
  `,
  styles: ':host { display: contents; }',
})
export class FirstToolComponent {
  readonly call = input.required<Call>();
  protected readonly actions = inject(CallControlMenu);
  protected readonly transfers = inject(CallTransfers);
}
