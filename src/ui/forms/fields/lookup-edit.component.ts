import { Component, computed, inject, input, viewChild } from '@angular/core';
import type { EntityId } from '#api/messages/envelope';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { latestOf } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import { lookupClassOf } from '../contract/fields';
import { EntityDisplayComponent } from '../shared/entity-display.component';
import { isEmptyValue } from '../state/values';
import { EntitySearchComponent, refuseUnclear } from './entity-search.component';
import { FormFieldBase } from './form-field';
import { FieldNotesComponent, LabelComponent } from './parts';

/** Another entity, found by its name. */
@Component({
  selector: 'lookup-edit',
  imports: [
    EntityDisplayComponent,
    EntitySearchComponent,
    LabelComponent,
    FieldNotesComponent,
    TranslatePipe,
  ],
  template: `
    <c-label [labelData]="this" />
    @if (!editing()) {
      <p>
        @if (chosenId(); as id) { <entity-display [className]="lookupClassName()" [id]="id" /> }
        @else { {{ shownText() }} }
      </p>
    } @else {
      <entity-search
        [className]="lookupClassName()"
        [lookupFilter]="lookupFilter()"
        [onlyWritable]="onlyWritable()"
        [fieldId]="id"
        [text]="name()"
        [placeholder]="placeholderText() || ('lookupedit.search.placeholder' | translate)"
        [disabled]="isDisabled()"
        [invalid]="hasErrors()"
        [removable]="!!chosenId() && isNullable()"
        (chosen)="choose($event[0])"
      />
    }
    <field-notes [of]="this" />
  `,
})
export class LookupEditComponent extends FormFieldBase<EntityId> {
  readonly className = input<string>();
  /** Narrows the list to choose from. */
  readonly lookupFilter = input<object>();
  readonly onlyWritable = input<boolean>();

  private readonly displays = inject(EntityDisplayService, { optional: true });
  protected readonly chosenId = computed(() =>
    isEmptyValue(this.current(), this.type()) ? undefined : this.current(),
  );
  protected readonly lookupClassName = computed(() => {
    const type = this.type();
    return this.className() ?? (type && lookupClassOf(type)) ?? '';
  });
  private readonly display = latestOf(() => {
    const id = this.chosenId();
    return id === undefined ? undefined : this.displays?.observeById(this.lookupClassName(), id);
  });
  protected readonly name = computed(() => this.display()?.fullDisplay ?? '');

  private readonly search = viewChild(EntitySearchComponent);

  constructor() {
    super();
    refuseUnclear(this.search, (errors) => this.refuse(errors));
  }

  protected choose(id: EntityId | undefined): void {
    if (!this.keepsAll(id === undefined)) this.setValue(id);
  }

  override reset(): void {
    this.search()?.end();
    super.reset();
  }

  protected override writes(): boolean {
    return !!this.search()?.name.text();
  }

  override textOf(id: EntityId | undefined): string {
    return this.displays?.get(this.lookupClassName(), id)?.fullDisplay ?? '';
  }
}
