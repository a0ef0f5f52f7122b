import { inject, type Signal } from '@angular/core';
import { ChatService } from '#features/chat/contract/chat';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { injectRequest } from '#ui/frame/shared/request';

/** Leads out of a room and its conversation; says so when the server does not let go. Runs where `inject` works. */
export function injectLeaveRoom(): LeaveRoom {
  const chat = inject(ChatService);
  const request = injectRequest();
  const timelines = inject(TimelineOpenService, { optional: true });
  const leave = (jid: string, name?: string) =>
    request.run(
      async () => {
        await chat.leaveRoom(jid);
        timelines?.getRoomTimelineForJid(jid)?.close();
      },
      { key: 'app.room.participants.leaveRoom.failed', args: name || jid },
    );
  return Object.assign(leave, { running: request.running });
}

interface LeaveRoom {
  (jid: string, name?: string): Promise<boolean>;
  readonly running: Signal<boolean>;
}
