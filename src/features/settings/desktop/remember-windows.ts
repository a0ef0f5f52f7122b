import type { Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { WindowManagementService } from '#host/contract/windows';
import type { NotificationService } from '#ui/frame/contract/notifications';
import type { SettingsStoreService, StoredSettingInfo } from '#ui/frame/contract/settings-store';
import { osIntegrationSettings as settings } from '../contract/os-integration-settings';

const log = getLogger('RememberWindows');

const remembered = [
  {
    type: 'Presence',
    show: 'showPresenceWindow',
    window: settings.presenceWindowSettings,
    reminder: settings.presenceWinAutostartReminder,
    titleKey: 'window.presence.long',
  },
  {
    type: 'CcDashboard',
    show: 'showCcDashboardWindow',
    window: settings.ccDashboardWindowSettings,
    reminder: settings.ccDashboardWinAutostartReminder,
    titleKey: 'window.ccDashboard',
  },
] as const;

const openStateOf = (type: string): StoredSettingInfo<boolean> => ({
  key: `window.${type}.open`,
  storeLocation: 'Local',
  defaultValue: false,
});

type Windows = Pick<
  WindowManagementService,
  'onWindowTypeOpenStateChanged' | (typeof remembered)[number]['show']
>;

/** The windows beside the main one come back as they were left; who opens one by hand may want it every day. */
export function rememberWindowOpenState(
  notifications: Pick<NotificationService, 'publishNotification'>,
  windows: Windows,
  store: Pick<SettingsStoreService, 'dataEvent'>,
): Remover {
  const removers = remembered.flatMap(({ type, titleKey, show, ...stored }) => {
    const [window, reminder] = [store.dataEvent(stored.window), store.dataEvent(stored.reminder)];
    const wasOpen = store.dataEvent(openStateOf(type));
    const save = (saved: Promise<unknown>) => void saved.catch((error) => log.reason(titleKey, error)());
    const remind = async () => {
      const [{ openAtStart }, wanted] = await Promise.all([window.awaitDefined(), reminder.awaitDefined()]);
      if (openAtStart || !wanted) return;
      notifications.publishNotification({
        type: 'Info',
        iconCssClass: 'icon-info tone-accent',
        lines: [{ key: titleKey }, { key: 'settings.window.remind' }],
        expiresAfterDisplayedMs: 10_000,
        buttons: [
          {
            messageKey: 'settings.window.openAtStart',
            run: () => save(window.update((before) => ({ ...before, openAtStart: true }))),
          },
          { messageKey: 'check.noMoreMessages', run: () => save(reminder.set(false)) },
        ],
      });
    };

    let stop: Remover = () => {};
    wasOpen.once((open) => {
      let known = open;
      let comesBack = open;
      let isLeftOver = true;
      if (open) save(windows[show]());
      stop = windows.onWindowTypeOpenStateChanged.on((states) => {
        const isOpen = !!states.get(type);
        // Whoever was logged in before has opened it.
        if (isLeftOver && isOpen) known = true;
        isLeftOver = false;
        if (isOpen) comesBack = false;
        if (comesBack || isOpen === known) return;
        known = isOpen;
        if (isOpen) save(remind());
        save(wasOpen.set(isOpen));
      });
    });
    return [() => stop(), () => window.destroy(), () => reminder.destroy(), () => wasOpen.destroy()];
  });
  return () => {
    for (const remove of removers) remove();
  };
}
