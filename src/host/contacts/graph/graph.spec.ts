import { lastValueFrom, toArray } from 'rxjs';
import { expect, it, vi } from 'vitest';
import type { ProviderConfig } from '../../contract/local-addressbook-service';
import type { LocalAddressbookProvider } from '../service/provider';
import { testBook } from '../testing';
import { MsGraphAddressbookDriver } from './graph-driver';
import type { ConfigCachePlugin } from './token-cache';

const orgContact = {
  id: 'o1',
  companyName: null,
  givenName: 'Ida',
  surname: 'Holm',
  mail: '/o=internal/cn=ida',
};
const ownContact = {
  id: 'c1',
  surname: 'Berg',
  parentFolderId: 'f/1',
  businessPhones: ['', '0221 1'],
  emailAddresses: [{ address: 'berg@example.org' }],
};

/** What Microsoft's server answers, by the beginning of the address. */
const usualAnswers: Record<string, object> = {
  '/v1.0/me/contacts?%24count': { '@odata.count': 3 },
  '/v1.0/contacts?%24count': { '@odata.count': 4 },
  '/beta/me/contactFolders': { value: [{ id: 'f/1', displayName: 'Friends' }] },
  '/v1.0/contacts?%24search': { value: [orgContact], '@odata.count': 1 },
  '/v1.0/contacts?%24top': {
    value: [orgContact],
    '@odata.nextLink': 'https://graph.microsoft.com/v1.0/next',
  },
  '/v1.0/next': { value: [{ ...orgContact, id: 'o2' }] },
  '/v1.0/me/contactFolders/f%2F1/contacts?%24search': { value: [ownContact] },
  '/v1.0/%24batch': {
    responses: [{ id: '0', status: 200, headers: { 'Content-Type': 'image/png' }, body: 'cGlj' }],
  },
};

interface Account {
  readonly known?: string;
  readonly logIn?: () => Promise<string>;
  readonly config?: ProviderConfig;
  readonly answers?: Record<string, object>;
}

async function connect(account: Account, interactive = true) {
  const { known, logIn = async () => 'Anna', config = {}, answers = usualAnswers } = account;
  const requests: string[] = [];
  const stored: ProviderConfig[] = [];
  let tokens: ConfigCachePlugin | undefined;
  const fetch = vi.fn(async (address: string | URL | Request, init?: RequestInit) => {
    const { pathname, search } = new URL(String(address));
    requests.push(pathname + search);
    expect(new Headers(init?.headers).get('Authorization')).toBe('Bearer token');
    const found = Object.keys(answers).find((start) =>
      (pathname.replace('$', '%24') + search).startsWith(start),
    );
    return found ? Response.json(answers[found]) : new Response('', { status: 404 });
  });
  const driver = new MsGraphAddressbookDriver('MsGraph', {
    orgContacts: true,
    texts: () => ({
      globalAddressbookName: 'All',
      personalAddressbookName: 'Mine',
      orgAddressbookName: 'Company',
    }),
    clock: { now: () => 0, after: () => () => {} },
    createSignIn: (cache) => {
      tokens = cache;
      return { knownAccount: async () => known, logIn, getAccessToken: async () => 'token' };
    },
    fetch,
  });
  const store = { storeConfig: async (config: ProviderConfig) => void stored.push(config) };
  const provider = await driver.createProvider('p', 'MsGraph', config, store, interactive);
  return { provider, requests, stored, tokens: tokens! };
}

const find = (provider: LocalAddressbookProvider, text: string | undefined, id: string, first = 0) =>
  lastValueFrom(provider.findByText(text, [testBook(id)], first, 10, false, new Map()));

it('lists the address books of an account, and asks for them once', async () => {
  const { provider, requests } = await connect({});
  const { list } = await lastValueFrom(provider.findAddressbooks(false));
  expect(list.map((book) => [book.name, book.parentAddressbookId, book.numberOfContacts])).toEqual([
    ['All', undefined, 7],
    ['Mine', 'all', 3],
    ['Company', 'all', 4],
    ['Friends', 'personal', undefined],
  ]);
  const count = requests.length;
  await lastValueFrom(provider.findAddressbooks(false));
  expect(requests).toHaveLength(count);
});

it('finds people of the company and of a folder, the latter with pictures', async () => {
  const { provider, requests } = await connect({});
  expect((await find(provider, 'id', 'org')).list).toEqual([]);
  expect(requests).toEqual([]);
  expect((await find(provider, 'id"a', 'org')).list).toMatchObject([
    {
      entryId: 'o1',
      firstName: 'Ida',
      companyName: undefined,
      addressbookIds: ['all', 'org'],
      address: { email: undefined },
    },
  ]);
  expect(new URLSearchParams(requests[0]!.split('?')[1]).get('$search')).toBe('"displayName:id a"');
  expect((await find(provider, 'berg', 'f/1')).list).toMatchObject([
    {
      addressbookIds: ['all', 'personal', 'f/1'],
      address: { phone1: undefined, phone2: '0221 1', email: 'berg@example.org' },
      imageDataMimeType: 'image/png',
      imageDataBase64: 'cGlj',
    },
  ]);
});

it('shows what it finds before the pictures are there', async () => {
  const { provider } = await connect({});
  const answers = provider.findByText('berg', [testBook('f/1')], 0, 10, false, new Map()).pipe(toArray());
  const pictures = (await lastValueFrom(answers)).map(({ list }) =>
    list.map((entry) => entry.imageDataBase64),
  );
  expect(pictures).toEqual([[], [undefined], ['cGlj']]);
});

it('has contacts without pictures where there are none to be had', async () => {
  const { '/v1.0/%24batch': _, ...answers } = usualAnswers;
  const { provider } = await connect({ answers });
  expect(await find(provider, 'berg', 'f/1')).toMatchObject({
    list: [{ entryId: 'c1' }],
    imagesLoaded: false,
  });
});

it('reads the directory of the company page by page', async () => {
  const { provider } = await connect({});
  const pages = [await find(provider, undefined, 'org'), await find(provider, undefined, 'org', 10)];
  expect(pages.map(({ list, haveMore }) => [list[0]?.entryId, haveMore])).toEqual([
    ['o1', true],
    ['o2', false],
  ]);
  await expect(find(provider, undefined, 'org', 50)).rejects.toThrow('begin anew');
});

it.each([
  ['window_closed', 1, { silentError: true }],
  ['access_denied', 1, { titleKey: 'localAddressbook.driver.error.accessDenied.withDriverName' }],
  ['server_error', 2, { errorCode: 'server_error' }],
])('a login that ends with %s is tried %i times', async (errorCode, tries, failure) => {
  const logIn = vi.fn(() => Promise.reject(Object.assign(new Error('no'), { errorCode })));
  await expect(connect({ logIn })).rejects.toMatchObject(failure);
  expect(logIn).toHaveBeenCalledTimes(tries);
});

it('an account that is closed by now waits for the user, who can open it again', async () => {
  const logIn = vi.fn(async () => 'Anna');
  const { provider, stored } = await connect({ logIn, config: { tokenCache: 'old' } }, false);
  expect([provider.readyToUse.value?.requiresAuth, logIn.mock.calls.length]).toEqual([true, 0]);
  await provider.performAction('authenticate');
  expect(provider.readyToUse.value).toMatchObject({ requiresAuth: false, providerName: 'Anna' });
  expect(stored).toEqual([{ tokenCache: undefined }]);
});

it('keeps the tokens through a change of the settings, until they are to be deleted', async () => {
  const { provider, stored, tokens } = await connect({ known: 'Anna', config: { tokenCache: 'old' } });
  const tokenCache = { serialize: () => 'new', deserialize: vi.fn() };
  const context = { tokenCache, cacheHasChanged: true } as never;
  await tokens.beforeCacheAccess(context);
  expect(tokenCache.deserialize).toHaveBeenCalledWith('old');
  await tokens.afterCacheAccess(context);
  await tokens.afterCacheAccess(context);
  await provider.reconfigure({ disableProfilePics: true });
  await provider.reconfigure({ tokenCache: 'delete' });
  expect(stored).toEqual([
    { tokenCache: 'new' },
    { tokenCache: 'new', disableProfilePics: true },
    { tokenCache: undefined },
  ]);
});
