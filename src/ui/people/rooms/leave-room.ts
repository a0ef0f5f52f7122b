import { inject } from '@angular/core';
import { getLogger } from '../../../foundation/contract/logging';
import { ChatService } from '../../chat/contract/chat';
import { NotificationService } from '../../notifications/contract/notifications';

const log = getLogger('LeaveRoom');

/** Leads out of a room; false, and said, when the server does not let go. Runs where `inject` works. */
export function injectLeaveRoom(): (jid: string, name?: string) => Promise<boolean> {
  const chat = inject(ChatService);
  const notifications = inject(NotificationService);
  return async (jid, name) => {
    try {
      await chat.leaveRoom(jid);
      return true;
    } catch (error) {
      log.reason(`Failed to leave room ${jid}`, error)();
      notifications.publishError(error, {
        key: 'app.room.participants.leaveRoom.failed',
        args: name || jid,
      });
      return false;
    }
  };
}
