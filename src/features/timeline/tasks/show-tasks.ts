import { inject } from '@angular/core';
import { getLogger } from '#foundation/contract/logging';
import { AppRef, LayoutManager } from '#ui/frame/contract/layout';
import { SettingsStoreService, type StoredSettingInfo } from '#ui/frame/contract/settings-store';
import type { TasksSettings } from '../contract/apps';

const log = getLogger('Tasks');

/** By conversation; rooms show their tasks unless the user has closed them, people only where the user wants it. */
type Choices = Readonly<Record<string, boolean>>;

export const showTasksFor: StoredSettingInfo<Choices> = {
  key: 'showTasksAppForJid',
  storeLocation: 'Local',
  defaultValue: {},
};

export const isShown = (choices: Choices, { jid, isChatRoom }: TasksSettings): boolean =>
  choices[jid] ?? isChatRoom;

/** Nothing is kept of what is usual. */
export function choose(choices: Choices, { jid, isChatRoom }: TasksSettings, shown: boolean): Choices {
  const { [jid]: _, ...others } = choices;
  return shown === isChatRoom ? others : { ...others, [jid]: shown };
}

/** The tasks come back with their conversation, if the user leaves them open. */
export function rememberTasks(): void {
  const app = inject<AppRef<TasksSettings>>(AppRef);
  const layout = inject(LayoutManager);
  const setting = inject(SettingsStoreService).dataEvent(showTasksFor);
  const settings = app.appSettings();
  const keep = (shown: boolean) => setting.update((choices) => choose(choices, settings, shown));
  log.reason('showTasksAppForJid errored', keep(true))();
  app.onClose(() => {
    // Whoever closes the conversation has nothing against its tasks.
    const isWanted = !app.associateOf || !layout.getAppRef(app.associateOf);
    const kept = isWanted ? Promise.resolve() : keep(false);
    log.reason(
      'showTasksAppForJid errored',
      kept.finally(() => setting.destroy()),
    )();
  });
}
