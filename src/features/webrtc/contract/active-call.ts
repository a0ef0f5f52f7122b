import type { Observable } from 'rxjs';
import type { Call, ParticipantDisplay } from '#features/calls/contract/call-model';
import { describeService, local, observable } from '#foundation/contract/messaging';
import { participantsWithoutMedia } from '../active-call/participants';
import { sharedPerCall } from '../active-call/shared-per-call';
import { ownStatus, participantStatuses, statusOf } from '../active-call/statuses';
import type { ParticipantStreams, WebRtcMediaState } from './media';
import type { ActiveCallParticipantStatus, ParticipantStatusUpdate, RttMessageEntry } from './webrtc';

export interface ParticipantPermissions {
  readonly requestAttentionAllowed: boolean;
  readonly speakAllowed: boolean;
  readonly videoAllowed: boolean;
  readonly screenShareAllowed: boolean;
  readonly remoteControlOfferAllowed: boolean;
  readonly remoteControlRequestAllowed: boolean;
}

/** One who takes part in a call, as a tile shows him. */
export interface ActiveCallParticipant {
  /** "0" is the user. */
  readonly id: string;
  /** His number among those who tell each other something beside the sound. */
  readonly dataChannelTargetId?: number;
  readonly callParty: ParticipantDisplay;
  readonly permissions: ParticipantPermissions;
  /** Absent when this client is not the phone of the call. */
  readonly mediaTracks?: ParticipantStreams;
  readonly leaveTime?: number;
}

export interface ActiveCallParticipants {
  readonly me?: ActiveCallParticipant;
  readonly others: readonly ActiveCallParticipant[];
  readonly remoteMediaStreams?: WebRtcMediaState;
}

export interface ActiveCallData {
  readonly call?: Call;
  readonly canConnectWithAnyCall: boolean;
  readonly canCreateConference: boolean;
}

export type ParticipantStatuses = ReadonlyMap<string, ActiveCallParticipantStatus>;

/** All that a screen shows of one call. None of its streams ends by itself. */
export abstract class ActiveCallService {
  /** With tracks that can be played, in the window where the call runs. */
  abstract observeActiveCallParticipants(callId: string): Observable<ActiveCallParticipants>;
  abstract observeActiveCallParticipantsNoStream(callId: string): Observable<ActiveCallParticipants>;
  abstract observeActiveCallData(callId: string): Observable<ActiveCallData>;

  abstract observeParticipantStatusUpdates(callId: string): Observable<ParticipantStatusUpdate>;
  /** By the participant's id. */
  abstract observeActiveCallParticipantStatuses(callId: string): Observable<ParticipantStatuses>;
  abstract observeActiveCallParticipantStatus(
    callId: string,
    participantId: string,
  ): Observable<ActiveCallParticipantStatus | undefined>;
  abstract observeOwnParticipantStatus(callId: string): Observable<ActiveCallParticipantStatus | undefined>;

  /** Each text of the call, again with each change. */
  abstract observeRttMessages(callId: string): Observable<RttMessageEntry>;
}

export const activeCallDescription = describeService(ActiveCallService, 'activeCall', {
  observeActiveCallParticipantsNoStream: observable({ result: participantsWithoutMedia }),
  observeActiveCallData: observable(),
  observeParticipantStatusUpdates: observable(),
  observeRttMessages: observable(),

  observeActiveCallParticipants: local((service) =>
    sharedPerCall((callId) => service.observeActiveCallParticipantsNoStream(callId)),
  ),
  observeActiveCallParticipantStatuses: local(participantStatuses),
  observeActiveCallParticipantStatus: local(statusOf),
  observeOwnParticipantStatus: local(ownStatus),
});

export {
  applySplitScreenParticipants,
  callPartyDisplayToActiveCallParticipantData,
  computedOutboundAudioLevel,
} from '../active-call/participants';
