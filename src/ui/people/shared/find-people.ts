import { ContactClientService } from '../../../api/clients/entities';
import type { ApiClientService } from '../../../api/contract/api-client';
import { ContactRequest } from '../../../api/messages/contact-requests';
import { Person } from '../../../api/messages/contacts';
import { DaoQueryRequest } from '../../../api/messages/data-access';
import { PersonDisplayNameFormatter } from '../../../foundation/contract/formats';

export interface FoundPerson {
  readonly jid: string;
  readonly name: string;
  readonly detail?: string;
}

/** Everybody with a chat address whom the server finds by these words, whether in a list of the user or not. */
export async function findPeople(
  api: ApiClientService,
  searchQuery: string,
  maxResults: number,
): Promise<FoundPerson[]> {
  const request = ContactRequest.of({ mode: 'Person' });
  const query = DaoQueryRequest.of({ searchQuery, maxResults, fieldList: ['ApiList'], request });
  const { full = [] } = await new ContactClientService(api).query(query);
  return full.flatMap((person) => {
    if (!(person instanceof Person) || !person.personAddress?.chatId) return [];
    const name = PersonDisplayNameFormatter.getPersonDisplay(person);
    return { jid: person.personAddress.chatId, name, detail: person.position };
  });
}
