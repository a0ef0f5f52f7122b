import { randomBytes } from 'node:crypto';
import { DatabaseSync, type SQLInputValue, type StatementSync } from 'node:sqlite';
import type { NumberContext } from '#foundation/contract/phone-numbers';
import {
  Addressbook,
  type AddressbookEntry,
  allContacts,
  databaseId,
  type ProviderAddressbookFindResult,
  type ProviderEntryFindResult,
} from '../../contract/addressbooks';
import { type FindSettingsByAddressbook, isLoadImages } from '../service/provider';
import { ContactIndex, type IndexedContact, indexedOf } from './contact-index';
import { createSeal, type Seal } from './seal';

const { globalId, sourceId } = Addressbook;

/** Raised when the tables change; what was imported then comes again with the next import. */
const version = 1;

const tables = `
  CREATE TABLE about (salt BLOB NOT NULL, proof BLOB NOT NULL);
  CREATE TABLE book (
    id INTEGER PRIMARY KEY, provider TEXT NOT NULL, addressbook TEXT NOT NULL, sealed BLOB, imported INTEGER,
    UNIQUE (provider, addressbook)
  );
  CREATE TABLE contact (
    id INTEGER PRIMARY KEY, provider TEXT NOT NULL, entry TEXT NOT NULL, indexed BLOB NOT NULL, sealed BLOB NOT NULL,
    UNIQUE (provider, entry)
  );
  CREATE TABLE member (
    contact INTEGER NOT NULL REFERENCES contact ON DELETE CASCADE,
    book INTEGER NOT NULL REFERENCES book ON DELETE CASCADE,
    run TEXT NOT NULL,
    PRIMARY KEY (contact, book)
  ) WITHOUT ROWID;
  CREATE INDEX member_book ON member (book);
  PRAGMA user_version = ${version};`;

interface ContactRow {
  readonly id: number;
  readonly indexed: Uint8Array;
  readonly books: string;
}

interface BookRow {
  readonly id: number;
  readonly provider: string;
  readonly addressbook: string;
  readonly sealed: Uint8Array | null;
  readonly imported: number | null;
  readonly contacts: number;
}

/** The imported contacts of one user. */
export class ContactDatabase {
  private readonly database: DatabaseSync;
  private readonly seal: Seal;
  /** Of what complete imports have brought. */
  private index = new ContactIndex([]);
  private context: NumberContext = {};
  private readonly statements = new Map<string, StatementSync>();

  constructor(path: string, userKey: string | undefined) {
    this.database = new DatabaseSync(path);
    this.database.exec('PRAGMA foreign_keys = ON; PRAGMA journal_mode = WAL; PRAGMA secure_delete = ON;');
    if (this.one<{ user_version: number }>('PRAGMA user_version')?.user_version !== version)
      this.create(userKey);
    const { salt, proof } = this.one<{ salt: Uint8Array; proof: Uint8Array }>(
      'SELECT salt, proof FROM about',
    )!;
    this.seal = createSeal(userKey, salt);
    this.seal.open(proof); // fails with another key
    // What an import has left that never came to its end.
    this.run(
      `DELETE FROM contact WHERE id NOT IN
       (SELECT contact FROM member JOIN book ON book.id = member.book WHERE imported IS NOT NULL)`,
    );
    this.loadIndex();
  }

  /** Shows once `cleanupAddressbook` has ended the import. */
  storeContacts(
    books: readonly Addressbook[],
    run: string,
    imagesImported: boolean,
    entries: readonly AddressbookEntry[],
  ): void {
    this.atOnce(() => {
      const rows = books.map((book) => ({ book, id: this.storeBook({ ...book, imagesImported }) }));
      for (const entry of entries) {
        const own = rows.filter(({ book }) => holds(book, entry)).map(({ id }) => id);
        // An import of everything says of each contact where it belongs.
        const more = books.some(isAll) ? entry.addressbookIds : [];
        const provider = sourceId(books[0]!);
        this.storeContact(entry, run, [...own, ...more.map((id) => this.bookId(provider, id))]);
      }
    });
  }

  cleanupAddressbook(books: readonly Addressbook[], run: string, now = Date.now()): void {
    this.atOnce(() => {
      for (const id of this.rowsOf(books))
        this.run('DELETE FROM member WHERE book = ? AND run <> ?', id, run);
      for (const book of books) {
        this.run(
          'UPDATE book SET imported = ?, sealed = coalesce(sealed, ?) WHERE id = ?',
          now,
          this.seal.close(book),
          this.bookId(sourceId(book), book.addressbookId),
        );
      }
      this.dropLostContacts();
    });
    this.loadIndex();
  }

  deleteAddressbooks(books: readonly Addressbook[], recursive: boolean): void {
    const { list } = this.findAddressbooks();
    const below = (parent: Addressbook): Addressbook[] =>
      list.filter(
        (book) => sourceId(book) === sourceId(parent) && book.parentAddressbookId === parent.addressbookId,
      );
    const doomed = new Map<string, Addressbook>();
    for (const queue = [...books]; queue.length; ) {
      const book = queue.pop()!;
      if (doomed.has(globalId(book))) continue;
      doomed.set(globalId(book), book);
      if (recursive) queue.push(...below(book));
    }
    this.atOnce(() => {
      for (const id of this.rowsOf([...doomed.values()])) this.run('DELETE FROM book WHERE id = ?', id);
      this.dropLostContacts();
    });
    this.loadIndex();
  }

  findAddressbooks(): ProviderAddressbookFindResult {
    const rows = this.all<BookRow>(
      `SELECT *, (SELECT count(*) FROM member WHERE book = book.id) AS contacts FROM book
       WHERE imported IS NOT NULL AND sealed IS NOT NULL`,
    );
    const list = rows.map(
      ({ provider, sealed, imported, contacts }): Addressbook => ({
        ...this.seal.open<Addressbook>(sealed!),
        providerId: databaseId,
        cachedFromProviderId: provider,
        lastImportTimestamp: imported!,
        numberOfContacts: contacts,
      }),
    );
    return { providerId: databaseId, list };
  }

  findByText(
    text: string | undefined,
    books: readonly Addressbook[] | undefined,
    firstIndex: number,
    pageSize: number,
    settings: FindSettingsByAddressbook,
  ): ProviderEntryFindResult {
    const ids = this.index.find(text, books && new Set(this.rowsOf(books)));
    const page = ids.slice(firstIndex, firstIndex + pageSize);
    return {
      providerId: databaseId,
      list: page.map((id) => this.load(id, settings)),
      queriedAddressbooks: books ?? [],
      fullCount: ids.length,
      haveMore: ids.length > firstIndex + pageSize,
      imagesLoaded: true,
    };
  }

  findByNumber(
    number: string,
    books: readonly Addressbook[] | undefined,
    settings: FindSettingsByAddressbook,
  ): AddressbookEntry | undefined {
    const id = this.index.findNumber(number, books && new Set(this.rowsOf(books)));
    return id === undefined ? undefined : this.load(id, settings);
  }

  updateNumberContext(context: NumberContext): void {
    this.context = context;
    this.index.setNumberContext(context);
  }

  close(): void {
    this.database.close();
  }

  private create(userKey: string | undefined): void {
    const old = this.all<{ name: string }>(
      `SELECT name FROM sqlite_schema WHERE type = 'table' AND name IN ('member', 'contact', 'book', 'about')`,
    );
    for (const { name } of old) this.database.exec(`DROP TABLE ${name}`);
    this.database.exec(tables);
    const salt = randomBytes(16);
    this.run('INSERT INTO about (salt, proof) VALUES (?, ?)', salt, createSeal(userKey, salt).close('ours'));
  }

  private loadIndex(): void {
    const rows = this.all<ContactRow>(
      `SELECT contact.id, contact.indexed, json_group_array(member.book) AS books
       FROM contact JOIN member ON member.contact = contact.id JOIN book ON book.id = member.book
       GROUP BY contact.id HAVING max(book.imported) IS NOT NULL`,
    );
    this.index = new ContactIndex(
      rows.map(({ id, indexed, books }) => ({
        ...this.seal.open<IndexedContact>(indexed),
        id,
        books: JSON.parse(books) as number[],
      })),
      this.context,
    );
  }

  private load(id: number, settings: FindSettingsByAddressbook): AddressbookEntry {
    const { sealed } = this.one<{ sealed: Uint8Array }>('SELECT sealed FROM contact WHERE id = ?', id)!;
    const entry = this.seal.open<AddressbookEntry>(sealed);
    if (isLoadImages(settings, entry.addressbookIds, entry.providerId)) return entry;
    return { ...entry, imageDataBase64: undefined, imageDataMimeType: undefined, thumbnailUrl: undefined };
  }

  private storeContact(entry: AddressbookEntry, run: string, books: readonly number[]): void {
    const { id } = this.one<{ id: number }>(
      `INSERT INTO contact (provider, entry, indexed, sealed) VALUES (?, ?, ?, ?)
       ON CONFLICT DO UPDATE SET indexed = excluded.indexed, sealed = excluded.sealed RETURNING id`,
      entry.providerId,
      entry.entryId,
      this.seal.close(indexedOf(entry)),
      this.seal.close(entry),
    )!;
    for (const book of books) {
      this.run('INSERT OR REPLACE INTO member (contact, book, run) VALUES (?, ?, ?)', id, book, run);
    }
  }

  private dropLostContacts(): void {
    this.run('DELETE FROM contact WHERE id NOT IN (SELECT contact FROM member)');
  }

  /** Everything a provider has also stands for each of its address books. */
  private rowsOf(books: readonly Addressbook[]): number[] {
    return books.flatMap((book) => {
      const rows = isAll(book)
        ? this.all<{ id: number }>('SELECT id FROM book WHERE provider = ?', sourceId(book))
        : this.all<{ id: number }>(
            'SELECT id FROM book WHERE provider = ? AND addressbook = ?',
            sourceId(book),
            book.addressbookId,
          );
      return rows.map(({ id }) => id);
    });
  }

  private storeBook(book: Addressbook): number {
    const id = this.bookId(sourceId(book), book.addressbookId);
    this.run('UPDATE book SET sealed = ? WHERE id = ?', this.seal.close(book), id);
    return id;
  }

  private bookId(provider: string, addressbook: string): number {
    this.run('INSERT OR IGNORE INTO book (provider, addressbook) VALUES (?, ?)', provider, addressbook);
    return this.one<{ id: number }>(
      'SELECT id FROM book WHERE provider = ? AND addressbook = ?',
      provider,
      addressbook,
    )!.id;
  }

  private atOnce(change: () => void): void {
    this.database.exec('BEGIN');
    try {
      change();
      this.database.exec('COMMIT');
    } catch (error) {
      // On a full disk, the database has taken it back by itself.
      if (this.database.isTransaction) this.database.exec('ROLLBACK');
      throw error;
    }
  }

  private one<Row>(sql: string, ...values: SQLInputValue[]): Row | undefined {
    return this.prepare(sql).get(...values) as Row | undefined;
  }

  private all<Row>(sql: string, ...values: SQLInputValue[]): Row[] {
    return this.prepare(sql).all(...values) as Row[];
  }

  private run(sql: string, ...values: SQLInputValue[]): void {
    this.prepare(sql).run(...values);
  }

  private prepare(sql: string): StatementSync {
    const statement = this.statements.get(sql) ?? this.database.prepare(sql);
    this.statements.set(sql, statement);
    return statement;
  }
}

const isAll = ({ addressbookId }: Addressbook) => addressbookId === allContacts;

const holds = (book: Addressbook, { addressbookIds }: AddressbookEntry) =>
  isAll(book) || !addressbookIds.length || addressbookIds.includes(book.addressbookId);
