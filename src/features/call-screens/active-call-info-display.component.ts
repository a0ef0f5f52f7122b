import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallControlMenu } from './buttons/call-control-menu';
import type { CallSigns } from './facts/call-signs';
import { CallTimerComponent } from './facts/call-timer.component';
import { injectCallTitle } from './facts/call-title';
import { CallTransfers } from './places/transfers';

/** In one line, with whom the user talks and how the call stands. */
@Component({
  selector: 'active-call-info-display',
  imports: [CallTimerComponent, NgTemplateOutlet, TranslatePipe],
  host: { '[class]': `'line ' + state().look` },
  template: `
    <h2 class="title cut" [title]="title()">{{ title() }}</h2>
    <span class="call-state live">
      <call-timer [call]="call()" />
      @if (state().key !== 'callCard.open') { <span class="cut" role="status">{{ state().key | translate: state().name }}</span> }
    </span>
    <ng-template #words let-sign>
      <i [class]="'icon icon-' + sign.icon" aria-hidden="true"></i>
      @if (sign.count) { {{ sign.count }} }
      <span class="words" [class.visually-hidden]="sign.count">{{ sign.text | translate: sign.count }}</span>
    </ng-template>
    @for (sign of signs().states(); track sign.text) {
      @if (sign.press; as press) {
        <button [class]="'chip tone-' + sign.tone" type="button" [title]="sign.action! | translate" (click)="actions.press(press, call())">
          <ng-container *ngTemplateOutlet="words; context: { $implicit: sign }" />
        </button>
      } @else {
        <span [class]="'chip tone-' + sign.tone" [attr.role]="sign.tone === 'danger' ? 'status' : null" [title]="sign.text | translate: sign.count">
          <ng-container *ngTemplateOutlet="words; context: { $implicit: sign }" />
        </span>
      }
    }
  `,
  styles: `
    :host { --gap: var(--space-3); min-width: 0; container-type: inline-size; }
    /* How the call stands gives way to who it is, but not the time. */
    .title { flex: none; max-width: calc(100% - 4.5rem); }
    .call-state { min-width: 3.5rem; }
    .chip { flex: none; }
    /* Beside the buttons of a small window, only the signs have room. */
    @container (width < 26rem) { .words { position: absolute; clip-path: inset(50%); } }
    @container (width < 18rem) {
      .title { flex: 0 1 auto; min-width: 2.5rem; }
      .chip { margin-inline-start: calc(-1 * var(--space-2)); padding-inline: 2px; }
    }
  `,
})
export class ActiveCallInfoDisplayComponent {
  readonly call = input.required<Call>();
  readonly signs = input.required<CallSigns>();

  private readonly transfers = inject(CallTransfers);
  protected readonly state = computed(() => this.transfers.stateOf(this.call()));
  protected readonly title = injectCallTitle(this.call);
  protected readonly actions = inject(CallControlMenu);
}
