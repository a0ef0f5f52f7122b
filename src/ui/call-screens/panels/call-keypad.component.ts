import { Component, inject, input, signal } from '@angular/core';
import type { Call } from '../../calls/contract/call-model';
import { DialpadComponent } from '../../calls/shared/dialpad.component';
import { TranslatePipe } from '../../widgets/translate';
import { CallActions } from '../shared/call-actions';

const readableMsecs = 3000;

/** Sends tones into a call: by its keys, the keyboard or the clipboard. */
@Component({
  selector: 'call-keypad',
  imports: [DialpadComponent, TranslatePipe],
  host: { class: 'stack' },
  template: `
    <input
      class="input num"
      type="text"
      inputmode="none"
      autocomplete="off"
      [attr.aria-label]="'activecall.keypad' | translate"
      [value]="shown()"
      (keydown)="type($event)"
      (paste)="paste($event)"
    />
    <dialpad (entry)="send($event)" />
  `,
})
export class CallKeypadComponent {
  readonly call = input.required<Call>();

  /** People type their PINs here, so only the last keys can be read, and not for long. */
  protected readonly shown = signal('');
  private hiding?: ReturnType<typeof setTimeout>;
  private readonly actions = inject(CallActions);

  protected type(event: KeyboardEvent): void {
    if (event.ctrlKey || event.metaKey || event.altKey || event.key === 'Tab' || event.key === 'Escape')
      return;
    event.preventDefault();
    if (/^[\d*#]$/.test(event.key)) this.send(event.key);
  }

  protected paste(event: ClipboardEvent): void {
    event.preventDefault();
    const digits = event.clipboardData?.getData('text').replace(/[^\d*#]/g, '');
    if (digits) this.send(digits);
  }

  protected send(digits: string): void {
    this.shown.update((shown) => shown + digits);
    clearTimeout(this.hiding);
    this.hiding = setTimeout(() => this.shown.update((shown) => '•'.repeat(shown.length)), readableMsecs);
    void this.actions.run(() => this.actions.control.sendDtmf(this.call(), digits), 'call.send.dtmf.failed');
  }
}
