import type { Message } from '#api/contract/messages';
import type { TimelineEntryService, TimelineReceiver } from '../contract/sources';
import type { TimelineQuickFilter } from '../filter/quick-filter';
import type { HistoryUser } from './call-history';
import { type HistoryKind, PagedHistory } from './paged-history';

/** Gives each timeline its own history of one kind. */
export class HistoryEntryService<T extends object, Conditions extends Message>
  implements TimelineEntryService
{
  constructor(
    readonly serviceId: string,
    readonly relevantFor: (filter: TimelineQuickFilter) => boolean,
    /** Nothing while it is not known who the user is. */
    private readonly user: () => HistoryUser | undefined,
    private readonly createKind: (user: HistoryUser) => HistoryKind<T, Conditions>,
  ) {}

  subscribe(timeline: TimelineReceiver) {
    const user = this.user();
    return user && new PagedHistory(this.createKind(user), timeline);
  }
}
