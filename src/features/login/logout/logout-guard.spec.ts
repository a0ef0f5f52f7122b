import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { EventDispatcher } from '#foundation/contract/events';
import { LogoutServiceImpl, type LogoutSurroundings } from './logout-guard';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function setUp(around: Partial<LogoutSurroundings> = {}) {
  const onLogoutDone = new EventDispatcher();
  const resets = new Map<number, () => void>();
  const login = { logout: vi.fn(() => void setTimeout(() => onLogoutDone.trigger(), 100)) };
  const windows = { forceQuit: vi.fn() };
  const ask = vi.fn(async () => true);
  const guard = new LogoutServiceImpl('API', {
    login,
    windows,
    ask,
    end: async (tell: () => void) => tell(),
    api: { onLogoutDone },
    texts: { getTranslation: (key: string) => key },
    ipc: { registerOnWindowReset: (window: number, forget: () => void) => resets.set(window, forget) },
    ...around,
  } as Partial<LogoutSurroundings> as never);
  return { guard, login, windows, ask, resets };
}

it('lets everything through while nothing runs', async () => {
  const { guard, windows, ask } = setUp();
  expect(await guard.quit(true)).toBe(true);
  expect(windows.forceQuit).toHaveBeenCalled();
  expect(ask).not.toHaveBeenCalled();
});

it('refuses without asking, or asks with all that runs, what was registered first', async () => {
  const { guard, login, ask } = setUp({ hasOpenCall: () => true, downloadsUpdate: () => true });
  const finish = guard.preventLogout('Upload');
  expect(await guard.logout(false, false, 'UnencryptedCache')).toBe(false);
  expect(login.logout).not.toHaveBeenCalled();

  const running = ['logoutConfirmation.openWebRtcCall', 'logoutConfirmation.updateDownloading'];
  const answer = guard.logout(true, true, 'All');
  await vi.runAllTimersAsync();
  expect(await answer).toBe(true);
  expect(ask).toHaveBeenCalledWith('UserLogout', ['Upload', ...running], expect.anything());
  expect(login.logout).toHaveBeenCalledWith(true, 'All');
  finish();
  expect(await guard.getLogoutPreventingMessages()).toEqual(running);
});

it('asks about a window that closes only when something runs in it', async () => {
  const { guard, ask } = setUp({ hasOpenCall: () => true });
  guard.addPreventLogoutMessage('5_upload', 'Upload');
  expect(await guard.confirmWindowClose(6)).toBe(true);
  expect(ask).not.toHaveBeenCalled();
  await guard.confirmWindowClose(5);
  expect(ask).toHaveBeenCalledWith('WindowClose', ['Upload'], expect.anything());
});

it('asks one question at a time, and the next one after a question that was never answered', async () => {
  let disappear = (_: boolean) => {};
  const ask = vi.fn(() => new Promise<boolean>((resolve) => (disappear = resolve)));
  const { guard } = setUp({ ask, hasOpenCall: () => true });
  const first = guard.quit(true);
  await vi.advanceTimersByTimeAsync(0);
  expect(await guard.confirmLogoutOrClose('LanguageSwitch')).toBe(false);
  disappear(false);
  expect(await first).toBe(false);
  void guard.quit(true);
  await vi.advanceTimersByTimeAsync(0);
  expect(ask).toHaveBeenCalledTimes(2);
});

it('closes a window in which nothing runs whatever else is asked, and takes away a question without a reason', async () => {
  let inCall = true;
  const ask = vi.fn(
    (_reason, _messages, obsolete: AbortSignal) =>
      new Promise<boolean>((resolve) => obsolete.addEventListener('abort', () => resolve(false))),
  );
  const { guard } = setUp({ ask, hasOpenCall: () => inCall });
  const logout = guard.logout(true, false, 'All');
  expect(await guard.confirmWindowClose(5)).toBe(true);
  inCall = false;
  await vi.advanceTimersByTimeAsync(1000);
  expect(await logout).toBe(false);
});

it('says that a logout failed when the server does not confirm it', async () => {
  const { guard } = setUp({ login: { logout: () => {} } as never });
  const answer = guard.forceLogout(false, 'UnencryptedCache');
  await vi.runAllTimersAsync();
  expect(await answer).toBe(false);
});

it('forgets what a window had registered when it closes or crashes', async () => {
  const { guard, resets } = setUp();
  guard.addPreventLogoutMessage('7_a', 'Upload');
  guard.addPreventLogoutMessage('7_b', 'Upload');
  guard.addPreventLogoutMessage('12_a', 'Recording');
  expect(await guard.getLogoutPreventingMessages()).toEqual(['Upload', 'Upload', 'Recording']);
  resets.get(7)?.();
  expect(await guard.getLogoutPreventingMessages()).toEqual(['Recording']);
});
