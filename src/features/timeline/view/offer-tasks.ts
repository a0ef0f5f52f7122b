import { inject } from '@angular/core';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { AppRef } from '#ui/frame/contract/layout';
import { SettingsStoreService } from '#ui/frame/contract/settings-store';
import { tasksApp } from '../contract/apps';
import { isShown, showTasksFor } from '../tasks/show-tasks';
import type { TimelineModel } from './timeline-model';

/** Offers the tasks of a conversation beside it, below what was there `before`. */
export function offerTasks(model: TimelineModel, before: Promise<void>): void {
  const app = inject(AppRef);
  const { jid } = model.filter();
  const isChatRoom = model.type() === 'Room';
  const isConversation = isChatRoom || model.type() === 'OneOnOne';
  if (!jid || !isConversation || app.createdInArea !== 'Center') return;
  if (!inject(AccessCheckerService).isEnabled({ name: 'tasksAssociatedApp' })) return;

  const settings = { jid, isChatRoom };
  const [label, iconCssClass] = ['app.tasks', 'icon-task'];
  app.registerAssociateApp({
    subId: 'tasks',
    type: tasksApp,
    settings,
    area: 'RightBar',
    label,
    iconCssClass,
  });
  const choices = inject(SettingsStoreService).dataEvent(showTasksFor);
  app.onAfterInitialized(async () => {
    const shown = isShown(await choices.awaitTriggered(), settings);
    choices.destroy();
    await before;
    // A small window shows one thing at a time.
    if (shown && !app.viewPortInfo().small)
      await app.openAssociateApp('RightBar', 'tasks', tasksApp, settings);
  });
}
