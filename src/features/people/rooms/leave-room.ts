import { inject } from '@angular/core';
import { ChatService } from '#features/chat/contract/chat';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { TranslateService } from '#foundation/contract/texts';
import { injectRequest } from '#ui/frame/shared/request';
import { DialogService } from '#ui/widgets/dialog';

/** Leads out of a room and its conversation, once the user is sure, and answers whether they are. Runs where `inject` works. */
export function injectLeaveRoom(): (jid: string, name?: string) => Promise<boolean> {
  const chat = inject(ChatService);
  const request = injectRequest();
  const timelines = inject(TimelineOpenService, { optional: true });
  const dialogs = inject(DialogService);
  const texts = inject(TranslateService);
  return async (jid, name) => {
    const args = name || jid;
    const say = (key: string) => texts.getTranslation(key, args);
    const sure = await dialogs.ask({
      title: say('people.room.leave.question'),
      text: say('people.room.leave.consequence'),
      confirm: say('room.leave'),
      cancel: say('generic.cancel'),
      tone: 'danger',
    });
    const leave = async () => {
      await chat.leaveRoom(jid);
      timelines?.getRoomTimelineForJid(jid)?.close();
    };
    if (sure) await request.run(leave, { key: 'app.room.participants.leaveRoom.failed', args });
    return sure;
  };
}
