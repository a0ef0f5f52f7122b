import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { systemClock as clock } from '#foundation/clock';
import { AutoUpdateImpl } from './auto-update';
import type { UpdateInstaller } from './installer';

vi.mock('electron', () => ({ app: {} }));

describe('updates', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  const setUp = (platform: NodeJS.Platform = 'linux') => {
    const installer = {
      currentVersion: '1.0.0',
      setFeed: vi.fn(),
      check: vi.fn(async (): Promise<string | undefined> => '1.1.0'),
      download: vi.fn(async (progress: (percent: number) => void) => progress(50)),
      quitAndInstall: vi.fn(() => new Promise<never>(() => {})),
      forget: vi.fn(),
    } satisfies UpdateInstaller;
    const confirmQuit = vi.fn(async () => true);
    const windows = { markQuitting: vi.fn(), stay: vi.fn() };
    const texts = { getText: (key: string) => key };
    const updates = new AutoUpdateImpl({ installer, clock, confirmQuit, texts, ...windows, platform });
    const told = { available: vi.fn(), downloaded: vi.fn(), info: vi.fn() };
    updates.updateAvailable.on(told.available);
    updates.updateDownloaded.on(told.downloaded);
    updates.updateInfo.on(told.info);
    const start = async (url = 'https://phone.example/') => {
      updates.start(url);
      await vi.advanceTimersByTimeAsync(0);
      return updates.autoUpdateStatus.value;
    };
    return { updates, installer, confirmQuit, windows, told, start };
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
    void updates.installUpdate();
    await vi.advanceTimersByTimeAsync(0);
    expect(installer.quitAndInstall).toHaveBeenCalledOnce();
  });

  it('leave an application that works when the installation fails', async () => {
    const { updates, installer, windows, told, start } = setUp();
    await start();
    await updates.startDownload();
    installer.quitAndInstall.mockRejectedValueOnce(new Error('no password'));
    await updates.installUpdate();
    expect(windows.markQuitting).toHaveBeenCalledBefore(installer.quitAndInstall);
    expect(windows.stay).toHaveBeenCalledAfter(installer.quitAndInstall);
    expect(installer.forget).toHaveBeenCalledOnce();
    expect(told.info).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('autoupdate.downloadManually'));
  });

  it.each([
    ['linux', 'http://phone.example/', 'updateCheckUnprotected'],
    ['linux', 'https://localhost:8190/', 'updateCheckNoUrl'],
    ['win32', 'http://192.168.0.5:8190/', undefined],
  ] as const)('on %s from %s: refused with %s', async (platform, url, refusal) => {
    const { updates, installer, told, start } = setUp(platform);
    expect(await start(url)).toBe(refusal ? 'InvalidUrl' : 'Available');
    await updates.checkForAutoUpdates();
    expect(told.info.mock.calls.flat()).toEqual(refusal ? [`autoupdate.${refusal}`] : []);
    expect(installer.check).toHaveBeenCalledTimes(refusal ? 0 : 1);
  });

  it('are not said to be missing when the server has not answered', async () => {
    const { updates, installer, told, start } = setUp();
    installer.check.mockResolvedValue('1.0.0');
    await start();
    await updates.checkForAutoUpdates();
    installer.check.mockRejectedValueOnce(new Error('offline'));
    await updates.checkForAutoUpdates();
    expect(told.info.mock.calls.flat()).toEqual(['autoupdate.noUpdateAvailable', 'autoupdate.checkFailed']);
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
