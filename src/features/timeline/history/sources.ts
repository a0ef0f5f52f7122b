import type { CallClientService } from '#api/clients/functions';
import type { LoginService } from '#api/contract/login';
import type { HistoryCall } from '#api/messages/call-history';
import type { AccessCheckerService } from '#ui/frame/contract/access-checker';
import type { TimelineEntryService } from '../contract/sources';
import { CallHistoryKind, type HistoryUser } from './call-history';
import { FaxHistoryKind } from './fax-history';
import { HistoryEntryService } from './history-service';
import type { OpenNotes } from './paged-history';

/** The past calls and the faxes that were sent, as far as the server keeps them. */
export function createHistorySources(
  calls: CallClientService,
  login: LoginService,
  features: AccessCheckerService,
  notes?: OpenNotes<HistoryCall>,
): readonly TimelineEntryService[] {
  const user = (): HistoryUser | undefined => {
    const { userPersonId: personId } = login.user.value ?? {};
    const findsByPerson = features.isEnabled('CallHistoryCallsWithPersonIds');
    return personId ? { personId, findsByPerson } : undefined;
  };
  const isSomebodys = ({ own, personId, jid }: { own: boolean; personId?: number; jid?: string }) =>
    own || !!personId || !!jid;
  return [
    new HistoryEntryService(
      'calls',
      () => true,
      user,
      (it) => new CallHistoryKind(calls, it, notes),
    ),
    new HistoryEntryService(
      'fax',
      (filter) => isSomebodys(filter) && features.isEnabled({ name: 'FaxTimelineEntryService' }),
      user,
      () => new FaxHistoryKind(calls),
    ),
  ];
}
