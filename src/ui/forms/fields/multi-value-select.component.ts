import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';
import { ListFieldBase, ListFieldComponent } from './list-field';
import { ValuePillComponent } from './value-pill.component';

/** Several texts, such as numbers or the names of groups; written, or taken from those on offer. */
@Component({
  selector: 'multi-value-select',
  imports: [ListFieldComponent, TranslatePipe, ValuePillComponent],
  template: `
    <list-field [of]="this">
      @for (text of current(); track text) {
        <value-pill [removeAllowed]="canRemove()" (remove)="remove(text)">{{ text }}</value-pill>
      }
      @if (canAdd()) {
        <input
          #input
          class="input"
          autocomplete="off"
          [id]="id"
          [attr.list]="id + '-options'"
          [placeholder]="placeholder() || ('text-list-edit.' + addition() | translate)"
          [attr.aria-invalid]="hasErrors() || null"
          (keydown.enter)="$event.preventDefault(); take(input)"
          (change)="take(input)"
        />
      }
      <datalist [id]="id + '-options'">
        @for (option of unused(); track option) { <option [value]="option"></option> }
      </datalist>
    </list-field>
  `,
})
export class MultiValueSelectComponent extends ListFieldBase<string> {
  readonly options = input<readonly string[]>([]);
  /** Stands in the list as long as nothing else does. */
  readonly defaultOption = input<string>();
  readonly placeholder = input('');

  protected readonly unused = computed(() =>
    this.options().filter((text) => !this.current()?.includes(text)),
  );

  override textOf(texts: readonly string[] | undefined): string {
    return (texts ?? []).join(', ');
  }

  /** Leaving the field counts as well, so that nothing typed is lost. */
  protected take(input: HTMLInputElement): void {
    const text = input.value.trim();
    input.value = '';
    if (!text) return;
    this.add([text]);
    const { length } = this.current() ?? [];
    if (length > 1) this.remove(this.defaultOption() ?? '');
  }
}
