import { combineLatest, distinctUntilChanged, map, NEVER, type Observable, switchMap } from 'rxjs';
import { type Call, callComparison } from '#features/calls/contract/call-model';
import type { CallControlService } from '#features/calls/contract/calls';
import type { PartyPresenter } from '#features/calls/shared/names-of-parties';
import { EqualityHelper } from '#foundation/contract/equality';
import { type ActiveCallData, type ActiveCallParticipants, ActiveCallService } from '../contract/active-call';
import type { CallMediaService } from '../contract/media';
import type {
  ParticipantStatusUpdate,
  RttMessageEntry,
  WebRtcCallControllerService,
} from '../contract/webrtc';
import { participantsOf, participantsWithoutMedia } from './participants';
import { sharedPerCall } from './shared-per-call';
import { ownStatus, participantStatuses, statusOf } from './statuses';

const nobody: ActiveCallParticipants = { others: [] };

/** Lives where the calls run, and serves the other windows. */
export class ActiveCallServiceImpl extends ActiveCallService {
  readonly observeActiveCallParticipants = sharedPerCall((callId) => this.followParticipants(callId));
  readonly observeActiveCallParticipantStatuses = sharedPerCall(participantStatuses(this));
  readonly observeActiveCallParticipantStatus = statusOf(this);
  readonly observeOwnParticipantStatus = ownStatus(this);

  constructor(
    private readonly controller: Pick<
      WebRtcCallControllerService,
      'observeParticipantStatus' | 'observeRttMessages'
    >,
    private readonly callControl: Pick<
      CallControlService,
      'observeOwnGroupCallById' | 'ownActiveCalls' | 'canConnect'
    >,
    private readonly callMedia: Pick<CallMediaService, 'allCallMedia'>,
    private readonly presentParty: PartyPresenter = (party) => party,
  ) {
    super();
  }

  observeActiveCallParticipantsNoStream(callId: string): Observable<ActiveCallParticipants> {
    return this.observeActiveCallParticipants(callId).pipe(
      map(participantsWithoutMedia),
      distinctUntilChanged<ActiveCallParticipants>(EqualityHelper.equals),
    );
  }

  observeActiveCallData(callId: string): Observable<ActiveCallData> {
    const { callControl } = this;
    return combineLatest([
      callControl.observeOwnGroupCallById(callId),
      callControl.ownActiveCalls.observe(),
    ]).pipe(
      map(([call, { calls }]) => ({
        call,
        canConnectWithAnyCall: !!call && callControl.canConnect(call, calls),
        canCreateConference: !!call && calls.some((other) => canConfer(call, other)),
      })),
      distinctUntilChanged(
        ({ call: a, ...flags }, { call: b, ...others }) =>
          callComparison.similar(a, b) && EqualityHelper.equals(flags, others),
      ),
    );
  }

  observeParticipantStatusUpdates(callId: string): Observable<ParticipantStatusUpdate> {
    return this.followLeg(callId, (id) => this.controller.observeParticipantStatus(id));
  }

  observeRttMessages(callId: string): Observable<RttMessageEntry> {
    return this.followLeg(callId, (id) => this.controller.observeRttMessages(id));
  }

  private followParticipants(callId: string): Observable<ActiveCallParticipants> {
    return combineLatest([
      this.callControl.observeOwnGroupCallById(callId),
      this.callMedia.allCallMedia.observe(),
    ]).pipe(
      map(([call, { callMedia }]) =>
        call ? participantsOf(call, callMedia.get(call.webrtcCallId ?? -1), this.presentParty) : nobody,
      ),
      distinctUntilChanged<ActiveCallParticipants>(EqualityHelper.equals),
    );
  }

  /** A call can come to this client later, when it is taken over from another phone. */
  private followLeg<T>(callId: string, follow: (webrtcCallId: number) => Observable<T>): Observable<T> {
    return this.callControl.observeOwnGroupCallById(callId).pipe(
      map((call) => call?.webrtcCallId),
      distinctUntilChanged(),
      switchMap((id) => (id === undefined ? NEVER : follow(id))),
    );
  }
}

/** Two conferences cannot become one. */
function canConfer(call: Call, other: Call): boolean {
  if (call.callId === other.callId || call.status !== 'Open' || other.status !== 'Open') return false;
  return !call.conferenceId || !other.conferenceId || call.conferenceId === other.conferenceId;
}
