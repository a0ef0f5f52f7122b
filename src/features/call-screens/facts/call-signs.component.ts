import { Component, inject, input } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallControlMenu } from '../buttons/call-control-menu';
import type { CallSigns } from './call-signs';

/** How a call stands, in the little room beside its time. */
@Component({
  selector: 'call-marks',
  imports: [TranslatePipe],
  template: `
    @for (sign of [...signs().states(), ...signs().news()]; track sign.text) {
      <span [class]="'tone-' + sign.tone" [title]="sign.text | translate: sign.count">
        <i [class]="'icon icon-s icon-' + sign.icon" aria-hidden="true"></i>
        <span class="visually-hidden">{{ sign.text | translate: sign.count }}</span>
      </span>
    }
  `,
  styles: `
    :host { display: inline-flex; flex: none; gap: var(--space-1); }
    :host:not(:has(span)) { display: none; }
    :host > span { position: relative; color: var(--tone); }
    .icon-record, .icon-transcribe { animation: pulse 1s ease-in-out infinite; }
  `,
})
export class CallMarksComponent {
  readonly signs = input.required<CallSigns>();
}

/** What the user has to know now, and what to do about it. */
@Component({
  selector: 'call-news',
  imports: [TranslatePipe],
  template: `
    @for (sign of signs().news(); track sign.text) {
      <div [class]="'banner tone-' + sign.tone" role="alert">
        <i [class]="'icon icon-' + sign.icon" aria-hidden="true"></i>
        <p class="grow">{{ sign.text | translate }}</p>
        @if (sign.press; as press) {
          <button class="btn btn-s" type="button" (click)="actions.press(press, call())">{{ sign.action! | translate }}</button>
        }
      </div>
    }
  `,
  styles: ':host { display: contents; }',
})
export class CallNewsComponent {
  readonly call = input.required<Call>();
  readonly signs = input.required<CallSigns>();
  protected readonly actions = inject(CallControlMenu);
}
