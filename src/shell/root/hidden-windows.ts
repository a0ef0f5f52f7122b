import type { Clock } from '#foundation/clock';
import type { IDataEvent, Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { NotificationService } from '#ui/frame/contract/notifications';
import type { StoredSetting, StoredSettingInfo } from '#ui/frame/contract/settings-store';

export const noReminder: StoredSettingInfo<boolean> = {
  key: 'no.windows.reminder.notification',
  storeLocation: 'Local',
  defaultValue: false,
};

/** While windows change places, there may be none for a moment. */
const settleMsecs = 2000;

const log = getLogger('HiddenWindows');

/** Who closes the last window should know that calls still arrive. */
export function remindOfHiddenWindows(
  notifications: NotificationService,
  allHidden: IDataEvent<boolean>,
  deactivated: StoredSetting<boolean>,
  clock: Clock,
): Remover {
  let cancel = () => {};
  const check = () => {
    if (!allHidden.value)
      notifications.removeMatches((shown) => shown.notificationType === 'AllWindowsClosed');
    if (!allHidden.value || deactivated.value) return;
    notifications.publishNotification({
      type: 'AllWindowsClosed',
      iconCssClass: 'icon-info tone-accent',
      lines: [{ key: 'check.runningBackground' }, { key: 'check.receivingCalls' }],
      expiresAfterDisplayedMs: 10_000,
      buttons: [{ messageKey: 'check.noMoreMessages', run: deactivate }],
    });
  };
  const deactivate = () => {
    deactivated.set(true).catch((error) => log.reason('Deactivate all windows hidden reminder', error)());
  };
  const remove = allHidden.on(() => {
    cancel();
    cancel = clock.after(settleMsecs, check);
  });
  return () => {
    cancel();
    remove();
    deactivated.destroy();
  };
}
