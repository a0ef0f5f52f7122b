import { inject, type Signal } from '@angular/core';
import { ChatService } from '#features/chat/contract/chat';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { TranslateService } from '#foundation/contract/texts';
import { injectRequest } from '#ui/frame/shared/request';
import { DialogService } from '#ui/widgets/dialog';

/** Leads out of a room and its conversation; says so when the server does not let go. Runs where `inject` works. */
export function injectLeaveRoom(): LeaveRoom {
  const chat = inject(ChatService);
  const request = injectRequest();
  const timelines = inject(TimelineOpenService, { optional: true });
  const dialogs = inject(DialogService);
  const texts = inject(TranslateService);
  const leave = (jid: string, name?: string) =>
    request.run(
      async () => {
        await chat.leaveRoom(jid);
        timelines?.getRoomTimelineForJid(jid)?.close();
      },
      { key: 'app.room.participants.leaveRoom.failed', args: name || jid },
    );
  const ask = async (jid: string, name?: string) => {
    const say = (key: string) => texts.getTranslation(key, [name || jid]);
    const sure = await dialogs.ask({
      title: say('people.room.leave.question'),
      text: say('people.room.leave.consequence'),
      confirm: say('room.leave'),
      cancel: say('generic.cancel'),
      tone: 'danger',
    });
    if (sure) await leave(jid, name);
    return sure;
  };
  return Object.assign(leave, { ask, running: request.running });
}

interface LeaveRoom {
  (jid: string, name?: string): Promise<boolean>;
  /** Asks first, and answers whether the user wants to. */
  ask(jid: string, name?: string): Promise<boolean>;
  readonly running: Signal<boolean>;
}
