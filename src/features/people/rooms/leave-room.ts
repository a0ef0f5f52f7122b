import { inject } from '@angular/core';
import { ChatService } from '#features/chat/contract/chat';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { getLogger } from '#foundation/contract/logging';
import { NotificationService } from '#ui/frame/contract/notifications';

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
