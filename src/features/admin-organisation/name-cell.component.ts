import { Component, computed, input } from '@angular/core';
import { AvatarComponent } from '#features/people/shared/avatar.component';
import type { AnyEntity, TableCell } from '#ui/forms/contract/entity-screen';

/** Somebody's picture beside the name. */
@Component({
  selector: 'name-cell',
  imports: [AvatarComponent],
  host: { class: 'line' },
  template: `
    <avatar avatarSize="Tiny" [contactId]="contactId()" [name]="name()" />
    <span class="cut" [title]="name()">{{ name() }}</span>
  `,
})
export class NameCellComponent implements TableCell<AnyEntity> {
  readonly row = input.required<AnyEntity>();
  readonly value = input<unknown>();

  protected readonly name = computed(() => String(this.value() ?? ''));
  /** A row is the contact itself, or holds the person it is about. */
  protected readonly contactId = computed(() => {
    const row = this.row();
    return 'person' in row ? row.person?.id : row.id;
  });
}
