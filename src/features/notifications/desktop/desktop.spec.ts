// @vitest-environment node
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { systemClock as clock } from '#foundation/clock';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import type { AutoUpdateStatus } from '#host/contract/auto-update';
import type { DownloadInfo } from '#host/contract/downloads';
import { NotificationListImpl } from '../notification-list';
import { NotificationServiceImpl } from '../notification-service';
import { tellOfDownloads } from './downloads';
import { UpdateNotifications } from './updates';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function setUp() {
  const notifications = new NotificationServiceImpl(new NotificationListImpl(clock), 1, clock);
  const shown = async () => {
    await vi.advanceTimersByTimeAsync(5);
    return notifications.onChanged.value?.map(({ message, subMessages }) =>
      [message, ...subMessages].map((line) => line?.msg ?? line?.key).join(' '),
    );
  };
  const press = (index: number) =>
    notifications.triggerButtonByIndex(notifications.onChanged.value!.at(-1)!.id, index);
  return { notifications, shown, press };
}

it('follows a download, until the user closes it or it ends', async () => {
  const { notifications, shown, press } = setUp();
  const onDownloadInfo = new EventDispatcher<DownloadInfo>();
  const downloadAction = vi.fn(async () => {});
  tellOfDownloads(notifications, { onDownloadInfo, downloadAction });
  const tell = (state: DownloadInfo['state']) => {
    onDownloadInfo.trigger({ id: '1', url: 'u', filename: 'a.pdf', state, receivedBytes: 1, totalBytes: 2 });
    return shown();
  };
  expect(await tell('progressing')).toEqual(['a.pdf downloadInfo.progressing.percentage']);
  notifications.removeMatches(() => true);
  expect(await tell('progressing')).toEqual([]);
  expect(await tell('complete')).toEqual(['a.pdf downloadInfo.complete']);
  await tell('progressing');
  press(0);
  expect(downloadAction).toHaveBeenCalledExactlyOnceWith('1', 'cancel');
});

it('leads from a new version to the restart, with one question at a time', async () => {
  const { notifications, shown, press } = setUp();
  const updates = {
    updateAvailable: new DataEventDispatcher<string>(),
    autoUpdateStatus: new DataEventDispatcher<AutoUpdateStatus>('None'),
    downloadProgress: new DataEventDispatcher<number | undefined>(),
    updateDownloaded: new EventDispatcher<string>(),
    updateInfo: new EventDispatcher<string>(),
    startDownload: vi.fn(),
    declineDownload: vi.fn(),
    installUpdate: vi.fn(async () => {}),
    checkForAutoUpdates: vi.fn(),
  };
  const around = { updates, notifications, config: () => undefined, downloadInstaller: vi.fn() };
  new UpdateNotifications({ ...around, publishAutoUpdateNotificationNow: async () => true });
  updates.autoUpdateStatus.trigger('Available');
  updates.updateAvailable.trigger('1.1.0');
  expect(await shown()).toEqual(['host.update.info host.update.downloadLatestNow']);
  press(0);
  expect([updates.startDownload, updates.declineDownload].map((spy) => spy.mock.calls.length)).toEqual([
    1, 0,
  ]);

  updates.autoUpdateStatus.trigger('Downloading');
  updates.downloadProgress.trigger(0);
  expect(await shown()).toEqual(['host.updateProgress.0']);
  press(0);
  updates.downloadProgress.trigger(41.2);
  expect(await shown()).toEqual(['host.updateProgress host.update.willUpdateAfterDownload']);
  expect(notifications.onChanged.value?.[0]?.message?.args).toBe(42);
  updates.downloadProgress.trigger(undefined);
  updates.updateDownloaded.trigger('1.1.0');
  expect(await shown()).toEqual([]);
  expect(updates.installUpdate).toHaveBeenCalledOnce();
});
