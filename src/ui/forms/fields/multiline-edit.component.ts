import { Component, computed, forwardRef, inject, input } from '@angular/core';
import { TooltipDirective } from '../../widgets/tooltip';
import { TranslatePipe } from '../../widgets/translate';
import type { AnyEntity, FormField } from '../contract/entity-screen';
import { inlineTypeOf } from '../contract/fields';
import { EntityFieldComponent } from '../screen/entity-field.component';
import { FormFieldBase } from './form-field';
import { FormStateDirective } from './form-state.directive';
import { MultiselectActionComponent } from './multiselect-action.component';
import { FieldLabelComponent, FieldNotesComponent } from './parts';

/** A list of objects inside the entity, such as the numbers of a line, each with fields of its own. */
@Component({
  selector: 'multiline-edit',
  imports: [
    forwardRef(() => EntityFieldComponent),
    FieldLabelComponent,
    FieldNotesComponent,
    MultiselectActionComponent,
    TooltipDirective,
    TranslatePipe,
  ],
  template: `
    <field-label [of]="this" />
    <multiselect-action [of]="this" />
    @if (placeholderText()) { <p class="muted">{{ shownText() }}</p> }
    @for (row of current(); track $index; let first = $first; let last = $last) {
      <div class="entry-row">
        <div class="stack">
          @for (spec of rows()[$index]; track spec.field) { <entity-field [spec]="spec" /> }
        </div>
        @if (editing() && !isDisabled()) {
          <span class="line">
            @if (moveAllowed() && !first) {
              <button class="btn btn-icon btn-quiet btn-s" type="button" [text-tooltip]="'multiline-edit.up' | translate" (click)="move($index, -1)">
                <i class="icon icon-up" aria-hidden="true"></i>
              </button>
            }
            @if (moveAllowed() && !last) {
              <button class="btn btn-icon btn-quiet btn-s" type="button" [text-tooltip]="'multiline-edit.down' | translate" (click)="move($index, 1)">
                <i class="icon icon-down" aria-hidden="true"></i>
              </button>
            }
            @if (isNullable() || !(first && last)) {
              <button class="btn btn-icon btn-quiet btn-s" type="button" [text-tooltip]="'form.removeValue' | translate" (click)="remove($index)">
                <i class="icon icon-delete" aria-hidden="true"></i>
              </button>
            }
          </span>
        }
      </div>
    }
    @if (editing() && !isDisabled()) {
      <button class="btn btn-quiet btn-s add" type="button" (click)="add()">
        <i class="icon icon-plus" aria-hidden="true"></i>{{ 'generic.add' | translate }}
      </button>
    }
    <field-notes [of]="this" />
  `,
  styles: `
    .entry-row {
      display: grid;
      grid-template-columns: minmax(0, 1fr) auto;
      gap: var(--space-2);
      padding: var(--space-3) 0;
      border-top: 1px solid var(--border);
    }
    .entry-row > .line { align-self: start; --gap: 0; }
    .add { width: fit-content; }
  `,
})
export class MultilineEditComponent extends FormFieldBase<readonly object[]> {
  /** What is shown of each row; all that is described, unless given. */
  readonly rowFields = input<readonly (string | FormField<AnyEntity>)[]>();
  /** Where the order means something. */
  readonly moveAllowed = input(true);

  private readonly around = inject(FormStateDirective, { optional: true });
  private readonly inline = computed(() => {
    const type = this.type();
    return type && inlineTypeOf(type);
  });
  private readonly specs = computed((): readonly FormField<AnyEntity>[] => {
    const described = this.inline()?.included.fieldDescriptions.filter(({ unique }) => !unique) ?? [];
    const fields = this.rowFields() ?? described.map(({ fieldName }) => fieldName);
    return fields.map((field) => (typeof field === 'string' ? { field } : field));
  });

  private readonly count = computed(() => this.current()?.length ?? 0);
  protected readonly rows = computed(() =>
    Array.from({ length: this.count() }, (_, i) =>
      this.specs().map((spec) => ({ ...spec, field: `${this.field()}[${i}].${spec.field}` })),
    ),
  );

  override textOf(rows: readonly object[] | undefined): string {
    return this.texts.getTranslation('form.title.several', rows?.length ?? 0);
  }

  protected add(): void {
    const { type } = this.inline() ?? {};
    const origins = this.state()?.origins() ?? [];
    this.change([...(this.current() ?? []), type ? new type() : {}], [...origins, undefined]);
  }

  protected remove(index: number): void {
    this.arrange((rows) => rows.toSpliced(index, 1));
  }

  protected move(index: number, by: number): void {
    this.arrange((rows) => rows.toSpliced(index, 1).toSpliced(index + by, 0, rows[index]!));
  }

  private arrange(order: <T>(rows: readonly T[]) => readonly T[]): void {
    this.change(order(this.current() ?? []), order(this.state()?.origins() ?? []));
  }

  /** What was wrong in a row is no longer found under its number. */
  private change(rows: readonly object[], origins: readonly (number | undefined)[]): void {
    this.around?.state().forgetRefused(`${this.field()}[`);
    if (this.keepsAll(!rows.length)) return;
    this.setValue(rows);
    if (this.state()?.modified()) this.state()?.setOrigins(origins);
  }
}
