import { Component, computed, type ElementRef, input, model, signal, viewChild } from '@angular/core';
import { PasteCodeDirective } from '../shared/paste-code';

/** One field for a one-time code, drawn with a cell for each digit where the length is known. */
@Component({
  selector: 'login-code-input',
  imports: [PasteCodeDirective],
  template: `
    <input
      #field
      class="input num"
      inputmode="numeric"
      autocomplete="one-time-code"
      [class.in-cells]="digits() > 0"
      [maxLength]="digits() || 32"
      [disabled]="disabled()"
      [value]="value()"
      [attr.aria-label]="label()"
      [attr.aria-invalid]="invalid()"
      (input)="value.set(field.value); markCaret()"
      (keyup)="markCaret()"
      (click)="markCaret()"
      (focus)="markCaret()"
      (select)="caret.set(undefined)"
      (blur)="caret.set(undefined)"
    />
    @for (cell of cells(); track $index) {
      <span class="cell" [class.at-caret]="$index === cellAtCaret()" aria-hidden="true">{{ cell }}</span>
    }
  `,
  styleUrl: './code-input.component.css',
})
export class CodeInputComponent {
  readonly label = input.required<string>();
  readonly digits = input(0);
  readonly disabled = input(false);
  readonly invalid = input(false);
  readonly value = model.required<string>();

  protected readonly caret = signal<number | undefined>(undefined);
  /** Behind the last digit, the caret has no cell of its own. */
  protected readonly cellAtCaret = computed(() => Math.min(this.caret() ?? Number.NaN, this.digits() - 1));
  protected readonly cells = computed(() =>
    Array.from({ length: this.digits() }, (_, i) => this.value()[i] ?? ''),
  );
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');

  focus(): void {
    // Only the next turn makes the field usable again.
    setTimeout(() => this.field().nativeElement.focus());
  }

  protected markCaret(): void {
    const { selectionStart, selectionEnd } = this.field().nativeElement;
    this.caret.set(selectionStart === selectionEnd ? (selectionStart ?? undefined) : undefined);
  }
}
