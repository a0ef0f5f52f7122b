import { lastValueFrom } from 'rxjs';
import type { Clock } from '#foundation/clock';
import { EqualityHelper } from '#foundation/contract/equality';
import { DataEventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import {
  Addressbook,
  type AddressbookSettings,
  type ImportInterval,
  type ImportProgress,
} from '../../contract/addressbooks';
import type { ContactFinder, ContactSources } from './find';
import type { AddressbookDatabaseProvider } from './provider';
import { byProvider } from './tree';

const log = getLogger('LocalAddressbookServiceImpl');
const { globalId, sourceId } = Addressbook;

const intervalMsecs: Readonly<Record<Exclude<ImportInterval, 'None'>, number>> = {
  Minutely: 60_000,
  Hourly: 3_600_000,
  Daily: 86_400_000,
  Weekly: 604_800_000,
};
/** An import that began a moment later than the last one is on time. */
const toleranceMsecs = 10_000;
const usualPageSize = 100;

interface ImportQueueEntry {
  readonly queueId: number;
  readonly providerId: string;
  readonly addressbookIds: ReadonlySet<string>;
}

export interface ImportSurroundings extends ContactSources {
  readonly clock: Clock;
  readonly finder: ContactFinder;
  database(): AddressbookDatabaseProvider | undefined;
  /** What is being imported has changed. */
  changed(): void;
  rescan(): Promise<void>;
  storedSettings(addressbook: Addressbook): AddressbookSettings | undefined;
  updateSettings(addressbook: Addressbook, change: AddressbookSettings): Promise<void>;
}

function isDue(book: Addressbook, interval: ImportInterval | undefined, now: number): boolean {
  if (!interval || interval === 'None') return false;
  return (book.lastImportTimestamp ?? 0) <= now - intervalMsecs[interval] + toleranceMsecs;
}

/** Copies address books into the database, one provider after the other. */
export class ImportQueue {
  readonly importQueue = new DataEventDispatcher<readonly Addressbook[]>([]);
  readonly currentImport = new DataEventDispatcher<ImportProgress | undefined>(undefined);

  private readonly queue: ImportQueueEntry[] = [];
  private readonly chain = PromiseHelper.serialize();
  private lastQueueId = 9;
  /** Whatever was queued up to this id is cancelled. */
  private cancelMark = 0;

  constructor(private readonly around: ImportSurroundings) {}

  /** The global ids of what is being imported or waits for it. */
  get importing(): ReadonlySet<string> {
    const { status, currentAddressbooks = [] } = this.currentImport.value ?? {};
    return new Set([
      ...this.queue.flatMap(({ providerId, addressbookIds }) =>
        [...addressbookIds].map((id) => `${id}@${providerId}`),
      ),
      ...(status === 'Running' ? currentAddressbooks.map(globalId) : []),
    ]);
  }

  add(wanted: readonly Addressbook[]): void {
    const books = this.around.forest().forImport.limit(wanted);
    if (!books.length) return;
    if (!this.around.database()) throw new Error('no local database');
    for (const { providerId, addressbooks } of byProvider(books)) {
      const addressbookIds = new Set(addressbooks.map(({ addressbookId }) => addressbookId));
      this.queue.push({ queueId: ++this.lastQueueId, providerId, addressbookIds });
    }
    this.queueChanged();
    log.reason(
      'Import of addressbooks',
      this.chain.invoke(() => this.run()),
    )();
  }

  cancelAll(): void {
    this.cancelMark = this.lastQueueId;
    this.queue.length = 0;
    this.queueChanged();
  }

  addDue(): void {
    const { importing } = this;
    const due = this.around
      .forest()
      .forImport.addressbooks.filter(
        (book) =>
          book.capabilities.importAllowed &&
          this.canRead(sourceId(book)) &&
          !importing.has(globalId(book)) &&
          isDue(book, this.around.storedSettings(book)?.importInterval, this.around.clock.now()),
      );
    if (!due.length || !this.around.database()) return;
    log.i(
      `scheduled import of addressbooks ${due.map((book) => `${book.name} (${globalId(book)})`).join(', ')}`,
    )();
    this.add(due);
  }

  /** Until the user has logged in there again, each attempt would fail. */
  private canRead(providerId: string): boolean {
    const ready = this.around.sources().get(providerId)?.readyToUse.value;
    return !!ready?.readyForListAddressbooks && !ready.requiresAuth;
  }

  private async run(): Promise<void> {
    for (let entry = this.queue.pop(); entry; entry = this.queue.pop()) {
      const { queueId, providerId, addressbookIds } = entry;
      this.queueChanged();
      const books = this.around
        .forest()
        .forImport.addressbooks.filter(
          (book) => sourceId(book) === providerId && addressbookIds.has(book.addressbookId),
        );
      if (!books.length) continue;
      await this.importBooks(providerId, books, () => queueId <= this.cancelMark).catch((error) => {
        this.cancelAll();
        log.w(`Import ${providerId} with addressbooks ${[...addressbookIds]} failed with error`, error)();
        const failure = error instanceof Error ? error.message : String(error);
        this.tell({ ...this.currentImport.value!, status: 'Failed', currentAddressbooks: books, failure });
      });
      await this.around.rescan();
    }
  }

  private async importBooks(
    providerId: string,
    books: readonly Addressbook[],
    isCancelled: () => boolean,
  ): Promise<void> {
    const { clock } = this.around;
    const sum = (counts: readonly (number | undefined)[]) =>
      counts.reduce<number>((all, count) => all + (count ?? 0), 0);
    let progress: ImportProgress = {
      status: 'Running',
      currentAddressbooks: books,
      completedAddressbooks: 0,
      entriesInCompletedAddressbooks: 0,
      importedInThisAddressbook: 0,
      estimatedEntries: sum(books.map(({ numberOfContacts }) => numberOfContacts)),
      addressbookCount: books.length,
    };
    const tell = (change: Partial<ImportProgress> = {}) => {
      progress = { ...progress, ...change };
      this.tell(isCancelled() ? { ...progress, status: 'Cancelled' } : progress);
    };
    tell();

    const source = this.around.sources().get(providerId);
    const database = this.around.database();
    if (!source) throw new Error(`${providerId} is not connected any more`);
    if (!database) throw new Error('no database');
    const { listAllSupport, maxPageSize } = source.readyToUse.value?.providerCapabilities ?? {};
    const before = this.importedOf(providerId);
    if (listAllSupport) {
      const loops = listAllSupport === 'ArbitraryAddressbooks' ? [books] : books.map((book) => [book]);
      const importRun = String(clock.now());
      for (const loop of loops) {
        let imported = 0;
        const page = { pageSize: maxPageSize || usualPageSize, countAll: false };
        for (let firstIndex = 0, more = true; more && !isCancelled(); firstIndex += page.pageSize) {
          const found = await lastValueFrom(
            this.around.finder.findByText(undefined, loop, { ...page, firstIndex }, true),
          );
          if (isCancelled()) break;
          const queried = found.queriedAddressbooks.length ? found.queriedAddressbooks : loop;
          await database.storeContacts(queried, importRun, found.imagesLoaded, found.list);
          imported += found.list.length;
          tell({ importedInThisAddressbook: imported });
          more = found.haveMore;
        }
        if (isCancelled()) return tell();
        // Only a complete listing tells which contacts are gone.
        await database.cleanupAddressbook(loop, importRun);
        tell({
          completedAddressbooks: progress.completedAddressbooks + loop.length,
          entriesInCompletedAddressbooks: progress.entriesInCompletedAddressbooks + imported,
          importedInThisAddressbook: 0,
        });
      }
      await this.around.rescan();
      await this.useImported(providerId, before);
    }
    tell({ status: 'Done' });
  }

  /** With the first import, the user has chosen which of the provider's address books count. */
  private async useImported(providerId: string, before: ReadonlySet<string>): Promise<void> {
    for (const [id, { addressbook, importInfo }] of this.nodesOf(providerId)) {
      if (importInfo?.lastImportTimestamp) {
        if (before.has(id)) continue;
        await this.around.updateSettings(addressbook, { useForReverseLookup: true, useForSearch: true });
      } else if (!before.size) {
        await this.around.updateSettings(addressbook, { useForReverseLookup: false, useForSearch: false });
      }
    }
  }

  private nodesOf(providerId: string) {
    return [...this.around.forest().nodes].filter(
      ([, { addressbook }]) => sourceId(addressbook) === providerId,
    );
  }

  private importedOf(providerId: string): ReadonlySet<string> {
    const imported = this.nodesOf(providerId).filter(([, node]) => node.importInfo?.lastImportTimestamp);
    return new Set(imported.map(([id]) => id));
  }

  private tell(progress: ImportProgress): void {
    if (EqualityHelper.equals(progress, this.currentImport.value)) return;
    this.currentImport.trigger(progress);
    this.around.changed();
  }

  private queueChanged(): void {
    const { forImport } = this.around.forest();
    this.importQueue.triggerIfChanged(
      this.queue.flatMap(({ providerId, addressbookIds }) =>
        forImport.addressbooks.filter(
          (book) => sourceId(book) === providerId && addressbookIds.has(book.addressbookId),
        ),
      ),
    );
    this.around.changed();
  }
}
