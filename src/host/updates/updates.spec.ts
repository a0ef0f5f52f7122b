import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { systemClock as clock } from '#foundation/clock';
import { AutoUpdateImpl } from './auto-update';
import type { UpdateInstaller } from './installer';
import { compareVersions } from './versions';

vi.mock('electron', () => ({ app: {} }));

it.each([
  ['2.10.1', '2.9.9', 1],
  ['1.2', '1.2.0', -1],
  ['1.2.3-beta', '1.2.3', 1],
  ['1.10', '1.9a', -1],
  ['1.2.3', '1.2.3', 0],
])('%s compared with %s is %d', (a, b, expected) => {
  expect(compareVersions(a, b)).toBe(expected);
});

describe('updates', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  const setUp = () => {
    const installer = {
      currentVersion: '1.0.0',
      setFeed: vi.fn(),
      check: vi.fn(async (): Promise<string | undefined> => '1.1.0'),
      download: vi.fn(async (progress: (percent: number) => void) => progress(50)),
      quitAndInstall: vi.fn(),
      forget: vi.fn(),
    } satisfies UpdateInstaller;
    const confirmQuit = vi.fn(async () => true);
    const parts = { installer, clock, confirmQuit, texts: { getText: (key: string) => key } };
    const updates = new AutoUpdateImpl({ ...parts, prepareQuit: async () => {}, platform: 'linux' });
    const told = { available: vi.fn(), downloaded: vi.fn(), info: vi.fn() };
    updates.updateAvailable.on(told.available);
    updates.updateDownloaded.on(told.downloaded);
    updates.updateInfo.on(told.info);
    const start = async (url = 'https://phone.example/') => {
      updates.start(url);
      await vi.advanceTimersByTimeAsync(0);
      return updates.autoUpdateStatus.value;
    };
    return { updates, installer, confirmQuit, told, start };
  };

  it('come from the server, are asked for, loaded and installed', async () => {
    const { updates, installer, confirmQuit, told, start } = setUp();
    expect(await start()).toBe('Available');
    expect(installer.setFeed).toHaveBeenCalledWith('https://phone.example/frontend/application/linux');
    expect(told.available).toHaveBeenCalledExactlyOnceWith('1.1.0');
    await updates.startDownload();
    expect([updates.autoUpdateStatus.value, updates.downloadProgress.value]).toEqual([
      'Downloaded',
      undefined,
    ]);
    confirmQuit.mockResolvedValueOnce(false);
    await updates.installUpdate();
    expect([updates.autoUpdateStatus.value, installer.quitAndInstall.mock.calls.length]).toEqual([
      'Downloaded',
      0,
    ]);
    await updates.installUpdate();
    expect(installer.quitAndInstall).toHaveBeenCalledOnce();
  });

  it('are never taken over a line that others can change', async () => {
    const { installer, start } = setUp();
    expect(await start('http://phone.example/')).toBe('InvalidUrl');
    expect(await start('https://localhost:8190/')).toBe('InvalidUrl');
    expect(installer.check).not.toHaveBeenCalled();
  });

  it('are looked for every five minutes until there is one', async () => {
    const { installer, start, updates } = setUp();
    installer.check.mockResolvedValueOnce('1.0.0').mockRejectedValueOnce(new Error('offline'));
    expect(await start()).toBe('None');
    await vi.advanceTimersByTimeAsync(300_000);
    expect(updates.autoUpdateStatus.value).toBe('None');
    await vi.advanceTimersByTimeAsync(900_000);
    expect([updates.autoUpdateStatus.value, installer.check.mock.calls.length]).toEqual(['Available', 3]);
  });

  it('that were declined or have failed come up again after three hours', async () => {
    const { updates, installer, told, start } = setUp();
    await start();
    updates.declineDownload('test');
    await vi.advanceTimersByTimeAsync(10_800_000);
    expect(updates.autoUpdateStatus.value).toBe('Available');
    installer.download.mockRejectedValueOnce(new Error('checksum mismatch'));
    await updates.startDownload();
    expect(updates.autoUpdateStatus.value).toBe('Error');
    expect(told.info.mock.lastCall?.[0]).toContain('autoupdate.downloadManually');
    await updates.installUpdate();
    expect(installer.quitAndInstall).not.toHaveBeenCalled();
  });

  it('are looked at once more when the offer is old', async () => {
    const { updates, installer, start } = setUp();
    await start();
    vi.advanceTimersByTime(600_000);
    installer.check.mockResolvedValueOnce(undefined);
    await updates.startDownload();
    expect([updates.autoUpdateStatus.value, installer.download.mock.calls.length]).toEqual(['None', 0]);
  });
});
