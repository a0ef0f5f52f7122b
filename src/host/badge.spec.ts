import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { DataEventDispatcher } from '#foundation/contract/events';
import { showBadge } from './badge';
import { createTestWindow } from './windows/testing';
import { WindowList } from './windows/window-list';

vi.mock('electron', () => ({ nativeImage: { createFromDataURL: (url: string) => url } }));

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function setUp(platform: string) {
  const list = new WindowList();
  const count = new DataEventDispatcher(0);
  const shown: unknown[] = [];
  const open = (type: 'Api' | 'Tq') => {
    const { window, native } = createTestWindow(type);
    // The page gives back the text that it is to draw.
    const executeJavaScript = async (script: string) =>
      JSON.parse(script.match(/\("(.*)"\)$/)![0].slice(1, -1));
    Object.assign(native.webContents, { executeJavaScript });
    Object.assign(native, { setOverlayIcon: (...badge: unknown[]) => shown.push(badge) });
    list.add(window);
  };
  open('Api');
  open('Tq');
  const texts = { getText: (_key: string, value: unknown) => `${value} unread` };
  showBadge(count, { list, texts, platform, setAppBadge: (value) => shown.push(value) });
  const set = async (...values: number[]) => {
    shown.length = 0;
    for (const value of values) count.trigger(value);
    await vi.advanceTimersByTimeAsync(1000);
    return [...shown];
  };
  return { set, shown, open };
}

it('draws on the task bar buttons of Windows, also of a window that opens later', async () => {
  const { set, shown, open } = setUp('win32');
  await vi.advanceTimersByTimeAsync(1000);
  expect(await set(3)).toEqual([['3', '3 unread']]);
  expect(await set(4, 7, 120)).toContainEqual(['99+', '120 unread']);
  shown.length = 0;
  open('Tq');
  await vi.advanceTimersByTimeAsync(0);
  expect(shown).toEqual([
    ['99+', '120 unread'],
    ['99+', '120 unread'],
  ]);
  expect((await set(0)).at(-1)).toEqual([null, '']);
});

it('changes the badge of the application once a second at most', async () => {
  const { set } = setUp('darwin');
  expect(await set(1, 2, 3, 4, 5)).toEqual([5]);
});
