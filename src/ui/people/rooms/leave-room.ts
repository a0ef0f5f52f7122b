import { inject } from '@angular/core';
import { getLogger } from '../../../foundation/contract/logging';
import { ChatService } from '../../chat/contract/chat';
import { NotificationService } from '../../notifications/contract/notifications';
import { TimelineOpenService } from '../../timeline/contract/open';

const log = getLogger('LeaveRoom');

/** Leads out of a room and its conversation; says so when the server does not let go. Runs where `inject` works. */
export function injectLeaveRoom(): (jid: string, name?: string) => Promise<void> {
  const chat = inject(ChatService);
  const notifications = inject(NotificationService);
  const timelines = inject(TimelineOpenService, { optional: true });
  return async (jid, name) => {
    try {
      await chat.leaveRoom(jid);
      timelines?.getRoomTimelineForJid(jid)?.close();
    } catch (error) {
      log.reason(`Failed to leave room ${jid}`, error)();
      notifications.publishError(error, {
        key: 'app.room.participants.leaveRoom.failed',
        args: name || jid,
      });
    }
  };
}
