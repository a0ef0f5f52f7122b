import { getLogger } from '#foundation/contract/logging';
import {
  type Addressbook,
  type AddressbookCapabilities,
  type AddressbookEntry,
  allContacts,
  type ProviderEntryFindResult,
} from '../../contract/addressbooks';
import type { GraphClient, GraphPage } from './graph-client';
import {
  entryFromOrgContact,
  entryFromPersonalContact,
  type OrgContact,
  orgContacts,
  type PersonalContact,
  personalContacts,
} from './graph-entries';

const log = getLogger('MsGraphApi');

/** So many requests Microsoft Graph takes at once. */
const maxRequestBatchSize = 20;
const shortestQuery = 3;

const paths = {
  personal: 'v1.0/me/contacts',
  folders: 'beta/me/contactFolders',
  folder: (id: string) => `v1.0/me/contactFolders/${encodeURIComponent(id)}/contacts`,
  org: 'v1.0/contacts',
  batch: 'v1.0/$batch',
};
/** Counting and searching the directory needs this. */
const eventual = { ConsistencyLevel: 'eventual' };

export interface GraphTexts {
  readonly globalAddressbookName: string;
  readonly personalAddressbookName: string;
  readonly orgAddressbookName: string;
}

interface ContactsPage {
  readonly result: ProviderEntryFindResult;
  readonly nextLink?: string;
}

interface BatchAnswer {
  readonly responses?: readonly {
    readonly id: string;
    readonly status: number;
    readonly headers?: Readonly<Record<string, string>>;
    readonly body?: unknown;
  }[];
}

/** The contacts of one account: the user's own, and those of the organisation. */
export class MsGraphApi {
  constructor(
    private readonly providerId: string,
    private readonly client: GraphClient,
    private readonly texts: () => GraphTexts,
  ) {}

  async queryAddressBooks(withOrg: boolean): Promise<Addressbook[]> {
    const [personal, org, folders] = await Promise.all([
      this.count(paths.personal),
      withOrg ? this.count(paths.org, eventual) : undefined,
      this.folders(),
    ]);
    const counts = await Promise.all(folders.map(({ id }) => this.count(paths.folder(id))));
    const { globalAddressbookName, personalAddressbookName, orgAddressbookName } = this.texts();
    const usable = { importAllowed: true, searchText: true };
    return [
      this.book(allContacts, globalAddressbookName, (personal ?? 0) + (org ?? 0)),
      this.book(personalContacts, personalAddressbookName, personal, allContacts),
      ...(withOrg ? [this.book(orgContacts, orgAddressbookName, org, allContacts, usable)] : []),
      ...folders.map(({ id, displayName }, index) =>
        this.book(id, displayName, counts[index], personalContacts, { ...usable, loadImages: true }),
      ),
    ];
  }

  async search(text: string, book: Addressbook | undefined, maxResults: number): Promise<ContactsPage> {
    // Quotes would end the search expression.
    const query = text.replaceAll(/["\\]/g, ' ').trim();
    if (query.length < shortestQuery || maxResults <= 0) return { result: this.result([], book) };
    if (book?.addressbookId === orgContacts) {
      const search = { $search: `"displayName:${query}"`, $top: maxResults };
      const page = await this.client.get<GraphPage<OrgContact>>(paths.org, search, eventual);
      if (Array.isArray(page.value)) return this.orgPage(page, book);
      log.w('Invalid organization contacts result:', page)();
      return { result: this.result([], book) };
    }
    return this.personalPage(
      this.client.get(pathOf(book), { $search: `"${query}"`, $top: maxResults }),
      book,
    );
  }

  /** The directory is read page by page, each of which names the next one. */
  async listOrg(book: Addressbook, pageSize: number, nextLink?: string): Promise<ContactsPage> {
    const page = nextLink
      ? this.client.get<GraphPage<OrgContact>>(nextLink)
      : this.client.get<GraphPage<OrgContact>>(paths.org, { $top: pageSize });
    return this.orgPage(await page, book);
  }

  listPersonal(book: Addressbook, firstIndex: number, pageSize: number): Promise<ContactsPage> {
    return this.personalPage(this.client.get(pathOf(book), { $skip: firstIndex, $top: pageSize }), book);
  }

  /**
   * After each batch, all contacts with the pictures so far; nobody has to wait for the last one, or go without
   * contacts because there are no pictures.
   */
  async *withPictures(result: ProviderEntryFindResult): AsyncGenerator<ProviderEntryFindResult> {
    const list = [...result.list];
    for (let start = 0; start < list.length; start += maxRequestBatchSize) {
      const requests = list.slice(start, start + maxRequestBatchSize).map(({ entryId }, index) => ({
        id: String(index),
        method: 'GET',
        url: `/me/contacts/${encodeURIComponent(entryId)}/photo/$value`,
      }));
      const answer = await this.client
        .post<BatchAnswer>(paths.batch, { requests })
        .catch((error: unknown) => {
          log.w('No pictures', error)();
          return undefined;
        });
      if (!answer) return;
      for (const { id, status, headers, body } of answer.responses ?? []) {
        const entry = list[start + Number(id)];
        if (status !== 200 || !entry || typeof body !== 'string') continue;
        list[start + Number(id)] = {
          ...entry,
          imageDataMimeType: headers?.['Content-Type'],
          imageDataBase64: body,
        };
      }
      yield { ...result, list: [...list], imagesLoaded: true };
    }
  }

  private orgPage(page: GraphPage<OrgContact>, book: Addressbook): ContactsPage {
    return this.pageOf(page, (contact) => entryFromOrgContact(this.providerId, contact), book);
  }

  private async personalPage(
    request: Promise<GraphPage<PersonalContact>>,
    book: Addressbook | undefined,
  ): Promise<ContactsPage> {
    return this.pageOf(await request, (contact) => entryFromPersonalContact(this.providerId, contact), book);
  }

  private pageOf<Contact>(
    answer: GraphPage<Contact>,
    entryOf: (contact: Contact) => AddressbookEntry,
    book: Addressbook | undefined,
  ): ContactsPage {
    if (!Array.isArray(answer.value)) throw new Error('Microsoft Graph answers without contacts');
    const nextLink = answer['@odata.nextLink'];
    const list = answer.value.filter((contact) => !!contact).map(entryOf);
    const result = this.result(list, book);
    return { result: { ...result, fullCount: answer['@odata.count'], haveMore: !!nextLink }, nextLink };
  }

  result(list: readonly AddressbookEntry[], book: Addressbook | undefined): ProviderEntryFindResult {
    return {
      providerId: this.providerId,
      list,
      queriedAddressbooks: book ? [book] : [],
      haveMore: false,
      imagesLoaded: false,
    };
  }

  private async folders(): Promise<{ readonly id: string; readonly displayName: string }[]> {
    const folders = [];
    for (let path: string | undefined = paths.folders; path; ) {
      const page: GraphPage<{ id: string; displayName: string }> = await this.client.get(path);
      if (!Array.isArray(page.value)) {
        throw new Error('Failed to fetch personal address books from Graph API');
      }
      folders.push(...page.value);
      path = page['@odata.nextLink'];
    }
    return folders;
  }

  private async count(path: string, headers?: Readonly<Record<string, string>>): Promise<number | undefined> {
    try {
      const page = await this.client.get<GraphPage<unknown>>(path, { $count: 'true', $top: 1 }, headers);
      return page['@odata.count'];
    } catch (error) {
      log.w('Failed to get the number of contacts', error)();
      return undefined;
    }
  }

  private book(
    addressbookId: string,
    name: string,
    numberOfContacts: number | undefined,
    parentAddressbookId?: string,
    capabilities: Partial<AddressbookCapabilities> = {},
  ): Addressbook {
    return {
      providerId: this.providerId,
      addressbookId,
      name,
      parentAddressbookId,
      containsSubAddressbookContacts: parentAddressbookId !== personalContacts,
      imagesImported: false,
      numberOfContacts,
      capabilities: {
        importAllowed: false,
        searchText: false,
        reverseLookup: false,
        loadImages: false,
        contactCount: 'Approximate',
        ...capabilities,
      },
    };
  }
}

/** All of the user's own contacts, unless it is one of their folders. */
const pathOf = (book: Addressbook | undefined) =>
  !book || [allContacts, personalContacts, orgContacts].includes(book.addressbookId)
    ? paths.personal
    : paths.folder(book.addressbookId);
