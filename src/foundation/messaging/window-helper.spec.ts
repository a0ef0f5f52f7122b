import { expect, test } from 'vitest';
import { describeWindow } from './window-helper';

const page = 'http://localhost:4711/index.html';

test.each([
  [`${page}?windowtype=api&titlehidden=true`, { windowType: 'Api', titlebarHidden: true }],
  [`${page}?WindowType=TQ#top`, { windowType: 'Tq', titlebarHidden: false }],
  [`${page}?windowtype=call&windowtype=presence`, { windowType: 'Presence' }],
  [`${page}?windowtype=CcDashboard&hideTitleBarOverlay=true`, { titlebarOverlayHidden: true }],
  [`${page}?windowtype=tq&windowId=12&showMinMaxButtons=1`, { windowId: 12, showMinMaxButtons: true }],
  [`${page}?windowtype=tq&windowId=abc`, { windowId: undefined, drawWindowBorders: false }],
])('in the desktop host, %s tells its window', (address, expected) => {
  expect(describeWindow(address, true, false)).toMatchObject(expected);
});

test.each([
  ['?windowtype=api&titlehidden=true', false],
  ['?translationScope=nativeIos', true],
  ['?translationScope=NATIVE', false],
])('in a browser, %s is one window for everything', (query, titlebarHidden) => {
  expect(describeWindow(page + query, false, false)).toMatchObject({ windowType: 'Browser', titlebarHidden });
});

test('a desktop window that does not know what it is stops at once', () => {
  const unknown = `${page}?xwindowtype=call`;
  expect(() => describeWindow(unknown, true, false)).toThrow(`Unknown window type ${unknown} from url`);
});

test('the host and workers have no window', () => {
  expect(describeWindow(undefined, true, false)).toMatchObject({ windowType: undefined });
});
