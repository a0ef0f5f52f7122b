import { Component, computed, effect, inject, linkedSignal, signal, untracked } from '@angular/core';
import { TranslateService } from '#foundation/contract/texts';
import { Address, AddressbookEntry, type ProviderEntryFindResult } from '#host/contract/addressbooks';
import { LocalAddressbookService } from '#host/contract/local-addressbook-service';
import { ErrorDisplayComponent } from '#ui/forms/fields/error-display.component';
import type { TableColumn } from '#ui/forms/table/columns';
import { TableComponent } from '#ui/forms/table/table.component';
import { TablePageControlsComponent } from '#ui/forms/table/table-page-controls.component';
import { AppRef } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { AppSearchComponent } from '#ui/frame/shared/app-search';
import { TranslatePipe } from '#ui/widgets/translate';
import { ContactNameCellComponent, ContactNumbersCellComponent } from './contact-cells.component';

const pageSize = 50;
const titleKey = 'app.addressbookintegration.contacts.list';

/** What was imported from the address books of this computer; it is changed where it comes from. */
@Component({
  selector: 'local-contact-list',
  imports: [
    AppSearchComponent,
    ErrorDisplayComponent,
    TablePageControlsComponent,
    TableComponent,
    TranslatePipe,
  ],
  templateUrl: './contact-list.component.html',
  styles: `
    :host { display: grid; grid-template-rows: auto minmax(0, 1fr) auto; height: 100%; min-height: 0; }
    c-table { padding: 0 var(--space-2); }
    .search { flex: 0 1 16rem; }
  `,
})
export class ContactListComponent {
  protected readonly app = inject(AppRef);
  private readonly service = inject(LocalAddressbookService);
  private readonly texts = inject(TranslateService);
  private readonly user = dataEventToSignal(inject(RightsService).onUser);

  private readonly addressbooks = dataEventToSignal(this.service.availableAddressbooks);

  protected readonly titleKey = titleKey;
  protected readonly pageSize = pageSize;
  /** A new search begins on its first page. */
  protected readonly wantedPage = linkedSignal({ source: this.app.searchTerm, computation: () => 1 });
  /** The last one may go. */
  protected readonly page = computed(() => Math.max(1, Math.min(this.wantedPage(), this.pageCount())));
  protected readonly result = signal<ProviderEntryFindResult | undefined>(undefined);
  protected readonly failure = signal<unknown>(undefined);
  protected readonly total = computed(() => this.result()?.fullCount ?? 0);

  protected readonly pageCount = computed(() => Math.ceil(this.total() / pageSize));

  protected readonly rowId = ({ entryId, addressbookIds }: AddressbookEntry) =>
    `${entryId} ${addressbookIds.join(',')}`;
  protected readonly columns: readonly TableColumn<AddressbookEntry>[] = [
    {
      ...this.column('localAddressbook.contact.name', (entry) =>
        AddressbookEntry.getDisplayName(entry, this.user()?.settings?.sortPersonsByLastName),
      ),
      cell: ContactNameCellComponent,
    },
    this.column('localAddressbook.contact.company', ({ companyName }) => companyName),
    { ...this.column('generic.email', ({ address }) => address?.email), link: 'Email' },
    {
      ...this.column('localAddressbook.contact.numbers', ({ address }) =>
        Address.numbers(address).join(', '),
      ),
      cell: ContactNumbersCellComponent,
    },
  ];

  constructor() {
    this.app.setTitle(titleKey, undefined, 'icon-laptop');
    effect((onCleanup) => {
      const [term, page] = [this.app.searchTerm(), this.page()];
      // An import or a connection that ends changes what there is.
      this.addressbooks();
      let stillWanted = true;
      onCleanup(() => {
        stillWanted = false;
      });
      untracked(() =>
        this.service.findByTextInImported(term, undefined, (page - 1) * pageSize, pageSize),
      ).then(
        (result) => {
          if (!stillWanted) return;
          this.result.set(result);
          this.failure.set(undefined);
        },
        (error) => stillWanted && this.failure.set(error),
      );
    });
  }

  private column(
    labelKey: string,
    value: (entry: AddressbookEntry) => string | undefined,
  ): TableColumn<AddressbookEntry> {
    const label = this.texts.getTranslation(labelKey);
    return { id: labelKey, label, value, text: (entry) => value(entry) ?? '' };
  }
}
