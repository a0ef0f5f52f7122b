import { concat, lastValueFrom, of, throwError, toArray } from 'rxjs';
import { expect, it } from 'vitest';
import { DataEventDispatcher } from '#foundation/contract/events';
import type { AddressbookEntry, ProviderEntryFindResult } from '#host/contract/addressbooks';
import { FindError } from '#host/contract/local-addressbook-service';
import { localContactSource } from './search';

const answer = (providerId: string, ...names: string[]): ProviderEntryFindResult => ({
  providerId,
  list: names.map(
    (lastName): AddressbookEntry => ({
      providerId,
      entryId: lastName,
      addressbookIds: [],
      entryType: 'Person',
      lastName,
      address: lastName === 'Berg' ? { phone1: '1' } : {},
    }),
  ),
  queriedAddressbooks: [],
  haveMore: false,
  imagesLoaded: false,
});

function search(onlyWithPhoneNumbers: boolean) {
  const failure = throwError(() => new FindError(new Map([['c', 'no network']])));
  const found = concat(of(answer('a', 'Adam'), answer('b', 'Berg'), answer('a', 'Ahlers')), failure);
  const service = { providers: new DataEventDispatcher([]), findByText: () => found };
  const source = localContactSource(
    service as never,
    (key) => key,
    () => false,
  );
  const query = { searchTerm: 'x', maxResults: 5, onlyWithPhoneNumbers };
  return lastValueFrom(source.find(query).pipe(toArray()));
}

it('shows the latest answer of each address book, also when another one fails', async () => {
  const steps = (await search(false)).map(({ result, failed = false }) => [
    result.map(({ displayName }) => displayName).join(),
    failed,
  ]);
  expect(steps).toEqual([
    ['Adam', false],
    ['Adam,Berg', false],
    ['Ahlers,Berg', false],
    ['Ahlers,Berg', true],
  ]);
});

it('leaves out whom one cannot call, where only that is wanted', async () => {
  expect((await search(true)).at(-1)?.result.map(({ displayName }) => displayName)).toEqual(['Berg']);
});
