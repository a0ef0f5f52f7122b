import { inject } from '@angular/core';
import { ContactClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { ContactRequest } from '#api/messages/contact-requests';
import { Person } from '#api/messages/contacts';
import { DaoQueryRequest } from '#api/messages/data-access';
import { PersonDisplayNameFormatter } from '#foundation/contract/formats';
import { fold, wordsForServer } from '#foundation/search';
import type { PersonPresence } from '../contract/presence';
import { numbersOfContact } from './contact-numbers';
import { dialoutNumberOf } from './dialout-number';
import { searchAsTyped, type TypedSearch } from './search-as-typed';

const mostPeople = 20;

export interface FoundPerson {
  readonly jid: string;
  readonly name: string;
  /** Tells people of the same name apart. */
  readonly detail?: string;
}

export const personDetail = (position?: string, number?: string): string =>
  [position, number].filter((text) => text?.trim()).join(', ');

/** The same for somebody in the list of contacts. */
export const detailOf = (person: PersonPresence): string =>
  personDetail(person.vcard?.position, dialoutNumberOf(person));

/** Whose name was typed in full comes before those whose names only begin so. */
export function fullNamesFirst<T extends Pick<FoundPerson, 'name'>>(found: readonly T[], typed: string): T[] {
  const isMeant = ({ name }: T) => Number(fold(name) === fold(typed.trim()));
  return found.toSorted((a, b) => isMeant(b) - isMeant(a));
}

/** Everybody with a chat address whom the server finds by these words, whether in a list of the user or not. */
export async function findPeople(api: ApiClientService, typed: string): Promise<FoundPerson[]> {
  const request = ContactRequest.of({ mode: 'Person' });
  const searchQuery = wordsForServer(typed);
  const query = DaoQueryRequest.of({ searchQuery, maxResults: mostPeople, fieldList: ['ApiList'], request });
  const { full = [] } = await new ContactClientService(api).query(query);
  const found = full.flatMap((person) => {
    if (!(person instanceof Person) || !person.personAddress?.chatId) return [];
    const name = PersonDisplayNameFormatter.getPersonDisplay(person);
    const detail = personDetail(person.position, numbersOfContact(person)[0]);
    return { jid: person.personAddress.chatId, name, detail };
  });
  return fullNamesFirst(found, typed);
}

/** The same for what somebody types into a field. Runs where `inject` works. */
export function injectPeopleSearch(words: () => string | undefined): TypedSearch<FoundPerson> {
  const api = inject(ApiClientService);
  return searchAsTyped(words, (typed) => findPeople(api, typed));
}
