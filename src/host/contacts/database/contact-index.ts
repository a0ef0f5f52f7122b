import { type NumberContext, PhonenumberHelper } from '#foundation/contract/phone-numbers';
import { fold, wordsOf } from '#foundation/search';
import { Address, AddressbookEntry } from '../../contract/addressbooks';

/** What of a contact is needed to find it, in the form in which it is compared. */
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
    text: fold(AddressbookEntry.searchFields(entry).join('\n')),
    numbers: Address.numbers(address),
  };
}

/** Lies in memory, as on the disk the contacts can be encrypted. */
export class ContactIndex {
  private readonly entries: readonly Entry[];
  private byNumber: ReadonlyMap<string, readonly Entry[]> = new Map();

  constructor(entries: readonly Entry[], context: NumberContext = {}) {
    this.entries = entries.toSorted((a, b) => (a.sortKey < b.sortKey ? -1 : a.sortKey > b.sortKey ? 1 : 0));
    this.setNumberContext(context);
  }

  /** Numbers are written as they are dialled in the contact's country, which is taken to be the user's. */
  setNumberContext(context: NumberContext): void {
    const byNumber = new Map<string, Entry[]>();
    for (const entry of this.entries) {
      for (const written of entry.numbers) {
        const number = PhonenumberHelper.normalizeNumber(written, context);
        if (!number) continue;
        const others = byNumber.get(number);
        if (others) others.push(entry);
        else byNumber.set(number, [entry]);
      }
    }
    this.byNumber = byNumber;
    this.normalize = (number) => PhonenumberHelper.normalizeNumber(number, context);
  }

  findNumber(number: string, books?: ReadonlySet<number>): number | undefined {
    const owners = this.byNumber.get(this.normalize(number) ?? '') ?? [];
    return owners.find((entry) => isIn(entry, books))?.id;
  }

  /** Sorted by name; without a text, all of them. */
  find(text = '', books?: ReadonlySet<number>): readonly number[] {
    const words = wordsOf(text);
    return this.entries
      .filter((entry) => isIn(entry, books) && words.every((word) => entry.text.includes(word)))
      .map(({ id }) => id);
  }

  private normalize = (number: string) => PhonenumberHelper.normalizeNumber(number);
}

const isIn = (entry: Entry, books: ReadonlySet<number> | undefined) =>
  !books || entry.books.some((book) => books.has(book));
