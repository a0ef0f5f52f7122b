import { expect, it } from 'vitest';
import type { WindowType } from '#foundation/contract/windows';
import { chooseForward, findFocusedWindowIn, latestMainWindow } from './forward';

const ids = { Call: 1, Presence: 2, CcDashboard: 3 } as const;

interface Case {
  readonly open?: (keyof typeof ids)[];
  readonly focused?: keyof typeof ids;
  readonly last?: keyof typeof ids;
  readonly hasActiveCalls?: boolean;
  readonly userLoggedIn?: boolean;
  readonly mfaRequired?: boolean;
}

it.each<[string, Case, string]>([
  ['nobody is logged in', { userLoggedIn: false, open: ['Call'], hasActiveCalls: true }, 'Login'],
  ['the second factor is missing', { mfaRequired: true }, 'Login'],
  ['nothing else is open', {}, 'Tq'],
  ['a call runs', { open: ['Call', 'Presence'], last: 'Presence', hasActiveCalls: true }, 'Call'],
  ['a call runs in front', { open: ['Call'], focused: 'Call', hasActiveCalls: true }, 'Tq'],
  ['the call window was used last', { open: ['Call'], last: 'Call' }, 'Call'],
  ['the call window is open, but was not used last', { open: ['Call'] }, 'Tq'],
  ['the presence window was used last', { open: ['Call', 'Presence'], last: 'Presence' }, 'Presence'],
  ['the dashboard was used last', { open: ['Presence', 'CcDashboard'], last: 'CcDashboard' }, 'CcDashboard'],
  ['the window used last has closed', { open: ['Presence'], last: 'CcDashboard' }, 'Tq'],
])('comes forward when %s', (_, situation, expected) => {
  const { open = [], focused, last } = situation;
  const forward = chooseForward({
    userLoggedIn: true,
    mfaRequired: false,
    hasActiveCalls: false,
    ...situation,
    lastFocusedWindowId: last && ids[last],
    window: (type: WindowType) => {
      const known = type as keyof typeof ids;
      return open.includes(known) ? { type, windowId: ids[known], focused: focused === type } : undefined;
    },
  });
  expect(typeof forward === 'string' ? forward : forward.type).toBe(expected);
});

it('finds the main window used last, also after that one has closed', () => {
  const window = (windowId: number, lastFocusTimestamp: number, focused = false) => ({
    windowId,
    lastFocusTimestamp,
    focused,
  });
  const windows = [window(1, 0), window(2, 50), window(3, 20)];
  expect(latestMainWindow(windows, 3)?.windowId).toBe(3);
  expect(latestMainWindow(windows, 9)?.windowId).toBe(2);
  expect(latestMainWindow([window(1, 0), window(2, 0)], undefined)?.windowId).toBe(1);
  expect(findFocusedWindowIn([...windows, window(4, 10, true)])?.windowId).toBe(4);
  expect(latestMainWindow([], 1)).toBeUndefined();
});
