import { inject, resource, type Signal } from '@angular/core';
import { ContactClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { DaoQueryRequest } from '#api/contract/entities';
import { LoginService } from '#api/contract/login';
import { ContactRequest } from '#api/messages/contact-requests';
import { Company } from '#api/messages/contacts';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';

/** To what a company lets its people refer in their notes about calls, one a line in its settings. */
const categoriesIn = (options: string | undefined): readonly string[] =>
  (options ?? '').split(/\r\n|\r|\n/).flatMap((line) => line.trim() || []);

/** Those of a company, if need be of the user's own; nothing as long as they are not known. */
export function injectJournalCategories(
  companyId: Signal<number | undefined>,
): () => readonly string[] | undefined {
  const rights = dataEventToSignal(inject(RightsService).onRights);
  const user = dataEventToSignal(inject(LoginService).user);
  const contacts = new ContactClientService(inject(ApiClientService));
  const categories = resource({
    params: () =>
      rights() && { id: companyId() || user()?.userCompanyId, mayRead: rights()?.has('ReadCallJournal') },
    loader: async ({ params: { id, mayRead } }) => {
      if (!id || !mayRead) return [];
      const request = ContactRequest.of({ mode: 'Company' });
      const query = DaoQueryRequest.of({ ids: [id], maxResults: 1, fieldList: ['ApiDetails'], request });
      const [company] = (await contacts.query(query)).full ?? [];
      return company instanceof Company ? categoriesIn(company.callJournalReferenceOptions) : [];
    },
  });
  return () => (categories.hasValue() ? categories.value() : undefined);
}
