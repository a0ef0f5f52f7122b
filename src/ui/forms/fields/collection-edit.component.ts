import { Component, computed, inject, input, viewChild } from '@angular/core';
import type { EntityId } from '#api/messages/envelope';
import { getUsedLocale } from '#foundation/i18n/locale';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { TranslatePipe } from '#ui/widgets/translate';
import { lookupClassOf } from '../contract/fields';
import { EntityDisplayComponent } from '../shared/entity-display.component';
import { injectEntityPopups } from '../shared/open-entities';
import { EntitySearchComponent, refuseUnclear } from './entity-search.component';
import { ListFieldBase, ListFieldComponent } from './list-field';
import { ValuePillComponent } from './value-pill.component';

/** Several other entities, such as the members of a team. */
@Component({
  selector: 'collection-edit',
  imports: [
    EntityDisplayComponent,
    EntitySearchComponent,
    ListFieldComponent,
    TranslatePipe,
    ValuePillComponent,
  ],
  template: `
    <list-field [of]="this">
      @for (id of sorted(); track id) {
        <value-pill [removeAllowed]="canRemove()" (remove)="remove(id)">
          <entity-display [className]="lookupClassName()" [id]="id" showIcon />
        </value-pill>
      }
      @if (canAdd()) {
        <entity-search
          [className]="lookupClassName()"
          [lookupFilter]="lookupFilter()"
          [onlyWritable]="onlyWritable()"
          [fieldId]="id"
          [placeholder]="'collection-edit.' + addition() | translate"
          [invalid]="hasErrors()"
          (chosen)="add($event)"
        />
      }
      @if (canOpenAll()) {
        <button #all type="button" class="link" (click)="openAll(all)">
          {{ 'collection-edit.edit-popup' | translate }}
        </button>
      }
    </list-field>
  `,
  styles: '.link { width: fit-content; }',
})
export class CollectionEditComponent extends ListFieldBase<EntityId> {
  readonly className = input<string>();
  readonly lookupFilter = input<object>();
  readonly onlyWritable = input<boolean>();
  readonly autoSort = input(true);
  /** Leads to a form for all of them at once. */
  readonly showPopupButton = input(false);

  private readonly displays = inject(EntityDisplayService, { optional: true });
  protected readonly lookupClassName = computed(() => {
    const type = this.type();
    return this.className() ?? (type && lookupClassOf(type)) ?? '';
  });
  private readonly popups = injectEntityPopups();
  /** More exact than that of the field, which may mean several. */
  private readonly shownClass = computed(
    () => this.displays?.get(this.lookupClassName(), this.current()?.[0])?.type ?? this.lookupClassName(),
  );
  protected readonly canOpenAll = computed(
    () =>
      this.showPopupButton() &&
      !this.editing() &&
      (this.current()?.length ?? 0) > 1 &&
      this.popups.canOpen(this.shownClass()),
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

  private readonly search = viewChild(EntitySearchComponent);

  constructor() {
    super();
    refuseUnclear(this.search, (errors) => this.refuse(errors));
  }

  protected override writes(): boolean {
    return !!this.search()?.name.text();
  }

  override textOf(ids: readonly EntityId[] | undefined): string {
    return (ids ?? []).map((id) => this.nameOf(id) ?? id).join(', ');
  }

  protected openAll(anchor: HTMLElement): void {
    this.popups.open(this.shownClass(), this.current() ?? [], anchor);
  }

  private nameOf(id: EntityId): string | undefined {
    return this.displays?.get(this.lookupClassName(), id)?.fullDisplay;
  }
}
