import { combineLatest, distinctUntilChanged, map, type Observable, scan, startWith } from 'rxjs';
import { EqualityHelper } from '#foundation/contract/equality';
import type { ActiveCallParticipants, ActiveCallService, ParticipantStatuses } from '../contract/active-call';
import type { ActiveCallParticipantStatus, ParticipantStatusUpdate } from '../contract/webrtc';
import { defaultParticipantStatus } from '../status/participant-status';

type Known = ReadonlyMap<number, Partial<ActiveCallParticipantStatus>>;

// How everybody in a call is doing, made in every window from what travels between them.

export function participantStatuses(
  service: Pick<ActiveCallService, 'observeActiveCallParticipants' | 'observeParticipantStatusUpdates'>,
): ActiveCallService['observeActiveCallParticipantStatuses'] {
  return (callId) =>
    combineLatest([
      service.observeActiveCallParticipants(callId),
      service.observeParticipantStatusUpdates(callId).pipe(
        scan<ParticipantStatusUpdate, Known>(
          (known, { dcId, update }) => new Map(known).set(dcId, { ...known.get(dcId), ...update }),
          new Map(),
        ),
        startWith<Known>(new Map()),
      ),
    ]).pipe(
      map(([participants, known]) => statusesOf(participants, known)),
      distinctUntilChanged<ParticipantStatuses>(EqualityHelper.equals),
    );
}

function statusesOf({ me, others }: ActiveCallParticipants, known: Known): ParticipantStatuses {
  return new Map(
    [me, ...others].flatMap((participant) => {
      if (!participant?.id) return [];
      const { id, dataChannelTargetId = -1 } = participant;
      return [[id, { ...defaultParticipantStatus, ...known.get(dataChannelTargetId) }]];
    }),
  );
}

type OneStatus = Observable<ActiveCallParticipantStatus | undefined>;

export const statusOf =
  (service: Pick<ActiveCallService, 'observeActiveCallParticipantStatuses'>) =>
  (callId: string, participantId: string): OneStatus =>
    service.observeActiveCallParticipantStatuses(callId).pipe(
      map((statuses) => statuses.get(participantId)),
      distinctUntilChanged<ActiveCallParticipantStatus | undefined>(EqualityHelper.equals),
    );

export const ownStatus =
  (service: Pick<ActiveCallService, 'observeActiveCallParticipantStatuses'>) =>
  (callId: string): OneStatus =>
    statusOf(service)(callId, '0');
