import { booleanAttribute, Component, inject, input } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallControlMenu } from '../buttons/call-control-menu';
import { CallWhenOnlineRegisterHelper } from './call-when-online-register-helper';

/** For whoever reached nobody. */
@Component({
  selector: 'call-when-free',
  imports: [TranslatePipe],
  template: `
    @if (whenFree.canAsk(call())) {
      <button class="btn" type="button" [class.btn-icon]="brief()" [title]="'callCard.whenFree' | translate" (click)="ask()">
        <i class="icon icon-clock" aria-hidden="true"></i>
        <span [class.visually-hidden]="brief()">{{ 'callCard.whenFree' | translate }}</span>
      </button>
    } @else if (whenFree.isAsked(call())) {
      <small class="muted">{{ 'callCard.whenFree.asked' | translate }}</small>
    }
  `,
  styles: ':host { display: contents; }',
})
export class CallWhenFreeComponent {
  readonly call = input.required<Call>();
  /** There is room for its icon only. */
  readonly brief = input(false, { transform: booleanAttribute });

  protected readonly whenFree = inject(CallWhenOnlineRegisterHelper);
  private readonly actions = inject(CallControlMenu);

  protected ask(): void {
    void this.actions.once('CallWhenFree', () => this.whenFree.ask(this.call()));
  }
}
