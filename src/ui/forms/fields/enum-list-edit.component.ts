import { Component, computed } from '@angular/core';
import { toggled } from '#foundation/contract/helpers';
import type { EnumFieldType } from '../contract/field-types';
import { elementTypeOf } from '../contract/fields';
import { FormFieldBase } from './form-field';
import { FieldNotesComponent, LabelComponent } from './parts';

/** Any number of the members of an enumeration, each switched on or off. */
@Component({
  selector: 'enum-list-edit',
  imports: [LabelComponent, FieldNotesComponent],
  template: `
    <c-label [labelData]="this" />
    @if (editing()) {
      <fieldset class="line" [attr.aria-labelledby]="id + '-label'">
        @for (member of members(); track member) {
          <button
            class="btn btn-s"
            type="button"
            [attr.aria-pressed]="!!current()?.includes(member)"
            [disabled]="isDisabled()"
            (click)="toggle(member)"
          >
            {{ textOf([member]) }}
          </button>
        }
      </fieldset>
    } @else {
      <p>{{ shownText() }}</p>
    }
    <field-notes [of]="this" />
  `,
  styles: 'fieldset { flex-wrap: wrap; --gap: 0.375rem; }',
})
export class EnumListEditComponent extends FormFieldBase<readonly string[]> {
  private readonly enumeration = computed(() => {
    const type = this.type();
    return type && (elementTypeOf(type) as EnumFieldType);
  });
  protected readonly members = computed(() => this.enumeration()?.members ?? []);

  override textOf(members: readonly string[] | undefined): string {
    const prefix = this.enumeration()?.enumMessageKeyPrefix ?? '';
    return (members ?? []).map((member) => this.texts.getTranslationIfExists(prefix + member)).join(', ');
  }

  protected toggle(member: string): void {
    this.setValue([...toggled(this.current() ?? [], member)]);
  }
}
