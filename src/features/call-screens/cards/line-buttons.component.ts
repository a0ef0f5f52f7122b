import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallControlMenu } from '../buttons/call-control-menu';
import { CallControlsComponent, type MoreItem } from '../buttons/call-controls.component';
import { FirstToolComponent } from '../buttons/first-tool.component';
import { PhoneRimDirective } from '../buttons/phone-rim.directive';
import { CallWhenFreeComponent } from '../callbacks/call-when-free.component';
import { OpenPanels } from '../panels/open-panels';
import type { CallPlace } from '../places/call-places';
import { CallConsultations } from '../places/consultations';
import { CallTransfers } from '../places/transfers';
import { CardSizeComponent } from './card-size.component';

/** All that can be done with a call whose card has one line. */
@Component({
  selector: 'line-buttons',
  imports: [
    CallControlsComponent,
    CallWhenFreeComponent,
    CardSizeComponent,
    FirstToolComponent,
    PhoneRimDirective,
    TooltipDirective,
    TranslatePipe,
  ],
  host: { class: 'line' },
  template: `
    <!-- What comes and goes stands first, where it moves nothing. -->
    @if (canConnect()) {
      <button class="btn btn-icon btn-quiet connect" type="button" [text-tooltip]="'callCard.tool.Connect' | translate" (click)="actions.press('Connect', call())">
        <i class="icon icon-merge" aria-hidden="true"></i>
      </button>
    }
    <call-when-free brief [call]="call()" />
    <first-tool [call]="call()" />
    <call-controls compact [call]="call()" [place]="place()" [items]="items()" />
    @if ((call().callActionInfo.canHangup && !transfers.canTakeBack(call())) || canAnswer() || isOver()) {
      <button
        class="btn btn-icon btn-solid tone-danger"
        type="button"
        [class.gone]="call().state === 'Hold' && panels.panelOf(call(), place())"
        [disabled]="isOver()"
        [text-tooltip]="(canAnswer() ? 'callCard.decline' : 'callCard.hangup') | translate"
        (click)="actions.end(call())"
      >
        <i class="icon icon-phone-off" aria-hidden="true"></i>
      </button>
    }
    @if (canAnswer()) {
      <button
        class="btn btn-icon btn-solid tone-success"
        type="button"
        phoneRim
        data-first-stop="ringing"
        [text-tooltip]="'callCard.answer' | translate"
        (click)="actions.acceptCall(call())"
      >
        <i class="icon icon-phone" aria-hidden="true"></i>
      </button>
    } @else if (floating() || !panels.panelOf(call(), place())) {
      <!-- Whoever presses "answer" once more doesn't hang up. -->
      <card-size brief [class.gone]="isOver()" [call]="call()" [floating]="floating()" />
    }
  `,
  styles: `
    :host { --gap: 2px; }
    .gone { visibility: hidden; }
    /* In large letters, the name needs the room. */
    @container (width < 13rem) { card-size { display: none; } }
    /* Buttons for fingers leave little for the name, and so do five in a narrow column; this one is also in the menu. */
    @media (pointer: coarse) { .connect { display: none; } }
    @container (width < 16rem) { .connect:has(~ card-size) { display: none; } }
  `,
})
export class LineButtonsComponent {
  readonly call = input.required<Call>();
  readonly place = input<CallPlace>('Card');
  readonly floating = input(false, { transform: booleanAttribute });
  readonly canAnswer = input(false);
  readonly items = input<readonly MoreItem[]>([]);

  protected readonly actions = inject(CallControlMenu);
  protected readonly panels = inject(OpenPanels);
  protected readonly transfers = inject(CallTransfers);
  private readonly consultations = inject(CallConsultations);
  protected readonly isOver = computed(() => this.call().state === 'Ended');
  protected readonly canConnect = computed(
    () =>
      (this.call().state === 'Hold' || !!this.consultations.otherOf(this.call())) &&
      this.actions.canConnect(this.call()),
  );
}
