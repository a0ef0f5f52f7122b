import { inject } from '@angular/core';
import { RoomService } from '#features/chat/contract/rooms';
import { roomParticipantsApp } from '#features/people/contract/apps';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { AppRef, type OfferedAssociate } from '#ui/frame/contract/layout';
import { injectSetting } from '#ui/frame/contract/settings-store';
import { tasksApp } from '../contract/apps';
import { isShown, showTasksFor } from '../tasks/show-tasks';
import type { TimelineModel } from './timeline-model';

/** Offers beside a conversation who is in its room and, below that, its tasks. */
export function offerSideApps(model: TimelineModel): void {
  const app = inject(AppRef);
  const { jid } = model.filter();
  const isChatRoom = model.type() === 'Room';
  const isConversation = isChatRoom || model.type() === 'OneOnOne';
  if (!jid || !isConversation || app.createdInArea !== 'Center') return;

  const hidden = isChatRoom ? inject(RoomService, { optional: true })?.hideParticipantsFor : undefined;
  const participants =
    hidden &&
    offer(
      app,
      {
        subId: 'room-participants',
        type: roomParticipantsApp,
        settings: { roomJid: jid },
        label: 'app.room-participants',
        iconCssClass: 'icon-persons',
      },
      async () => !(await hidden.awaitTriggered()).has(jid),
    );

  if (!inject(AccessCheckerService).isEnabled({ name: 'tasksAssociatedApp' })) return;
  const settings = { jid, isChatRoom };
  const tasks = { subId: 'tasks', type: tasksApp, settings, label: 'app.tasks', iconCssClass: 'icon-task' };
  const choices = injectSetting(showTasksFor);
  void offer(app, tasks, async () => isShown(await choices.awaitTriggered(), settings), participants);
}

/** Opens it as well where the user wants it; ends when it is in its place, below what was there `before`. */
function offer<S>(
  app: AppRef,
  beside: Omit<OfferedAssociate<S>, 'area'>,
  isWanted: () => Promise<boolean>,
  before?: Promise<void>,
): Promise<void> {
  const area = 'RightBar';
  app.registerAssociateApp({ ...beside, area });
  const { promise: placed, resolve } = Promise.withResolvers<void>();
  app.onAfterInitialized(async () => {
    const wanted = await isWanted();
    await before;
    // A small window shows one thing at a time.
    if (wanted && !app.viewPortInfo().small)
      await app.openAssociateApp(area, beside.subId, beside.type, beside.settings, { keepFocus: true });
    resolve();
  });
  return placed;
}
