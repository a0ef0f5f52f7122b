import { catchError, EMPTY, lastValueFrom, map, merge, type Observable } from 'rxjs';
import {
  Addressbook,
  AddressbookEntry,
  type AddressbookQuerySupport,
  allContacts,
  databaseId,
  type ProviderCapabilities,
  type ProviderEntryFindResult,
} from '../../contract/addressbooks';
import { askAll, firstAnswer } from './fan-out';
import type { ContactSource, FindSettingsByAddressbook } from './provider';
import type { AddressbookForest } from './tree';

/** What the finder sees of the service around it. */
export interface ContactSources {
  /** The database first. */
  sources(): ReadonlyMap<string, ContactSource>;
  forest(): AddressbookForest;
}

export interface Page {
  readonly firstIndex: number;
  readonly pageSize: number;
  readonly countAll: boolean;
}

interface Question {
  readonly source: ContactSource;
  /** Absent: everything the source has. */
  readonly addressbooks?: readonly Addressbook[];
  readonly settings: FindSettingsByAddressbook;
}

type Kind = Exclude<keyof ProviderCapabilities, 'maxPageSize'>;

const { globalId, sourceId } = Addressbook;

const emptyResult = (providerId: string): ProviderEntryFindResult => ({
  providerId,
  list: [],
  queriedAddressbooks: [],
  fullCount: 0,
  haveMore: false,
  imagesLoaded: false,
});

/** Asks each source for its share of the address books, in the way in which it can be asked. */
export class ContactFinder {
  constructor(private readonly around: ContactSources) {}

  /** Without a text, all entries are listed. */
  findByText(
    text: string | undefined,
    addressbooks: readonly Addressbook[],
    page: Page,
    noCache = false,
  ): Observable<ProviderEntryFindResult> {
    const questions = this.questions(text ? 'textSearchSupport' : 'listAllSupport', addressbooks, noCache);
    return askAll(questions, ({ source, addressbooks, settings }, id) => {
      const ask = (books: readonly Addressbook[] | undefined) =>
        source.findByText(text, books, page.firstIndex, page.pageSize, page.countAll, settings);
      const support = source.readyToUse.value?.providerCapabilities;
      const takesMany =
        (text ? support?.textSearchSupport : support?.listAllSupport) === 'ArbitraryAddressbooks';
      if (takesMany || !addressbooks || addressbooks.length < 2) return ask(addressbooks);
      return combineParts(
        id,
        page.pageSize,
        addressbooks.map((book) => ask([book])),
      );
    });
  }

  async findInImported(
    text: string,
    addressbooks: readonly Addressbook[],
    page: Page,
  ): Promise<ProviderEntryFindResult> {
    const imported = addressbooks.filter((book) => this.isImported(book));
    return lastValueFrom(withNames(this.findByText(text, imported, page)), {
      defaultValue: emptyResult(databaseId),
    });
  }

  findByNumber(number: string, addressbooks: readonly Addressbook[]): Promise<AddressbookEntry | undefined> {
    const questions = [...this.questions('numberSearchSupport', addressbooks, false).values()];
    return firstAnswer(
      questions.map(({ source, addressbooks, settings }) =>
        source.findByNumber(number, addressbooks, settings),
      ),
    );
  }

  private questions(
    kind: Kind,
    addressbooks: readonly Addressbook[],
    noCache: boolean,
  ): ReadonlyMap<string, Question> {
    const shares = Map.groupBy(addressbooks, (book) =>
      !noCache && this.isImported(book) ? databaseId : sourceId(book),
    );
    const questions = new Map<string, Question>();
    for (const [id, source] of this.around.sources()) {
      const share = shares.get(id);
      // The user knows already, and would hear it again with each letter of a search.
      if (source.readyToUse.value?.requiresAuth) continue;
      const scope = share && scopeOf(id, share, source.readyToUse.value?.providerCapabilities[kind]);
      if (scope) questions.set(id, { source, ...scope, settings: this.settingsOf(share) });
    }
    return questions;
  }

  private isImported(book: Addressbook): boolean {
    return (
      this.around.sources().has(databaseId) &&
      !!this.around.forest().nodes.get(globalId(book))?.importInfo?.lastImportTimestamp
    );
  }

  private settingsOf(addressbooks: readonly Addressbook[]): FindSettingsByAddressbook {
    const { nodes } = this.around.forest();
    return new Map(
      addressbooks.map((book) => [
        globalId(book),
        { loadImages: nodes.get(globalId(book))?.settings.loadImages },
      ]),
    );
  }
}

/** Nothing, when the source cannot be asked for these address books. */
function scopeOf(
  id: string,
  addressbooks: readonly Addressbook[],
  support: AddressbookQuerySupport | undefined,
): Pick<Question, 'addressbooks'> | undefined {
  if (!support) return undefined;
  // It holds contacts of several providers, so that "all" of one of them is not everything it has.
  if (id === databaseId) return { addressbooks };
  const all = addressbooks.some(({ addressbookId }) => addressbookId === allContacts);
  if (support === 'NoAddressbookQuery') return all ? {} : undefined;
  if (support === 'OneAddressbook') return all || addressbooks.length !== 1 ? undefined : { addressbooks };
  return all ? {} : { addressbooks };
}

/** For views, which have nothing to show of the others. */
export const withNames = (results: Observable<ProviderEntryFindResult>) =>
  results.pipe(map((result) => ({ ...result, list: result.list.filter(AddressbookEntry.hasName) })));

/** One result for a source that was asked for each address book by itself; what fails is left out. */
function combineParts(
  providerId: string,
  pageSize: number,
  parts: readonly Observable<ProviderEntryFindResult>[],
): Observable<ProviderEntryFindResult> {
  const latest = new Map<number, ProviderEntryFindResult>();
  return merge(
    ...parts.map((part, index) =>
      part.pipe(
        map((result) => {
          latest.set(index, result);
          return combined(providerId, pageSize, [...latest.values()]);
        }),
        catchError(() => EMPTY),
      ),
    ),
  );
}

function combined(
  providerId: string,
  pageSize: number,
  results: readonly ProviderEntryFindResult[],
): ProviderEntryFindResult {
  const list = distinct(
    results.flatMap((result) => result.list),
    ({ entryId }) => entryId,
  );
  const counts = results.flatMap(({ fullCount }) => fullCount || []);
  const sum = counts.reduce((all, count) => all + count, 0);
  // A contact can stand in several address books, which shows as long as all of them are here.
  const fullCount = sum < pageSize ? list.length : sum;
  return {
    providerId,
    list,
    queriedAddressbooks: distinct(
      results.flatMap((result) => result.queriedAddressbooks),
      ({ addressbookId }) => addressbookId,
    ),
    fullCount: counts.length ? fullCount : undefined,
    haveMore: results.some(({ haveMore }) => haveMore),
    imagesLoaded: results.some(({ imagesLoaded }) => imagesLoaded),
  };
}

/** The later one counts, in the place of the first. */
const distinct = <T>(items: readonly T[], idOf: (item: T) => string): T[] => [
  ...new Map(items.map((item) => [idOf(item), item])).values(),
];
