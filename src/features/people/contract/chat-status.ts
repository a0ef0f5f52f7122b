import type { Data } from '#api/contract/messages';
import { PresencePresenceStatus, PresenceStatusType } from '#api/messages/presence';
import type { ChatStatus } from './status-messages';

const isStatusType = (status: unknown): status is PresenceStatusType =>
  Object.values<unknown>(PresenceStatusType).includes(status);

/** Between the server's presence and the one status that people read. */
export const PresenceStatusMapper = {
  from(presence: Data<PresencePresenceStatus> | undefined): ChatStatus | undefined {
    if (!presence) return undefined;
    if (!presence.online) return 'Offline';
    if (!presence.status) return 'Online';
    return isStatusType(presence.status) ? presence.status : 'Unknown';
  },

  statusFromChatStatus: (status: ChatStatus): PresenceStatusType | undefined =>
    isStatusType(status) ? status : undefined,

  presenceStatus(chatStatus: ChatStatus, message?: string): PresencePresenceStatus {
    const status = PresenceStatusMapper.statusFromChatStatus(chatStatus);
    return PresencePresenceStatus.of({ online: status !== undefined, status, message });
  },
};
