import { Component, computed, inject } from '@angular/core';
import { FormFieldBase } from '#ui/forms/fields/form-field';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { FieldNotesComponent, LabelComponent } from '#ui/forms/fields/parts';
import { TranslatePipe } from '#ui/widgets/translate';
import { dayTypes } from './days';

/** The days on which something applies, side by side. Its own field is Monday; the others lie beside it. */
@Component({
  selector: 'day-types',
  imports: [LabelComponent, FieldNotesComponent, TranslatePipe],
  template: `
    <c-label [labelData]="this" />
    @if (editing()) {
      <fieldset class="line" [attr.aria-labelledby]="id + '-label'">
        @for (day of days(); track day.name) {
          <button
            class="btn btn-s"
            type="button"
            [title]="'day.long.' + day.name | translate"
            [attr.aria-pressed]="!!day.state.value()"
            [disabled]="isDisabled()"
            (click)="day.state.set(!day.state.value())"
          >
            {{ 'day.' + day.name | translate }}
          </button>
        }
      </fieldset>
    } @else {
      <p>{{ shownDays() }}</p>
    }
    <field-notes [of]="this" />
  `,
  styles: 'fieldset { flex-wrap: wrap; --gap: 0.25rem; }',
})
export class DayTypesComponent extends FormFieldBase<boolean> {
  private readonly around = inject(FormStateDirective);
  protected readonly days = computed(() => {
    const form = this.around.state();
    const before = (this.field() ?? '').replace(/dayTypeMo$/, '');
    return dayTypes.map((name) => ({ name, state: form.field<boolean>(before + name) }));
  });
  protected readonly shownDays = computed(() =>
    this.days()
      .filter(({ state }) => state.value())
      .map(({ name }) => this.texts.getTranslation(`day.${name}`))
      .join(', '),
  );
  /** Without Monday there are still the others. */
  override readonly visible = computed(
    () => this.editing() || this.days().some(({ state }) => state.value()),
  );
  override readonly canUndo = computed(
    () => !this.isDisabled() && this.days().some(({ state }) => state.modified()),
  );

  override reset(): void {
    for (const { state } of this.days()) state.reset();
  }
}
