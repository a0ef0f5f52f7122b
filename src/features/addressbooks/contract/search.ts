import { catchError, map, type Observable, of, scan } from 'rxjs';
import { VcardAddress, VcardPerson } from '#api/messages/presence';
import type { SearchQuery } from '#features/people/contract/search';
import { Address, AddressbookEntry, type ProviderEntryFindResult } from '#host/contract/addressbooks';
import type { LocalAddressbookService } from '#host/contract/local-addressbook-service';

/** A contact of this computer among the results of the global search. */
export interface LocalAddressbookSearchResult {
  readonly providerId: string;
  readonly displayName: string;
  readonly entry: AddressbookEntry;
}

/** Its business card, as for people whom the server knows. */
export function cardOfEntry(entry: AddressbookEntry): VcardPerson {
  const { companyName, firstName, lastName, address } = entry;
  const fullDisplay = AddressbookEntry.getDisplayName(entry);
  return VcardPerson.of({
    fullDisplay,
    companyName: companyName === fullDisplay ? undefined : companyName,
    firstName,
    lastName,
    personAddress: VcardAddress.of({ ...address }),
  });
}

/** The local address books as a source of the global search. */
export function localContactSource(
  service: Pick<LocalAddressbookService, 'providers' | 'findByText'>,
  say: (key: string) => string,
  sortByLastName: () => boolean,
) {
  return {
    type: 'LocalAddressbookEntry' as const,
    title: () => say('app.globalsearch.localAddressbook'),
    id: ({ entry }: LocalAddressbookSearchResult) => `${entry.providerId} ${entry.entryId}`,
    supportsWithPhoneNumberOnly: true,
    enabled: () => !!service.providers.value?.length,
    find: ({ searchTerm, maxResults, onlyWithPhoneNumbers }: SearchQuery): Observable<Found> => {
      if (!searchTerm) return of({ result: [] });
      let last: Found = { result: [] };
      return service.findByText(searchTerm, undefined, 0, maxResults, false, false).pipe(
        // Each source tells its latest answer.
        scan((known, found) => new Map(known).set(found.providerId, found), noResults),
        map((known) => {
          last = merge([...known.values()], onlyWithPhoneNumbers, sortByLastName());
          return last;
        }),
        catchError(() => of({ ...last, failed: true, failure: say('localAddressbook.search.failed') })),
      );
    },
  };
}

interface Found {
  readonly result: readonly LocalAddressbookSearchResult[];
  readonly hasMore?: boolean;
  readonly failed?: boolean;
  readonly failure?: string;
}

const noResults: ReadonlyMap<string, ProviderEntryFindResult> = new Map();

function merge(
  answers: readonly ProviderEntryFindResult[],
  onlyWithPhoneNumbers: boolean,
  sortByLastName: boolean,
): Found {
  const entries = answers
    .flatMap(({ list }) => list)
    .filter(({ address }) => !onlyWithPhoneNumbers || Address.numbers(address).length);
  return {
    result: entries.map((entry) => ({
      providerId: entry.providerId,
      displayName: AddressbookEntry.getDisplayName(entry, sortByLastName),
      entry,
    })),
    hasMore: answers.some(({ haveMore }) => haveMore),
  };
}
