import { describe, expect, it } from 'vitest';
import type { LayoutingPreferences } from '#ui/frame/contract/app-type';
import type { AreaType } from '#ui/frame/contract/view-port';
import { FILL } from '../geometry/space';
import { defaultLayoutParameters, type LayoutParameters } from '../parameters';
import { type AppLayoutInput, LayoutInput, type ViewPort } from '../records';
import { calculateLayout, calculatePopups } from './calculator';
import { calcSidebarWidth } from './sidebar';
import { shareRest } from './sizes';

const areas: readonly AreaType[] = [
  'TopBar',
  'TabBar',
  'LeftBar',
  'Center',
  'RightBar',
  'Popup',
  'PopupImportant',
  'Navigation',
  'BottomBar',
];

function viewPort(windowWidth: number, fields: Partial<ViewPort> = {}): ViewPort {
  return {
    windowWidth,
    windowHeight: 800,
    visualViewportSize: { width: windowWidth, height: 800 },
    scrollbarWidth: 15,
    scrollbarWidthThin: 8,
    zoomPercentage: 100,
    print: false,
    desktopHost: false,
    keyboardVisible: false,
    keyboardPartOfInsets: false,
    keyboardHeight: 0,
    ...fields,
  };
}

let focus = 0;
function app(
  id: string,
  areaType: AreaType,
  preferences: LayoutingPreferences = {},
  fields: Partial<AppLayoutInput> = {},
): AppLayoutInput {
  return {
    id,
    areaType,
    preferences,
    standaloneAssociate: false,
    userMinimized: false,
    layoutingImportance: 0,
    lastFocusTimeMs: ++focus,
    titleBar: false,
    decoratorHeightTop: {},
    decoratorHeightBottom: {},
    decoratorVisibleTop: false,
    decoratorVisibleBottom: false,
    ...fields,
  };
}

function layout(windowWidth: number, apps: readonly AppLayoutInput[], fields: Partial<ViewPort> = {}) {
  const input = new LayoutInput(
    areas.map((areaType) => ({ id: areaType, areaType, titleBars: true })),
    apps,
    viewPort(windowWidth, fields),
    defaultLayoutParameters,
  );
  return calculatePopups(input, calculateLayout(input));
}

describe('side bars', () => {
  const parameters: LayoutParameters = {
    ...defaultLayoutParameters,
    sidebarWidthPercent: 25,
    sidebarMinWidth: 200,
    sidebarMarginMin: 10,
    sidebarMarginMax: 10,
  };
  it.each([
    ['as wide as their app', 220, 240],
    ['never too narrow', 180, 200],
    ['at their full share when the app does not fit', 300, 250],
  ])('are %s', (_, appWidth, expected) => {
    const apps = [app('a', 'LeftBar', { sizes: [{ width: appWidth }] })];
    expect(calcSidebarWidth(parameters, 'Large', viewPort(1000), apps)).toBe(expected);
  });

  it('fold the apps that nobody used for the longest time when there is no room', () => {
    const tall = { sizes: [{ width: 200, height: 400 }] };
    const output = layout(1400, [app('old', 'LeftBar', tall), app('new', 'LeftBar', tall)]);
    expect(output.getAppResult('old')?.space).toBeUndefined();
    expect(output.getAppResult('new')?.space).toMatchObject({ top: 56, bottom: 0 });
  });

  it('say which folded apps have no room beside one that never folds', () => {
    const height = (height: number) => ({ sizes: [{ width: 200, height }] });
    const fold = (calls: LayoutingPreferences) => {
      const apps = [app('short', 'LeftBar', height(200)), app('tall', 'LeftBar', height(400))];
      const output = layout(1400, [...apps, app('calls', 'LeftBar', { ...height(500), ...calls })]);
      return ['short', 'tall'].map((id) => !!output.getAppResult(id)?.noRoom);
    };
    expect(fold({ minimized: false })).toEqual([false, true]);
    expect(fold({})).toEqual([false, false]);
  });

  it('stack apps and let the last one reach the end', () => {
    const output = layout(1400, [
      app('a', 'LeftBar', { sizes: [{ width: 200, height: 100 }] }, { titleBar: true }),
      app('b', 'LeftBar', { sizes: [{ width: 200, height: 100 }] }),
    ]);
    expect(output.getAppResult('a')?.space).toMatchObject({ top: 104, height: 100 });
    expect(output.getAppResult('b')?.space).toMatchObject({ top: 204, bottom: 0 });
  });

  it('give what one app cannot use to the others', () => {
    const stretchable = (maxHeight?: number) => ({
      sizes: [{ width: 200, height: 50 }],
      stretchable: true,
      maxHeight,
    });
    const output = layout(1400, [
      app('short', 'LeftBar', stretchable(120)),
      app('long', 'LeftBar', stretchable()),
      app('last', 'LeftBar', stretchable(900)),
    ]);
    const heights = ['short', 'long'].map((id) => output.getAppResult(id)?.space?.height);
    expect(heights).toEqual([120, (800 - 56 - 120) / 2]);
  });
});

it('a rest that cannot be shared evenly goes to the first ones', () => {
  expect(shareRest(10, 3)).toEqual([4, 4, 3]);
  expect(shareRest(9, 3)).toEqual([3, 3, 3]);
});

describe('the window', () => {
  it('has its center between the bars', () => {
    const side = { sizes: [{ width: 300 }] };
    const output = layout(1400, [app('l', 'LeftBar', side), app('r', 'RightBar', side), app('c', 'Center')]);
    expect(output.result.layoutType).toBe('Large');
    expect(output.getAreaResultByType('Center')?.space).toMatchObject({
      left: 300,
      right: 300,
      top: 100,
      bottom: 0,
    });
    expect(output.getAreaResultByType('TabBar')).toMatchObject({
      tabIds: ['c'],
      space: { left: 300, width: 800 },
    });
  });

  it.each([
    [1400, 'RightBar'],
    [900, 'LeftBar'],
    [500, 'Center'],
  ])('%i pixels wide shows an app of the right bar in the %s', (windowWidth, area) => {
    const output = layout(windowWidth, [
      app('c', 'Center'),
      app('r', 'RightBar', { sizes: [{ width: 300 }] }),
    ]);
    expect(output.getAppResult('r')?.area).toBe(area);
  });

  it('gives the center the room of the bottom bar while the keyboard is shown', () => {
    const apps = [app('c', 'Center')];
    expect(layout(500, apps).getAreaResultByType('Center')?.space?.bottom).toBe(
      defaultLayoutParameters.bottomBarHeight,
    );
    const typing = layout(500, apps, { keyboardVisible: true, keyboardHeight: 300 });
    expect(typing.getAreaResultByType('BottomBar')).toBeUndefined();
    expect(typing.getAreaResultByType('Center')?.space?.bottom).toBe(0);
    expect(typing.result.interactionSafeSpace).toMatchObject({ height: 500 });
  });

  it('hides its bars behind a full-screen app', () => {
    const output = layout(500, [app('c', 'Center', { fullScreenOn: ['Small'] })], { portrait: false });
    expect(output.result.fullScreenAppId).toBe('c');
    expect(output.getAreaResultByType('TopBar')?.space).toBeUndefined();
    expect(output.getAreaResultByType('Center')?.space).toMatchObject({ top: 0, bottom: 0 });
  });
});

describe('the navigation of a small window', () => {
  it('leaves only its own popups', () => {
    const output = layout(500, [
      app('center', 'Center'),
      app('menu', 'Navigation'),
      app('ofMenu', 'Popup', {}, { associateOf: 'menu' }),
      app('ofCenter', 'Popup', {}, { associateOf: 'center' }),
    ]);
    expect(output.result.appOutput.map(({ id }) => id)).toEqual(['menu', 'ofMenu']);
  });

  it('is not shown twice', () => {
    const output = layout(500, [app('a', 'Navigation'), app('b', 'Navigation')]);
    expect(output.result.appOutput).toEqual([]);
  });
});

it('a popup that is too wide for a small window takes all of it', () => {
  const output = layout(500, [app('p', 'Popup', { sizes: [{ width: 520, height: 300 }] })]);
  expect(output.getAppResult('p')).toMatchObject({ fullScreenPopup: true, space: { left: 0, height: FILL } });
});

it('a popup that grows higher than the window stays beside its button', () => {
  const popupAlignBox = { left: 900, top: 100, width: 40, height: 32 };
  const left = (calculatedHeight: number) =>
    layout(1400, [
      app(
        'p',
        'Popup',
        { sizes: [{ width: 390 }] },
        { popupAlignBox, calculatedWidth: 390, calculatedHeight },
      ),
    ]).getAppResult('p')?.space?.left;
  expect(left(900)).toBe(left(700));
  expect(left(900)).toBeGreaterThan(940);
});

describe('details that a list has opened', () => {
  const list = () => app('list', 'Center', {}, { titleBar: true });
  const details = (fields: Partial<AppLayoutInput> = {}) =>
    app('details', 'Center', { sizes: [{ width: 420 }] }, { associateOf: 'list', titleBar: true, ...fields });

  it.each<[string, number, readonly AppLayoutInput[], readonly string[]]>([
    ['beside it in a wide window', 1400, [list(), details()], ['list', 'details']],
    ['beside it also when the list was used last', 1400, [details(), list()], ['list', 'details']],
    ['in its place where there is less room', 1000, [list(), details()], ['details']],
    ['not beside another app', 1400, [list(), details(), app('other', 'Center')], ['other']],
  ])('stand %s', (_, windowWidth, apps, shown) => {
    const { appOutput } = layout(windowWidth, apps).result;
    expect(appOutput.filter(({ space }) => space).map(({ id }) => id)).toEqual(shown);
  });

  it('are as wide as they wish, each below its title', () => {
    const output = layout(1400, [list(), details()]);
    expect(output.getAppResult('list')?.space).toMatchObject({ left: 0, width: 980, top: 148 });
    expect(output.getAppResult('details')?.space).toMatchObject({ left: 980, width: 420, top: 148 });
    expect(output.result.titleBarOutput.map(({ selectedAppId }) => selectedAppId)).toEqual([
      'list',
      'details',
    ]);
  });

  it('leave the list its own head, where it stands when it is alone', () => {
    const titled = app('list', 'Center', { bringsTitle: true }, { titleBar: true });
    const tops = [[titled], [titled, details()]].map(
      (apps) => layout(1400, apps).getAppResult('list')?.space?.top,
    );
    expect(tops).toEqual([100, 100]);
  });
});

it('popups lie above the navigation only when they were opened there', () => {
  const output = layout(1400, [
    app('menu', 'Navigation'),
    app('ofMenu', 'Popup', {}, { associateOf: 'menu' }),
    app('more', 'Popup', {}, { associateOf: 'ofMenu' }),
    app('center', 'Center'),
    app('ofCenter', 'Popup', {}, { associateOf: 'center' }),
  ]);
  const level = (id: string) => output.getAppResult(id)?.space?.zIndex ?? 0;
  expect(level('ofCenter')).toBeLessThan(level('menu'));
  expect(level('menu')).toBeLessThan(level('ofMenu'));
  expect(level('ofMenu')).toBeLessThan(level('more'));
});
