import { map } from 'rxjs';
import type { CallClientService } from '#api/clients/functions';
import {
  CallHistoryListRequest,
  type CallHistoryListResponse,
  type HistoryCall,
  type VoipCallPersonalDirectionType,
} from '#api/messages/call-history';
import { ActivePersonIds } from '#ui/frame/contract/active-person-ids';
import { CallTimelineEntry } from '../entries/call-entries';
import type { TimelineQuickFilter } from '../filter/quick-filter';
import { TimelineFilter } from '../filter/timeline-filter';
import {
  type HistoryAnswer,
  type HistoryKind,
  type OpenNotes,
  type Page,
  searchQueryOf,
} from './paged-history';

/** Whose history it is. */
export interface HistoryUser {
  readonly personId: number;
  /** The server finds a person also by the numbers that belong to them. */
  readonly findsByPerson: boolean;
}

/** Those that nobody else has taken. */
const activeOnly: Partial<Record<VoipCallPersonalDirectionType, VoipCallPersonalDirectionType>> = {
  Mine: 'MineActive',
  ToMe: 'ToMeActive',
};

export class CallHistoryKind implements HistoryKind<HistoryCall, CallHistoryListRequest> {
  readonly serviceId = 'calls';

  constructor(
    private readonly calls: CallClientService,
    private readonly user: HistoryUser,
    readonly notes?: OpenNotes<HistoryCall>,
  ) {}

  isEnabled({ calls, voiceBox, fax, groupChat }: TimelineQuickFilter): boolean {
    return (calls || voiceBox || fax) && !groupChat;
  }

  conditionsOf(filter: TimelineQuickFilter): CallHistoryListRequest {
    const { callsFilter, own, personId, jid, calls, voiceBox, fax } = filter;
    const ofOne = !own && !!(personId || jid);
    const { personId: userId, findsByPerson } = this.user;
    return CallHistoryListRequest.of({
      ...conditionsOfCalls(callsFilter ?? new TimelineFilter()),
      directionType: directionOf(filter, ofOne),
      // Without an id, nothing is known of the person's calls yet.
      ...(ofOne && findsByPerson ? { callsWithPersonId: [personId ?? -1] } : {}),
      ...(ofOne && !findsByPerson ? { allOfPersonIds: [userId, personId ?? -1] } : {}),
      searchQuery: searchQueryOf(filter),
      filterVoiceBoxes: (!calls && voiceBox) || undefined,
      filterFaxes: (!calls && fax) || undefined,
    });
  }

  observe(conditions: CallHistoryListRequest, page: Page) {
    const request = Object.assign(conditions.deepCopy(), page, { allUpdates: true });
    const { api } = this.calls;
    return api.permanentSubscription(() => this.calls.observeRequestCallHistory(request)).pipe(map(toAnswer));
  }

  async query(conditions: CallHistoryListRequest, page: Page, known: readonly HistoryCall[]) {
    const request = Object.assign(conditions.deepCopy(), page);
    const newest = Math.max(...known.map((call) => this.timeOf(call, conditions))) + 1000;
    const bound = isByEnd(conditions) ? 'endTimeEnd' : 'startTimeEnd';
    if (known.length && conditions.orderDesc && !(Number(conditions[bound]) < newest)) {
      request[bound] = new Date(newest);
    }
    return toAnswer(await this.calls.requestCallHistory(request));
  }

  async readAgain({ id, startTime }: HistoryCall, { directionType }: CallHistoryListRequest) {
    const [startTimeStart, startTimeEnd] = [new Date(startTime), new Date(startTime + 1000)];
    const thatTime = CallHistoryListRequest.of({
      directionType,
      startTimeStart,
      startTimeEnd,
      maxResults: 50,
    });
    const { full = [] } = await this.calls.requestCallHistory(thatTime);
    return full.find((call) => call.id === id);
  }

  readonly idOf = ({ id }: HistoryCall) => id;

  timeOf({ startTime, endTime }: HistoryCall, conditions: CallHistoryListRequest): number {
    return isByEnd(conditions) ? endTime : startTime;
  }

  isVisible(call: HistoryCall, { own, personId }: TimelineQuickFilter): boolean {
    return own || !personId || isMyCall(call, personId);
  }

  toBundle(call: HistoryCall, conditions: CallHistoryListRequest) {
    const id = CallTimelineEntry.referenceIdFromCallId(call.id);
    return [new CallTimelineEntry(id, new Date(this.timeOf(call, conditions)), call)];
  }
}

const isByEnd = ({ orderField }: CallHistoryListRequest) => orderField === 'endtime';

const toAnswer = (response: CallHistoryListResponse): HistoryAnswer<HistoryCall> => ({
  ...response,
  removed: response.removedCallIds,
});

function directionOf({ own, ownActive, callsFilter }: TimelineQuickFilter, ofOne: boolean) {
  if (ofOne) return 'Mine';
  const { personalDirection = own ? 'Mine' : undefined, hideAcceptedByOthers } = callsFilter ?? {};
  const onlyActive = hideAcceptedByOthers || (own && ownActive);
  return (onlyActive && personalDirection && activeOnly[personalDirection]) || personalDirection;
}

/** The names of most conditions are those of the request. */
function conditionsOfCalls(filter: TimelineFilter): Partial<CallHistoryListRequest> {
  const { personalDirection, voipCallDirection, voipCallStatus, hideAcceptedByOthers, ...same } = filter;
  const { callJournalWithoutReference, groupIds, routeIds, redirectedByRouteIds, resolvedContactIds } = same;
  return {
    ...same,
    voipCallDirectionType: voipCallDirection === 'All' ? undefined : voipCallDirection,
    voipCallStatusType: voipCallStatus === 'All' ? undefined : voipCallStatus,
    // Most who reach a machine leave none.
    filterVoiceBoxesWithMsg: voipCallStatus === 'VoiceBox' || undefined,
    callJournalWithoutReference: callJournalWithoutReference || undefined,
    groupIds: groupIds && [...groupIds],
    routeIds: routeIds && [...routeIds],
    redirectedByRouteIds: redirectedByRouteIds && [...redirectedByRouteIds],
    resolvedContactIds: resolvedContactIds && [...resolvedContactIds],
  };
}

export function isMyCall(call: HistoryCall, personId: number): boolean {
  const { sourceParticipant, referSourceParticipant, referTargetParticipant, targetParticipants = [] } = call;
  return [sourceParticipant, referSourceParticipant, referTargetParticipant, ...targetParticipants].some(
    (party) => party && ActivePersonIds.isMine(party, personId),
  );
}
