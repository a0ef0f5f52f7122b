import { Component, computed, inject, input } from '@angular/core';
import type { EntityId } from '../../../api/messages/envelope';
import { getUsedLocale } from '../../../foundation/i18n/locale';
import { EntityDisplayService } from '../../people/contract/entity-display';
import { TranslatePipe } from '../../widgets/translate';
import { lookupClassOf } from '../contract/fields';
import { EntityDisplayComponent } from '../shared/entity-display.component';
import { EntitySearchComponent } from './entity-search.component';
import { FormFieldBase } from './form-field';
import { MultiselectActionComponent } from './multiselect-action.component';
import { FieldLabelComponent, FieldNotesComponent } from './parts';
import { ValuePillComponent } from './value-pill.component';

/** Several other entities, such as the members of a team. */
@Component({
  selector: 'collection-edit',
  imports: [
    EntityDisplayComponent,
    EntitySearchComponent,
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
      @for (id of sorted(); track id) {
        <value-pill [removeAllowed]="canRemove()" (remove)="remove(id)">
          <entity-display [className]="lookupClassName()" [id]="id" [disableClick]="editing()" />
        </value-pill>
      }
    </span>
    @if (editing() && !isDisabled()) {
      <entity-search
        [className]="lookupClassName()"
        [lookupFilter]="lookupFilter()"
        [fieldId]="id"
        [placeholder]="'collection-edit.add' | translate"
        [invalid]="hasErrors()"
        (chosen)="add($event)"
      />
    }
    <field-notes [of]="this" />
  `,
  styles: '.pills { flex-wrap: wrap; --gap: 0.375rem; }',
})
export class CollectionEditComponent extends FormFieldBase<readonly EntityId[]> {
  readonly className = input<string>();
  readonly lookupFilter = input<object>();
  readonly autoSort = input(true);

  private readonly displays = inject(EntityDisplayService, { optional: true });
  protected readonly lookupClassName = computed(() => {
    const type = this.type();
    return this.className() ?? (type && lookupClassOf(type)) ?? '';
  });
  protected readonly canRemove = computed(
    () => this.editing() && !this.isDisabled() && (this.isNullable() || (this.current()?.length ?? 0) > 1),
  );
  /** By name; those without one at the end. */
  protected readonly sorted = computed((): readonly EntityId[] => {
    const ids = [...(this.current() ?? [])];
    if (!this.autoSort()) return ids;
    const { compare } = new Intl.Collator(getUsedLocale());
    const names = new Map(ids.map((id) => [id, this.nameOf(id)]));
    return ids.sort((a, b) => {
      const [first, second] = [names.get(a), names.get(b)];
      return first && second ? compare(first, second) : Number(!first) - Number(!second);
    });
  });

  override textOf(ids: readonly EntityId[] | undefined): string {
    return (ids ?? []).map((id) => this.nameOf(id) ?? id).join(', ');
  }

  protected add(ids: readonly EntityId[]): void {
    this.setValue([...new Set([...(this.current() ?? []), ...ids])]);
  }

  protected remove(id: EntityId): void {
    this.setValue((this.current() ?? []).filter((other) => other !== id));
  }

  private nameOf(id: EntityId): string | undefined {
    return this.displays?.get(this.lookupClassName(), id)?.fullDisplay;
  }
}
