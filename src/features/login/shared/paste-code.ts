import { Directive } from '@angular/core';

/** Mails and apps write codes in groups; with the blanks, the field would cut off the last digits. */
@Directive({
  selector: 'input[autocomplete=one-time-code]',
  host: { '(beforeinput)': 'type($event)', '(paste)': 'paste($event)' },
})
export class PasteCodeDirective {
  protected type(event: InputEvent): void {
    if (event.data === ' ') event.preventDefault();
  }

  protected paste(event: ClipboardEvent): void {
    const code = event.clipboardData?.getData('text').replace(/\s/g, '');
    if (!code) return;
    event.preventDefault();
    const field = event.target as HTMLInputElement;
    field.value = field.maxLength > 0 ? code.slice(0, field.maxLength) : code;
    field.dispatchEvent(new Event('input', { bubbles: true }));
  }
}
