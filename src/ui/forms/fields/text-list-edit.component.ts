import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '../../widgets/translate';
import { FormFieldBase } from './form-field';
import { MultiselectActionComponent } from './multiselect-action.component';
import { FieldLabelComponent, FieldNotesComponent } from './parts';
import { ValuePillComponent } from './value-pill.component';

/** Several texts, such as numbers or the names of groups; written, or taken from those on offer. */
@Component({
  selector: 'text-list-edit',
  imports: [
    FieldLabelComponent,
    FieldNotesComponent,
    MultiselectActionComponent,
    TranslatePipe,
    ValuePillComponent,
  ],
  template: `
    <field-label [of]="this" />
    <multiselect-action [of]="this" />
    @if (alternatives().length) { <p class="muted">{{ shownText() }}</p> }
    <span class="line pills">
      @for (text of current(); track text) {
        <value-pill [removeAllowed]="canRemove()" (remove)="remove(text)">{{ text }}</value-pill>
      }
    </span>
    @if (editing() && !isDisabled()) {
      <input
        #input
        class="input"
        autocomplete="off"
        [id]="id"
        [attr.list]="id + '-options'"
        [placeholder]="placeholder() || ('text-list-edit.add' | translate)"
        [attr.aria-invalid]="hasErrors() || null"
        (keydown.enter)="$event.preventDefault(); add(input)"
        (change)="add(input)"
      />
      <datalist [id]="id + '-options'">
        @for (option of unused(); track option) { <option [value]="option"></option> }
      </datalist>
    }
    <field-notes [of]="this" />
  `,
  styles: '.pills { flex-wrap: wrap; --gap: 0.375rem; }',
})
export class TextListEditComponent extends FormFieldBase<readonly string[]> {
  readonly options = input<readonly string[]>([]);
  /** Stands in the list as long as nothing else does. */
  readonly defaultOption = input<string>();
  readonly placeholder = input('');

  protected readonly unused = computed(() =>
    this.options().filter((text) => !this.current()?.includes(text)),
  );
  protected readonly canRemove = computed(
    () => this.editing() && !this.isDisabled() && (this.isNullable() || (this.current()?.length ?? 0) > 1),
  );

  override textOf(texts: readonly string[] | undefined): string {
    return (texts ?? []).join(', ');
  }

  /** Leaving the field counts as well, so that nothing typed is lost. */
  protected add(input: HTMLInputElement): void {
    const text = input.value.trim();
    input.value = '';
    if (!text) return;
    const present = (this.current() ?? []).filter((other) => other !== this.defaultOption());
    this.setValue([...new Set([...present, text])]);
  }

  protected remove(text: string): void {
    this.setValue((this.current() ?? []).filter((other) => other !== text));
  }
}
