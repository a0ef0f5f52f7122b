import { type NumberContext, PhonenumberHelper } from '#foundation/contract/phone-numbers';
import { fold, searchable } from '#foundation/search';
import { Address, AddressbookEntry } from '../../contract/addressbooks';
import { matcherOf, normalizedNumbers } from '../matching';

/** What of a contact is needed to find it. */
export interface IndexedContact {
  readonly sortKey: string;
  readonly text: string;
  readonly numbers: readonly string[];
}

interface Entry extends IndexedContact {
  readonly id: number;
  /** The rows of the address books that hold it. */
  readonly books: readonly number[];
}

export function indexedOf(entry: AddressbookEntry): IndexedContact {
  const { lastName = '', firstName = '', companyName = '', address } = entry;
  return {
    sortKey: fold(`${lastName || firstName || companyName} ${firstName}`),
    text: AddressbookEntry.searchFields(entry).join('\n'),
    numbers: Address.numbers(address),
  };
}

/** Lies in memory, as on the disk the contacts can be encrypted. */
export class ContactIndex {
  private readonly stored: readonly Entry[];
  /** In the form in which they are compared. */
  private entries: readonly Entry[] = [];
  private byNumber: ReadonlyMap<string, readonly Entry[]> = new Map();
  private context: NumberContext = {};

  constructor(entries: readonly Entry[], context: NumberContext = {}) {
    this.stored = entries
      .map((entry) => ({ ...entry, text: searchable(entry.text) }))
      .sort((a, b) => (a.sortKey < b.sortKey ? -1 : a.sortKey > b.sortKey ? 1 : 0));
    this.setNumberContext(context);
  }

  /** Numbers are written as they are dialled in the contact's country, which is taken to be the user's. */
  setNumberContext(context: NumberContext): void {
    this.context = context;
    this.entries = this.stored.map((entry) => ({
      ...entry,
      numbers: normalizedNumbers(entry.numbers, context),
    }));
    const byNumber = new Map<string, Entry[]>();
    for (const entry of this.entries) {
      for (const number of entry.numbers) {
        const others = byNumber.get(number);
        if (others) others.push(entry);
        else byNumber.set(number, [entry]);
      }
    }
    this.byNumber = byNumber;
  }

  findNumber(number: string, books?: ReadonlySet<number>): number | undefined {
    const owners = this.byNumber.get(PhonenumberHelper.normalizeNumber(number, this.context) ?? '') ?? [];
    return owners.find((entry) => isIn(entry, books))?.id;
  }

  /** Sorted by name; without a text, all of them. */
  find(text = '', books?: ReadonlySet<number>): readonly number[] {
    const matches = matcherOf(text, this.context);
    return this.entries.filter((entry) => isIn(entry, books) && matches(entry)).map(({ id }) => id);
  }
}

const isIn = (entry: Entry, books: ReadonlySet<number> | undefined) =>
  !books || entry.books.some((book) => books.has(book));
