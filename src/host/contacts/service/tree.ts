import { getLogger } from '#foundation/contract/logging';
import {
  Addressbook,
  type AddressbookCapabilities,
  type AddressbookImportInfo,
  type AddressbookSettings,
  type AddressbookTreeNode,
  allContacts,
  databaseId,
  type ProviderAddressbooks,
  ProviderAddressbookTree,
} from '../../contract/addressbooks';

const log = getLogger('LocalAddressbookServiceImpl');
const { globalId, sourceId } = Addressbook;

export interface TreeInput {
  /** What each provider has listed, the database among them. */
  readonly found: ReadonlyMap<string, readonly Addressbook[]>;
  /** The global ids of those that are being imported, or will be. */
  readonly importing: ReadonlySet<string>;
  readonly settings: ReadonlyMap<string, AddressbookSettings>;
  readonly hasDatabase: boolean;
}

/** Address books that take part in something. */
class AddressbookList {
  private readonly ids: ReadonlySet<string>;

  constructor(readonly addressbooks: readonly Addressbook[]) {
    this.ids = new Set(addressbooks.map(globalId));
  }

  /** Those of the wanted ones that take part; all of them when none are named. */
  limit(wanted: readonly Addressbook[] | undefined): readonly Addressbook[] {
    return wanted ? wanted.filter((book) => this.ids.has(globalId(book))) : this.addressbooks;
  }
}

export interface AddressbookForest {
  readonly trees: readonly ProviderAddressbookTree[];
  /** By global id. */
  readonly nodes: ReadonlyMap<string, AddressbookTreeNode>;
  readonly forTextSearch: AddressbookList;
  readonly forNumberSearch: AddressbookList;
  readonly forImport: AddressbookList;
  readonly withoutProvider: readonly ProviderAddressbooks[];
}

export const emptyForest: AddressbookForest = {
  trees: [],
  nodes: new Map(),
  forTextSearch: new AddressbookList([]),
  forNumberSearch: new AddressbookList([]),
  forImport: new AddressbookList([]),
  withoutProvider: [],
};

/** Puts together what the providers have, what was imported of it, and what the user wants of it. */
export function buildForest(input: TreeInput): AddressbookForest {
  const imported = input.found.get(databaseId) ?? [];
  const infos = importInfos(imported, input.importing);
  const trees = [...input.found]
    .filter(([providerId]) => providerId !== databaseId)
    .map(([providerId, list]) => ({
      providerId,
      addressbooks: buildTree(list, (book) => describe(book, infos, input)),
    }))
    .sort((a, b) => a.providerId.localeCompare(b.providerId));
  const nodes = new Map(
    trees
      .flatMap((tree) => ProviderAddressbookTree.flattened(tree))
      .map(({ node }) => [globalId(node.addressbook), node]),
  );
  const listOf = (takesPart: (node: AddressbookTreeNode) => boolean | undefined) =>
    new AddressbookList([...nodes.values()].filter(takesPart).map(({ addressbook }) => addressbook));
  return {
    trees,
    nodes,
    forTextSearch: listOf(({ settings }) => settings.useForSearch),
    forNumberSearch: listOf(({ settings }) => settings.useForReverseLookup),
    forImport: listOf(() => true),
    withoutProvider: byProvider(imported.filter((book) => !nodes.has(globalId(book)))),
  };
}

/** In the order in which the providers appear first. */
export function byProvider(books: readonly Addressbook[]): ProviderAddressbooks[] {
  return Array.from(Map.groupBy(books, sourceId), ([providerId, addressbooks]) => ({
    providerId,
    addressbooks,
  }));
}

function importInfos(
  imported: readonly Addressbook[],
  importing: ReadonlySet<string>,
): Map<string, AddressbookImportInfo> {
  const infos = new Map<string, AddressbookImportInfo>();
  for (const id of importing) infos.set(id, { importing: true, imagesImported: false });
  for (const book of imported) {
    const { lastImportTimestamp, imagesImported, numberOfContacts } = book;
    const id = globalId(book);
    infos.set(id, { importing: importing.has(id), lastImportTimestamp, imagesImported, numberOfContacts });
  }
  return infos;
}

type Described = Omit<AddressbookTreeNode, 'sub'>;

function describe(
  book: Addressbook,
  infos: ReadonlyMap<string, AddressbookImportInfo>,
  { hasDatabase, settings }: TreeInput,
): Described {
  const ofBook = infos.get(globalId(book));
  const ofAll = infos.get(`${allContacts}@${sourceId(book)}`);
  // Once everything has been imported, that holds for each of its parts.
  const covered = !!ofAll?.lastImportTimestamp;
  const importInfo = covered ? { ...ofAll, numberOfContacts: ofBook?.numberOfContacts } : ofBook;
  const own = book.capabilities;
  const lastImportTimestamp = importInfo?.lastImportTimestamp;
  const capabilities: AddressbookCapabilities =
    hasDatabase && lastImportTimestamp
      ? {
          importAllowed: !covered || book.addressbookId === allContacts,
          searchText: true,
          reverseLookup: true,
          loadImages: own.loadImages && importInfo.imagesImported,
          contactCount: own.contactCount,
        }
      : { ...own, importAllowed: hasDatabase && own.importAllowed };
  return {
    addressbook: {
      ...book,
      lastImportTimestamp: lastImportTimestamp ?? book.lastImportTimestamp,
      numberOfContacts: ofBook?.numberOfContacts ?? book.numberOfContacts,
    },
    capabilities,
    settings: effectiveSettings(settings.get(globalId(book)), capabilities),
    importInfo,
  };
}

function effectiveSettings(
  stored: AddressbookSettings | undefined,
  { importAllowed, reverseLookup, searchText, loadImages }: AddressbookCapabilities,
): AddressbookSettings {
  return {
    importInterval: (importAllowed && stored?.importInterval) || 'None',
    useForReverseLookup: reverseLookup && (stored?.useForReverseLookup ?? true),
    useForSearch: searchText && (stored?.useForSearch ?? true),
    loadImages: loadImages && (stored?.loadImages ?? true),
  };
}

/** Providers list their address books in any order. */
function buildTree(
  books: readonly Addressbook[],
  describeBook: (book: Addressbook) => Described,
): AddressbookTreeNode[] {
  const placed = new Set<Addressbook>();
  const below = (parentId: string | undefined): AddressbookTreeNode[] =>
    books
      .filter((book) => (book.parentAddressbookId || undefined) === parentId && !placed.has(book))
      .sort((a, b) => a.name.localeCompare(b.name))
      .map((book) => {
        placed.add(book);
        return { ...describeBook(book), sub: below(book.addressbookId) };
      });
  const roots = below(undefined);
  const missingParentId = books.filter((book) => !placed.has(book));
  if (missingParentId.length) {
    log.e('Addressbooks with a non-existing parentAddressbookId exist!', { missingParentId })();
  }
  return roots;
}
