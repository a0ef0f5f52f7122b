import type { IDataEvent, Remover } from '../../../foundation/contract/events';
import { getLogger } from '../../../foundation/contract/logging';
import type { WindowType } from '../../../foundation/contract/windows';
import type { NotificationService } from '../../notifications/contract/notifications';
import { osIntegrationSettings as settings } from '../contract/os-integration-settings';
import type { SettingsStoreService } from '../contract/settings-store';

const log = getLogger('OfferAutostart');

const offers = [
  {
    type: 'Presence',
    window: settings.presenceWindowSettings,
    reminder: settings.presenceWinAutostartReminder,
    titleKey: 'window.presence.long',
  },
  {
    type: 'CcDashboard',
    window: settings.ccDashboardWindowSettings,
    reminder: settings.ccDashboardWinAutostartReminder,
    titleKey: 'window.ccDashboard',
  },
] as const;

/** Who opens one of these windows by hand may want it every day. */
export function offerAutostart(
  notifications: Pick<NotificationService, 'publish'>,
  openWindows: IDataEvent<ReadonlyMap<WindowType, boolean>>,
  store: Pick<SettingsStoreService, 'dataEvent'>,
): Remover {
  const removers = offers.flatMap(({ type, titleKey, ...stored }) => {
    const [window, reminder] = [store.dataEvent(stored.window), store.dataEvent(stored.reminder)];
    const save = (saved: Promise<unknown>) => void saved.catch((error) => log.reason(titleKey, error)());
    let wasOpen = false;
    const remind = async () => {
      const [{ openAtStart }, wanted] = await Promise.all([window.awaitDefined(), reminder.awaitDefined()]);
      if (openAtStart || !wanted) return;
      notifications.publish({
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
    const stop = openWindows.on((open) => {
      const isOpen = !!open.get(type);
      if (isOpen && !wasOpen) save(remind());
      wasOpen = isOpen;
    });
    return [stop, () => window.destroy(), () => reminder.destroy()];
  });
  return () => {
    for (const remove of removers) remove();
  };
}
