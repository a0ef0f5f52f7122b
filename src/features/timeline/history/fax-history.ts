import { map } from 'rxjs';
import type { CallClientService } from '#api/clients/functions';
import {
  type HistoryOutgoingFax,
  OutgoingFaxHistoryListRequest,
  type OutgoingFaxHistoryListResponse,
} from '#api/messages/outgoing-faxes';
import type { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { OutgoingFaxTimelineEntry } from '../entries/call-entries';
import type { TimelineQuickFilter } from '../filter/quick-filter';
import { isMyCall } from './call-history';
import type { HistoryAnswer, HistoryKind, Page } from './paged-history';

const longestSearch = 1000;

const dateOf = (fax: HistoryOutgoingFax) => fax.outgoingFaxMessage?.date?.getTime() ?? 0;

/** Faxes that users have sent, each with all attempts. */
export class FaxHistoryKind implements HistoryKind<HistoryOutgoingFax, OutgoingFaxHistoryListRequest> {
  readonly serviceId = 'fax';

  constructor(
    private readonly calls: CallClientService,
    private readonly names: Pick<EntityDisplayService, 'update'> | undefined,
  ) {}

  isEnabled({ fax, groupChat }: TimelineQuickFilter): boolean {
    return fax && !groupChat;
  }

  conditionsOf({ own, personId, searchTerm, callsFilter }: TimelineQuickFilter) {
    return OutgoingFaxHistoryListRequest.of({
      filterType: 'Mine',
      allOfPersonIds: own ? [] : [personId ?? -1],
      searchQuery: searchTerm?.trim().slice(0, longestSearch) || undefined,
      dateStart: callsFilter?.startTimeStart,
      dateEnd: callsFilter?.startTimeEnd,
    });
  }

  observe(conditions: OutgoingFaxHistoryListRequest, page: Page) {
    const request = Object.assign(conditions.deepCopy(), page, { allUpdates: true });
    const { api } = this.calls;
    return api
      .permanentSubscription(() => this.calls.observeRequestOutgoingFaxHistory(request))
      .pipe(map(toAnswer));
  }

  async query(conditions: OutgoingFaxHistoryListRequest, page: Page, known: readonly HistoryOutgoingFax[]) {
    const request = Object.assign(conditions.deepCopy(), page);
    const newest = Math.max(...known.map(dateOf)) + 1000;
    const { dateEnd } = conditions;
    if (known.length && !(dateEnd && dateEnd.getTime() < newest)) request.dateEnd = new Date(newest);
    return toAnswer(await this.calls.requestOutgoingFaxHistory(request));
  }

  readonly idOf = ({ outgoingFaxMessage }: HistoryOutgoingFax) => outgoingFaxMessage?.id ?? 0;

  isVisible(fax: HistoryOutgoingFax, { own, personId }: TimelineQuickFilter): boolean {
    if (own || !personId || fax.outgoingFaxMessage?.personId === personId) return true;
    return !!fax.calls?.some((call) => isMyCall(call, personId));
  }

  /** A fax stands where its last attempt was. */
  toBundle(fax: HistoryOutgoingFax) {
    const attempts = (fax.calls ?? []).flatMap(({ startTime, endTime }) => [startTime, endTime]);
    const date = new Date(Math.max(dateOf(fax), ...attempts));
    return [new OutgoingFaxTimelineEntry(`#v${this.idOf(fax)}`, date, fax)];
  }

  learn(referenced: Parameters<EntityDisplayService['update']>[0]): void {
    this.names?.update(referenced);
  }
}

const toAnswer = (response: OutgoingFaxHistoryListResponse): HistoryAnswer<HistoryOutgoingFax> => ({
  ...response,
  removed: response.removedOutgoingFaxIds,
});
