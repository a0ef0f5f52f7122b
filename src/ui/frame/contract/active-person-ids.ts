import type { Data } from '#api/contract/messages';
import type { CallParticipant } from '#api/messages/active-calls';

type Participant = Data<CallParticipant>;

const hasAny = (ids: readonly number[] | undefined, wanted: ReadonlySet<number> | undefined) =>
  !!ids?.some((id) => wanted?.has(id));

/** Whether somebody in a call is the user, by person or by the groups whose devices belong to the user. */
export const ActivePersonIds = {
  hasActivePersonId: ({ activePersonIds }: Participant, personId: number) =>
    !!activePersonIds?.includes(personId),
  hasPersonId: ({ personIds }: Participant, personId: number) => !!personIds?.includes(personId),
  hasActiveDeviceGroupId: ({ activeDeviceGroupIds }: Participant, groupIds?: ReadonlySet<number>) =>
    hasAny(activeDeviceGroupIds, groupIds),
  hasDeviceGroupId: ({ deviceGroupIds }: Participant, groupIds?: ReadonlySet<number>) =>
    hasAny(deviceGroupIds, groupIds),

  /** A conference names everybody who takes part, but is nobody itself. */
  isMineActive: (participant: Participant, personId: number, groupIds?: ReadonlySet<number>) =>
    !participant.conferenceDevice &&
    (ActivePersonIds.hasActivePersonId(participant, personId) ||
      ActivePersonIds.hasActiveDeviceGroupId(participant, groupIds)),
  isMine: (participant: Participant, personId: number, groupIds?: ReadonlySet<number>) =>
    ActivePersonIds.hasPersonId(participant, personId) ||
    ActivePersonIds.hasDeviceGroupId(participant, groupIds),
};
