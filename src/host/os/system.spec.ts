import { EventEmitter } from 'node:events';
import { appendFileSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { systemClock as clock } from '#foundation/clock';
import type { DownloadInfo } from '../contract/downloads';
import { Autostart, loginItem } from './autostart';
import { Downloads } from './downloads';
import { GlobalShortcuts } from './global-shortcuts';
import { LinkHandlers } from './link-handlers';
import { phoneNumberIn } from './marked-number';
import type { NotificationState } from './notification-state';
import { SystemState } from './system-state';

vi.mock('electron', () => ({ app: {}, clipboard: {} }));

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

describe('global shortcuts', () => {
  const setUp = (register = vi.fn((_keys: string, _pressed: () => void) => true)) => {
    const system = { register, unregister: vi.fn() };
    const shortcuts = new GlobalShortcuts(system, () => true, clock);
    const pressed = vi.fn();
    shortcuts.onHotkey.on(pressed);
    return { system, shortcuts, pressed, press: () => register.mock.lastCall?.[1]() };
  };

  it('are registered once for all windows, until the last one lets go', async () => {
    const { system, shortcuts } = setUp();
    await shortcuts.registerHotkey('Alt+D', 1);
    await shortcuts.registerHotkey('Alt+D', 2);
    expect(shortcuts.checkHotkey('Alt+D')).toBe(true);
    shortcuts.release(1);
    expect([system.register.mock.calls.length, system.unregister.mock.calls.length]).toEqual([1, 0]);
    shortcuts.unregisterHotkey('Alt+D', 2);
    expect(system.unregister).toHaveBeenCalledOnce();
  });

  it('work right after another one, and count once, however long they are held down', async () => {
    const { system, shortcuts, pressed } = setUp();
    for (const keys of ['Alt+M', 'Alt+H']) await shortcuts.registerHotkey(keys, 1);
    const [mute, hangUp] = system.register.mock.calls.map(([, press]) => press);
    const heldDown = [500, ...Array.from({ length: 30 }, () => 33)];
    for (const msecs of [0, ...heldDown, 300]) {
      vi.advanceTimersByTime(msecs);
      mute!();
    }
    hangUp!();
    expect(pressed.mock.calls).toEqual([['Alt+M'], ['Alt+M'], ['Alt+H']]);
  });

  it('that another program keeps are given up after ten attempts', async () => {
    const { system, shortcuts } = setUp(vi.fn(() => false));
    const failed = [1, 2].map((window) =>
      expect(shortcuts.registerHotkey('Alt+D', window)).rejects.toThrow("Hotkey 'Alt+D'"),
    );
    await vi.advanceTimersByTimeAsync(9000);
    await Promise.all(failed);
    expect(system.register).toHaveBeenCalledTimes(10);
    expect(await shortcuts.checkHotkeyTrigger('Alt+D', 2000)).toBe(false);
  });

  it('that the system does not understand fail each time', async () => {
    const { shortcuts } = setUp(
      vi.fn(() => {
        throw new TypeError('conversion failure');
      }),
    );
    const register = () => shortcuts.registerHotkey('Altt+D', 1);
    await expect(register()).rejects.toThrow('conversion');
    await expect(register()).rejects.toThrow('conversion');
  });
});

it('a download is followed to its end, and can be cancelled until then', async () => {
  const downloads = new Downloads();
  const told: DownloadInfo['state'][] = [];
  downloads.onDownloadInfo.on(({ state }) => told.push(state));
  const item = Object.assign(new EventEmitter(), {
    getURL: () => 'https://phone.example/a.pdf',
    getFilename: () => 'a.pdf',
    getReceivedBytes: () => 1,
    getTotalBytes: () => 2,
    isPaused: vi.fn(() => false),
    canResume: () => false,
    cancel: vi.fn(),
    pause: vi.fn(),
    resume: vi.fn(),
  });
  downloads.onNewDownloadItem(item as never);
  item.isPaused.mockReturnValueOnce(true);
  item.emit('updated', {}, 'progressing');
  await expect(downloads.downloadAction('1', 'resume')).rejects.toThrow("Can't resume download 1");
  await downloads.downloadAction('1', 'cancel');
  item.emit('done', {}, 'cancelled');
  await expect(downloads.downloadAction('1', 'cancel')).rejects.toThrow('Unknown download item 1');
  expect(told).toEqual(['progressing', 'paused', 'cancelled']);
  expect(item.cancel).toHaveBeenCalledOnce();
});

it.runIf(process.platform === 'linux')(
  'autostart is on after the first start, and off once the user has switched it off in the system',
  async () => {
    const folder = mkdtempSync(join(tmpdir(), 'autostart-'));
    vi.stubEnv('XDG_CONFIG_HOME', folder);
    const service = new Autostart(loginItem('Sample'));
    const { autostart } = service;
    await service.start(Promise.resolve(true));
    expect(autostart.value).toBe(true);
    appendFileSync(join(folder, 'autostart/Sample.desktop'), 'Hidden=true\n');
    await service.start(Promise.resolve(false));
    expect(autostart.value).toBe(false);
    expect([await autostart.set(true), await autostart.set(false)]).toEqual([true, false]);
    vi.unstubAllEnvs();
    rmSync(folder, { recursive: true });
  },
);

it('autostart says why the system refused', async () => {
  const item = { isEnabled: async () => false, enable: vi.fn(async () => {}), disable: vi.fn() };
  const autostart = new Autostart(item, 'win32');
  const failed = vi.fn();
  autostart.autostartFailure.on(failed);
  expect([await autostart.autostart.set(false), item.disable.mock.calls.length]).toEqual([false, 0]);
  expect([await autostart.autostart.set(true), item.enable.mock.calls.length]).toEqual([false, 1]);
  expect(failed).toHaveBeenCalledExactlyOnceWith('warn.os.autostart.registryEditDisabled');
});

it('links of the phone kinds lead here, by what Windows reads', async () => {
  const values = new Map([['Software\\Classes\\tel\\shell\\open\\command:', '"other.exe"']]);
  const registry = {
    hasKey: () => true,
    get: (_root: string, path: string, name: string) => values.get(`${path}:${name}`),
    set: (_root: string, path: string, name: string, data: string) =>
      void values.set(`${path}:${name}`, data),
  };
  const system = {
    isDefaultProtocolClient: () => false,
    setAsDefaultProtocolClient: vi.fn(() => true),
    removeAsDefaultProtocolClient: vi.fn(() => true),
  };
  const about = {
    customScheme: 'linnet',
    appName: 'Linnet',
    displayName: 'Linnet',
    program: 'C:\\linnet.exe',
  };
  const links = new LinkHandlers({ ...about, installed: true, system, registry });
  expect(await links.isTelephonyHandler()).toBe(false);
  expect(await links.registerAsTelephonyHandler()).toBe(true);
  expect(values.get('Software\\Classes\\tel\\shell\\open\\command:')).toBe('"C:\\linnet.exe" "%1"');
  expect(values.get('Software\\Linnet\\Capabilities\\URLAssociations:sip')).toBe('Linnet.sip');
  expect(await links.deregisterAsTelephonyHandler()).toBe(true);
  expect(await links.isTelephonyHandler()).toBe(false);
});

describe('the state of the system', () => {
  const setUp = (query: () => Promise<NotificationState>) => {
    const idle = { seconds: 0 };
    const state = new SystemState({ idleSeconds: () => idle.seconds, notificationState: query, clock });
    return { state, idle };
  };

  it('tells who has left, by the times of user and administrators', async () => {
    const { state, idle } = setUp(async () => 'Accepts');
    const after = async (seconds: number) => {
      idle.seconds = seconds;
      await vi.advanceTimersByTimeAsync(1000);
      return state.osIdleState.value;
    };
    expect([await after(299), await after(300), await after(3600)]).toEqual([
      'Active',
      'Idle',
      'ExtendedIdle',
    ]);
    state.configure({}, { osIdleTimeoutMsecs: 60_000 });
    expect(await after(60)).toBe('Idle');
    state.configure({ osIdleTimeoutMsecs: 120_000 }, { osIdleTimeoutMsecs: 60_000 });
    expect(await after(60)).toBe('Active');
    state.lock(true);
    expect(await after(60)).toBe('Locked');
    state.destroy();
  });

  it('is "do not disturb" only for what the user counts as that', async () => {
    const { state } = setUp(async () => 'PresentationMode');
    await vi.advanceTimersByTimeAsync(1000);
    expect(state.osDoNotDisturbMode.value).toBe(true);
    state.configure({ dndOnPresentationMode: false }, {});
    expect(state.osDoNotDisturbMode.value).toBe(false);
    state.destroy();
  });

  it('is not asked for a while after the system hung three times', async () => {
    const query = vi.fn(() => new Promise<NotificationState>(() => {}));
    const { state } = setUp(query);
    await vi.advanceTimersByTimeAsync(60_000);
    expect(query).toHaveBeenCalledTimes(3);
    await vi.advanceTimersByTimeAsync(245_000);
    expect(query.mock.calls.length).toBeGreaterThan(3);
    state.destroy();
  });
});

it.each([
  [['+49 221 4710-143'], '+49 221 4710-143'],
  [['  tel:+492214710143 \n'], '+492214710143'],
  [['Mit freundlichen Grüßen', '(0221) 4710'], '(0221) 4710'],
  [['4711 Kölnisch Wasser'], undefined],
  [['12 34 56 78 '.repeat(9)], undefined],
  [[''], undefined],
])('finds in the marked texts %j the number %s', (texts, number) => {
  expect(phoneNumberIn(texts)).toBe(number);
});
