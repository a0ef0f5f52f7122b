import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ApiImpl } from '../api-state';
import type { MainWindowService, TimelineRequest } from '../contract/main-window';
import type { WindowOptions } from './factory';
import { OpenContent } from './open-content';
import { openIdResult } from './open-id';
import { loadBrowserWinUrlRetry } from './page-loading';
import { SettingsWindow } from './settings-window';
import { createTestWindow } from './testing';
import type { Window } from './window';
import { WindowList } from './window-list';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

describe('opening content', () => {
  /** Main windows with the timeline that each shows; `silent` stands for a page that still loads. */
  function setUp(shown: readonly (string | 'silent')[], ready = true) {
    const log: string[] = [];
    const windows = shown.map(() => createTestWindow('Tq').window);
    const create = vi.fn((): Window | undefined => {
      windows.push(createTestWindow('Tq').window);
      return windows.at(-1);
    });
    const jidOf = (timeline: TimelineRequest) => (timeline.kind === 'chat' ? timeline.jid : timeline.kind);
    const service = (window: Window) => {
      const index = windows.indexOf(window);
      return {
        focusTimeline: (timeline) =>
          shown[index] === 'silent'
            ? new Promise(() => {})
            : Promise.resolve(shown[index] === jidOf(timeline)),
        openTimeline: (timeline) => log.push(`${index} opens ${jidOf(timeline)}`),
        openContacts: (term) => log.push(`${index} searches ${term}`),
        openAppUrl: (url) => log.push(`${index} follows ${url}`),
      } as Partial<MainWindowService> as MainWindowService;
    };
    const api = new ApiImpl({ wentOnline: () => {}, cameBackOnline: () => {} });
    const logIn = () => api.triggerApiOnline({ online: true, userName: 'anna' });
    if (ready) logIn();
    const login = vi.fn();
    const content = new OpenContent({ all: () => windows, create, service, login }, api);
    return { content, log, create, login, logIn };
  }

  it('asks one window after the other who shows a timeline already', async () => {
    const { content, log, create } = setUp(['silent', 'anna@x', 'own']);
    const done = content.openTimeline('anna@x', false);
    await vi.advanceTimersByTimeAsync(2000);
    await done;
    await Promise.all([content.openTimeline('bert@x', false), vi.advanceTimersByTimeAsync(2000)]);
    expect(log).toEqual(['0 opens bert@x']);
    expect(create).not.toHaveBeenCalled();
  });

  it('asks a new window, which has its tabs of before, for what is to stand in front', async () => {
    const { content, log, create } = setUp([]);
    await content.openTimeline('anna@x', true);
    content.openContacts('berg');
    expect(log).toEqual(['0 opens anna@x', '0 searches berg']);
    expect(create).toHaveBeenCalledOnce();
  });

  it('keeps the latest link until somebody has logged in, however long that takes', async () => {
    const { content, log, login, logIn } = setUp([], false);
    void content.openAppUrl('linnet://open?app=Docu');
    void content.openAppUrl('linnet://open?app=Timeline');
    expect(login).toHaveBeenCalledTimes(2);
    await vi.advanceTimersByTimeAsync(600_000);
    logIn();
    await vi.advanceTimersByTimeAsync(0);
    expect(log).toEqual(['0 follows linnet://open?app=Timeline']);
  });

  it.each([
    ['nobody is logged in', 'anna@x', false],
    ['the address is none', '@x', true],
    ['the address is missing', '', true],
  ])('does nothing when %s', async (_, jid, ready) => {
    const { content, log, create } = setUp(['own'], ready);
    await content.openTimeline(jid, false);
    expect([log, create.mock.calls]).toEqual([[], []]);
  });
});

describe('the presence window', () => {
  function setUp() {
    const api = new ApiImpl({ wentOnline: () => {}, cameBackOnline: () => {} });
    api.triggerApiOnline({ online: true, userName: 'anna' });
    const list = new WindowList();
    const opened: (boolean | undefined)[] = [];
    const natives: ReturnType<typeof createTestWindow>['native'][] = [];
    const presence = new SettingsWindow('Presence', list, api, ({ alwaysOnTop }: WindowOptions) => {
      const { window, native } = createTestWindow('Presence');
      opened.push(alwaysOnTop);
      natives.push(native);
      list.add(window);
      native.on('closed', () => list.remove(window));
      return window;
    });
    return { presence, opened, natives };
  }

  it('opens by itself once, and again when the user wants it', () => {
    const { presence, opened } = setUp();
    presence.open(true);
    expect(opened, 'before the settings are known').toEqual([]);

    const settings = { openAtStart: true, alwaysOnTop: false };
    presence.updateSettings(settings);
    presence.close();
    presence.updateSettings(settings);
    presence.open();
    expect(opened).toEqual([false]);
    presence.show();
    expect(opened).toEqual([false, false]);
  });

  it('stays on top from the moment when the user wants it', () => {
    const { presence, natives } = setUp();
    presence.updateSettings({ openAtStart: true, alwaysOnTop: false });
    presence.updateSettings({ openAtStart: true, alwaysOnTop: true });
    expect(natives.map(({ calls }) => calls)).toEqual([['setAlwaysOnTop true']]);
  });
});

describe('the page of a window', () => {
  it('is tried five times', async () => {
    const load = vi.fn(() => Promise.reject(new Error('refused')));
    const loaded = expect(loadBrowserWinUrlRetry(load, () => false)).rejects.toThrow('refused');
    await vi.advanceTimersByTimeAsync(10_000);
    await loaded;
    expect(load).toHaveBeenCalledTimes(5);
  });

  it('is not tried again for a window that has closed', async () => {
    const load = vi.fn(() => Promise.reject(new Error('refused')));
    const loaded = expect(loadBrowserWinUrlRetry(load, () => load.mock.calls.length > 1)).rejects.toThrow(
      'closed',
    );
    await vi.advanceTimersByTimeAsync(10_000);
    await loaded;
    expect(load).toHaveBeenCalledTimes(2);
  });
});

it.each([
  ['https://pbx.example.com/v2/openid/result', {}],
  ['https://pbx.example.com/v2/openid/result?correlationId=', {}],
  ['https://pbx.example.com/v2/openid/result?correlationId=no+such%20user', { error: 'no such user' }],
  ['https://provider.example.com/?redirect=https://pbx.example.com/v2/openid/result', undefined],
  ['https://provider.example.com/#/v2/openid/result', undefined],
  ['about:blank', undefined],
])('reads the end of a login at a provider from %s', (url, result) => {
  expect(openIdResult(url)).toEqual(result);
});
