import { Component, inject, input, output, signal } from '@angular/core';
import type { Call } from '../../calls/contract/call-model';
import { TranslatePipe } from '../../widgets/translate';
import { CallActions } from '../shared/call-actions';

/** To whom a call goes instead. */
@Component({
  selector: 'call-forward',
  imports: [TranslatePipe],
  template: `
    <form class="line" (submit)="forward($event)">
      <input
        #field
        class="input grow"
        type="tel"
        autocomplete="off"
        [attr.aria-label]="'callCard.forwardTo' | translate"
        [placeholder]="'callCard.forwardTo' | translate"
        [value]="target()"
        (input)="target.set(field.value)"
      />
      <button class="btn btn-solid" type="submit" [disabled]="!target().trim()">
        {{ 'callCard.tool.Forward' | translate }}
      </button>
    </form>
  `,
})
export class CallForwardComponent {
  readonly call = input.required<Call>();
  readonly done = output();

  protected readonly target = signal('');
  private readonly actions = inject(CallActions);

  protected async forward(event: Event): Promise<void> {
    event.preventDefault();
    const number = this.target().trim();
    if (!number) return;
    if (await this.actions.run(() => this.actions.control.forwardCall(this.call(), { number })))
      this.done.emit();
  }
}
