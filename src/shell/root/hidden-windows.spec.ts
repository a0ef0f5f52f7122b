import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { NotificationListImpl } from '#features/notifications/notification-list';
import { NotificationServiceImpl } from '#features/notifications/notification-service';
import { systemClock } from '#foundation/clock';
import { DataEventDispatcher, SettableDataEventDispatcher } from '#foundation/contract/events';
import { remindOfHiddenWindows } from './hidden-windows';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('tells who closed the last window that the application goes on, until they do not want to know', async () => {
  const notifications = new NotificationServiceImpl(new NotificationListImpl(systemClock), 1, systemClock);
  const hidden = new DataEventDispatcher(false);
  const deactivated = new SettableDataEventDispatcher<boolean>(undefined, true, false);
  remindOfHiddenWindows(notifications, hidden, deactivated as never, systemClock);
  const shown = () => notifications.onChanged.value?.map(({ notificationType }) => notificationType);
  const change = async (allHidden: boolean, msecs: number) => {
    hidden.trigger(allHidden);
    await vi.advanceTimersByTimeAsync(msecs);
    return shown();
  };

  expect(await change(true, 1900)).toEqual([]);
  expect(await change(false, 1900)).toEqual([]);
  expect(await change(true, 2100)).toEqual(['AllWindowsClosed']);
  expect(await change(false, 2100)).toEqual([]);

  await change(true, 2100);
  notifications.triggerButtonByIndex(notifications.onChanged.value![0]!.id, 0);
  expect(await change(false, 2100)).toEqual([]);
  expect(await change(true, 2100)).toEqual([]);
});
