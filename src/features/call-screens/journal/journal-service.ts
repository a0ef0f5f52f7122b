import { Injectable, inject } from '@angular/core';
import { ContactClientService, GroupClientService } from '#api/clients/entities';
import { CallClientService } from '#api/clients/functions';
import { ApiClientService } from '#api/contract/api-client';
import { requestByIds } from '#api/contract/entities';
import { LoginService } from '#api/contract/login';
import { CallJournalSaveRequest } from '#api/messages/call-actions';
import type { CallJournalSettings } from '#api/messages/contacts';
import { getLogger } from '#foundation/contract/logging';
import type { JournalTexts } from './journal-drafts';
import { buildReferences, type CallJournalReference } from './references';

const log = getLogger('CallJournal');

/** Keeps the notes of calls at the server, and knows with what they can begin. */
@Injectable({ providedIn: 'root' })
export class CallJournalService {
  private readonly api = inject(ApiClientService);
  private readonly login = inject(LoginService);
  private catalogue?: Promise<readonly CallJournalReference[]>;

  async save(
    ids: Pick<CallJournalSaveRequest, 'opvxCallId' | 'voipCallId' | 'endPointId' | 'domain'>,
    journal: JournalTexts,
  ) {
    await new CallClientService(this.api).saveCallJournal(CallJournalSaveRequest.of({ ...ids, ...journal }));
  }

  /** What the company and the user's groups offer to begin a project code with; nothing when that can't be read. */
  references(): Promise<readonly CallJournalReference[]> {
    this.catalogue ??= this.loadReferences().catch((error) => {
      log.reason('Get call journal reference options', error)();
      this.catalogue = undefined;
      return [];
    });
    return this.catalogue;
  }

  private async loadReferences(): Promise<readonly CallJournalReference[]> {
    const { userCompanyId, userMemberGroupIds = [] } = this.login.user.value ?? {};
    const clients = [
      [new ContactClientService(this.api), userCompanyId ? [userCompanyId] : []],
      [new GroupClientService(this.api), userMemberGroupIds],
    ] as const;
    const answers = await Promise.all(
      clients.map(async ([client, ids]) => {
        if (!ids.length) return [];
        const { full = [] } = await client.query(requestByIds(ids, { fieldList: ['ApiDetails'] }));
        return full as readonly HasSettings[];
      }),
    );
    return buildReferences(answers.flat().flatMap(({ callJournalSettings }) => callJournalSettings ?? []));
  }
}

interface HasSettings {
  readonly callJournalSettings?: readonly CallJournalSettings[];
}
