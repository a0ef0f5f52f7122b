import { Component, computed, ElementRef, effect, inject, input } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { expectChange } from '#ui/widgets/presses';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallControlMenu } from '../buttons/call-control-menu';
import { FirstToolComponent } from '../buttons/first-tool.component';
import { injectCallSigns } from '../facts/call-signs';
import { CallMarksComponent } from '../facts/call-signs.component';
import { CallTimerComponent } from '../facts/call-timer.component';
import { injectCallTitle } from '../facts/call-title';
import { CallPlaces } from '../places/call-places';
import { CallTransfers } from '../places/transfers';

/** A running call in one line, with what is needed at once; the rest stands on its card. */
@Component({
  selector: 'call-pill',
  imports: [CallMarksComponent, CallTimerComponent, FirstToolComponent, TooltipDirective, TranslatePipe],
  host: {
    '[attr.data-call]': 'call().callId',
    '[class]': `'call-pill ink ' + state().look`,
    'data-stays-in-sight': '',
  },
  template: `
    <button class="line grow" type="button" aria-expanded="false" data-first-stop="running" (click)="places.showCards()">
      <span class="call-state live"><call-timer [call]="call()" /><call-marks [signs]="signs" /></span>
      <span class="cut">{{ isOver() ? (state().key | translate: state().name) : title() }}</span>
      @if (places.behindLine(); as others) {
        <span class="chip num" [title]="'activecall.list' | translate">+{{ others }}</span>
      }
    </button>
    @if (seen(); as picture) {
      <button
        class="btn btn-icon btn-quiet"
        type="button"
        aria-pressed="true"
        [text-tooltip]="'callCard.stop.' + picture | translate"
        (click)="actions.press(picture, call())"
      >
        <i [class]="'icon icon-' + (picture === 'Screen' ? 'screen' : 'video')" aria-hidden="true"></i>
      </button>
    }
    <!-- The next call takes the place of this one, and a click meant for one must not reach the other, so each has buttons of its own. Nor must a late "hang up" end who waits. -->
    @for (one of [call()]; track one.callId) {
      <first-tool [call]="one" />
      @if (!transfers.canTakeBack(one)) {
        <button
          class="btn btn-icon btn-solid tone-danger"
          type="button"
          [disabled]="isOver()"
          [style.visibility]="one.state === 'Hold' ? 'hidden' : null"
          [text-tooltip]="'callCard.hangup' | translate"
          (click)="actions.end(one)"
        >
          <i class="icon icon-phone-off" aria-hidden="true"></i>
        </button>
      }
    }
  `,
  styles: `
    :host { --control: 1.75rem; }
    .line { align-self: stretch; text-align: start; }
  `,
})
export class CallPillComponent {
  readonly call = input.required<Call>();

  protected readonly actions = inject(CallControlMenu);
  protected readonly places = inject(CallPlaces);
  protected readonly transfers = inject(CallTransfers);
  protected readonly state = computed(() => this.transfers.stateOf(this.call()));
  protected readonly isOver = computed(() => this.call().state === 'Ended');
  protected readonly signs = injectCallSigns(this.call);
  protected readonly title = injectCallTitle(this.call);
  /** Nobody is to forget what the others still see. */
  protected readonly seen = computed((): 'Screen' | 'Camera' | undefined => {
    const { sendingVideo, sharingScreen, state } = this.call();
    if (state === 'Hold') return undefined;
    return sharingScreen ? 'Screen' : sendingVideo ? 'Camera' : undefined;
  });

  constructor() {
    const id = computed(() => this.call().callId);
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    effect(() => void (id() && expectChange(element)));
  }
}
