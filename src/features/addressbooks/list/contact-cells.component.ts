import { Component, computed, input } from '@angular/core';
import { PhoneNumberDisplayComponent } from '#features/people/shared/phone-number.component';
import { Address, AddressbookEntry } from '#host/contract/addressbooks';
import type { TableCell } from '#ui/forms/contract/entity-screen';
import { AvatarPictureComponent } from '#ui/widgets/avatar';

/** Who it is, with a picture if there is one. */
@Component({
  selector: 'contact-name-cell',
  imports: [AvatarPictureComponent],
  host: { class: 'line' },
  template: `
    <ui-avatar size="s" [name]="name()" [image]="image()" [icon]="image() || isPerson() ? undefined : 'company'" />
    <span class="cut">{{ name() }}</span>
  `,
})
export class ContactNameCellComponent implements TableCell<AddressbookEntry> {
  readonly row = input.required<AddressbookEntry>();
  readonly value = input<unknown>();

  protected readonly name = computed(() => String(this.value() ?? ''));
  protected readonly image = computed(() => AddressbookEntry.thumbnailDataUrl(this.row()));
  protected readonly isPerson = computed(() => this.row().entryType === 'Person');
}

/** All numbers, each of which can be called. */
@Component({
  selector: 'contact-numbers-cell',
  imports: [PhoneNumberDisplayComponent],
  host: { class: 'line' },
  template: `
    @for (number of numbers(); track number) {
      <phone-number [value]="number" [icon]="false" />
    }
  `,
})
export class ContactNumbersCellComponent implements TableCell<AddressbookEntry> {
  readonly row = input.required<AddressbookEntry>();
  readonly value = input<unknown>();

  protected readonly numbers = computed(() => [...new Set(Address.numbers(this.row().address))]);
}
