import { map } from 'rxjs';
import type { CallClientService } from '#api/clients/functions';
import {
  type HistoryOutgoingFax,
  OutgoingFaxHistoryListRequest,
  type OutgoingFaxHistoryListResponse,
} from '#api/messages/outgoing-faxes';
import { OutgoingFaxTimelineEntry } from '../entries/call-entries';
import type { TimelineQuickFilter } from '../filter/quick-filter';
import { TimelineFilter } from '../filter/timeline-filter';
import { isMyCall } from './call-history';
import { type HistoryAnswer, type HistoryKind, type Page, searchQueryOf } from './paged-history';

/** Faxes that users have sent, each with all attempts. */
export class FaxHistoryKind implements HistoryKind<HistoryOutgoingFax, OutgoingFaxHistoryListRequest> {
  readonly serviceId = 'fax';

  constructor(private readonly calls: CallClientService) {}

  isEnabled({ fax, groupChat, callsFilter }: TimelineQuickFilter): boolean {
    return fax && !groupChat && (!callsFilter || fitsSentFaxes(callsFilter));
  }

  conditionsOf(filter: TimelineQuickFilter) {
    const { own, personId, callsFilter } = filter;
    return OutgoingFaxHistoryListRequest.of({
      filterType: 'Mine',
      allOfPersonIds: own ? [] : [personId ?? -1],
      searchQuery: searchQueryOf(filter),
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
    const newest = Math.max(...known.map(this.timeOf)) + 1000;
    const { dateEnd } = conditions;
    if (known.length && !(dateEnd && dateEnd.getTime() < newest)) request.dateEnd = new Date(newest);
    return toAnswer(await this.calls.requestOutgoingFaxHistory(request));
  }

  readonly idOf = ({ outgoingFaxMessage }: HistoryOutgoingFax) => outgoingFaxMessage?.id ?? 0;

  readonly timeOf = ({ outgoingFaxMessage }: HistoryOutgoingFax) => outgoingFaxMessage?.date?.getTime() ?? 0;

  isVisible(fax: HistoryOutgoingFax, { own, personId }: TimelineQuickFilter): boolean {
    if (own || !personId || fax.outgoingFaxMessage?.personId === personId) return true;
    return !!fax.calls?.some((call) => isMyCall(call, personId));
  }

  /** A fax stands where its last attempt was. */
  toBundle(fax: HistoryOutgoingFax) {
    const attempts = (fax.calls ?? []).flatMap(({ startTime, endTime }) => [startTime, endTime]);
    const date = new Date(Math.max(this.timeOf(fax), ...attempts));
    return [new OutgoingFaxTimelineEntry(`#v${this.idOf(fax)}`, date, fax)];
  }
}

/** The server looks only for time and words among sent faxes; most other conditions are about what they never have. */
function fitsSentFaxes(calls: TimelineFilter): boolean {
  const { personalDirection, voipCallDirection, withCallRecording, callJournalWith } = calls;
  const rest = calls.with({
    personalDirection: undefined,
    hideAcceptedByOthers: false,
    voipCallDirection: voipCallDirection === 'Outgoing' ? 'All' : voipCallDirection,
    withCallRecording: withCallRecording || undefined,
    callJournalWith: callJournalWith || undefined,
    callbackRequestStatus: calls.callbackRequestStatus === 'None' ? undefined : calls.callbackRequestStatus,
  });
  return personalDirection !== 'ToMe' && rest.equalsExceptTime(new TimelineFilter());
}

const toAnswer = (response: OutgoingFaxHistoryListResponse): HistoryAnswer<HistoryOutgoingFax> => ({
  ...response,
  removed: response.removedOutgoingFaxIds,
});
