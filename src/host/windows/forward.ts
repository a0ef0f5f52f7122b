import type { WindowType } from '#foundation/contract/windows';

type Candidate = { readonly windowId: number; readonly focused: boolean };

export interface Situation<W extends Candidate> {
  readonly userLoggedIn: boolean;
  readonly mfaRequired: boolean;
  readonly hasActiveCalls: boolean;
  readonly lastFocusedWindowId: number | undefined;
  readonly window: (type: WindowType) => W | undefined;
}

/** Which window the user gets on activating the application: a login, a window, or else a main window. */
export function chooseForward<W extends Candidate>(situation: Situation<W>): 'Login' | 'Tq' | W {
  if (!situation.userLoggedIn || situation.mfaRequired) return 'Login';
  const inBackground = (type: WindowType) => {
    const window = situation.window(type);
    return window?.focused ? undefined : window;
  };
  const wasLast = (window: W | undefined) => window && window.windowId === situation.lastFocusedWindowId;

  const call = inBackground('Call');
  if (call && (situation.hasActiveCalls || wasLast(call))) return call;
  return [inBackground('Presence'), inBackground('CcDashboard')].find(wasLast) ?? 'Tq';
}

interface Focusable {
  readonly windowId: number;
  readonly focused: boolean;
  readonly lastFocusTimestamp: number;
}

/** The main window used last; of those never used, the oldest. */
export function latestMainWindow<W extends Focusable>(
  windows: readonly W[],
  lastFocusedTqWindowId: number | undefined,
): W | undefined {
  return windows.find(({ windowId }) => windowId === lastFocusedTqWindowId) ?? latest(windows);
}

/** The window that has the focus, else the one that had it last. */
export function findFocusedWindowIn<W extends Focusable>(windows: readonly W[]): W | undefined {
  return windows.find(({ focused }) => focused) ?? latest(windows);
}

function latest<W extends Focusable>([first, ...others]: readonly W[]): W | undefined {
  if (!first) return undefined;
  return others.reduce(
    (best, window) => (window.lastFocusTimestamp > best.lastFocusTimestamp ? window : best),
    first,
  );
}
