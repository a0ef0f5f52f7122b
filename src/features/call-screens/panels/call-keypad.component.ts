import { Component, computed, inject, input, signal } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { DialpadComponent } from '#features/calls/shared/dialpad.component';
import { PlatformInfo } from '#foundation/contract/client';
import { getLogger } from '#foundation/contract/logging';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallControlMenu } from '../buttons/call-control-menu';

const log = getLogger('CallKeypad');
const readableMsecs = 3000;

/** Sends tones into a call: by its keys, the keyboard or the clipboard. */
@Component({
  selector: 'call-keypad',
  imports: [DialpadComponent, TranslatePipe],
  host: { class: 'stack' },
  template: `
    <div class="line">
      <input
        class="input num grow"
        type="text"
        inputmode="none"
        autocomplete="off"
        [attr.aria-label]="'activecall.keypad' | translate"
        [value]="shown()"
        [readOnly]="!canSend()"
        #field
        (beforeinput)="$event.preventDefault(); sendKeysIn($event.data)"
      />
      @if (canPaste) {
        <button class="btn btn-icon btn-quiet" type="button" [attr.aria-label]="'people.dial.paste' | translate" (click)="paste()">
          <i class="icon icon-paste" aria-hidden="true"></i>
        </button>
      }
    </div>
    <dialpad [inert]="!canSend()" (onEntry)="send($event); field.focus()" />
  `,
  styles: '[inert], input:read-only { opacity: 0.4; }',
})
export class CallKeypadComponent {
  readonly call = input.required<Call>();

  /** Not while the other side holds the call. */
  protected readonly canSend = computed(() => this.call().callActionInfo.canSendDtmf);
  /** People type their PINs here, so only the last keys can be read, and not for long. */
  protected readonly shown = signal('');
  private hiding?: ReturnType<typeof setTimeout>;
  private readonly actions = inject(CallControlMenu);

  /** The keyboard of a phone, which could do it, stays away here. */
  protected readonly canPaste = PlatformInfo.isTouch() && !!navigator.clipboard?.readText;

  protected async paste(): Promise<void> {
    try {
      this.sendKeysIn(await navigator.clipboard.readText());
    } catch (error) {
      log.reason('Nothing was pasted', error)();
    }
  }

  protected sendKeysIn(text: string | null): void {
    const digits = text?.replace(/[^\d*#]/g, '');
    if (digits) void this.send(digits);
  }

  protected async send(digits: string): Promise<void> {
    if (!this.canSend()) return;
    const send = () => this.actions.control.sendDtmf(this.call(), digits);
    if (!(await this.actions.run(send, 'call.send.dtmf.failed'))) return;
    this.shown.update((shown) => shown + digits);
    clearTimeout(this.hiding);
    this.hiding = setTimeout(() => this.shown.update((shown) => '•'.repeat(shown.length)), readableMsecs);
  }
}
