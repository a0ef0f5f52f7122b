import { Component, inject } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { AppRef, type AppType, type KeepOpenMode } from '#ui/frame/contract/layout';
import type { LayoutState } from '../state/layout-state';
import { openTestWindow } from '../testing';
import { closeOldTabs, type MemoryLevel } from './old-tabs';
import { Saving } from './saving';
import * as windowState from './window-state';

@Component({ template: '' })
class NoteApp {
  readonly app: AppRef<Note> = inject(AppRef);
  restoring: boolean | undefined;

  afterAppInitialized(restoring: boolean): void {
    this.restoring = restoring;
  }
}
interface Note {
  readonly text: string;
  readonly colour: string;
}
const note: AppType<Note, NoteApp> = {
  name: 'Note',
  load: async () => NoteApp,
  createSettings: () => ({ text: '', colour: 'yellow' }),
};

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  TestBed.resetTestingModule();
});

async function setUp() {
  const window = await openTestWindow();
  window.registry.addAppType(note);
  return window;
}

it('a window comes back as it was left', async () => {
  const first = await setUp();
  const room = (await first.layout.openApp('Center', 'room', note, { text: 'Hello', colour: 'red' }))!;
  await first.layout.openApp('PopupImportant', 'call', note);
  await first.layout.openApp('LeftBar', 'list', note);
  room.appSettings.update((settings) => ({ ...settings, text: 'Hello again' }));
  first.layout.toggleMinimize('list');
  first.layout.selectApp('room');
  await room.openAssociatePopup(undefined, 'card', note);
  room.backToTarget.set(first.layout.getAppRef('list'));
  room.hideSidebars.set(true);
  await first.settle();
  const saved = JSON.parse(JSON.stringify(windowState.getWindowState(first.layout.state)));
  TestBed.resetTestingModule();

  const { layout, settle } = await setUp();
  expect(await layout.loadState(saved)).toBe(true);
  await settle();
  expect(layout.getAllAppRefs().map(({ appId }) => appId)).toEqual(['room', 'list', 'room-card']);
  expect(layout.centerAppRef()?.appSettings()).toEqual({ text: 'Hello again', colour: 'red' });
  const [list, again] = [layout.getAppRef('list'), layout.getAppRef('room')];
  expect([again?.backToTarget(), again?.hideSidebars()]).toEqual([list, true]);
  again?.hideSidebars.set(false);
  await settle();
  expect(list?.layoutInfo().minimized).toBe(true);
  expect(layout.getAppRef('room-card')?.associateOf).toBe('room');
  expect(layout.getAppRefsByType(note)[0]?.instance.restoring).toBe(true);
  expect((await layout.openApp('Center', 'new', note))?.instance.restoring).toBe(false);
});

const entry = { type: 'Note', area: 'Center', sortValue: 1, lastFocusTimeMs: 1 };
it.each<[string, unknown, readonly string[]]>([
  ['nothing', undefined, []],
  ['something else', [1, 2], []],
  ['apps that no longer exist', { apps: { a: { ...entry, type: 'Gone' }, b: entry } }, ['b']],
  ['places that never existed', { apps: { a: { ...entry, area: 'Roof' }, b: entry } }, ['b']],
  ['apps without their owner', { apps: { a: { ...entry, associateOf: 'x' }, b: entry } }, ['b']],
  [
    'apps that own each other',
    { apps: { a: { ...entry, associateOf: 'b' }, b: { ...entry, associateOf: 'a' } } },
    [],
  ],
  [
    'owners that come later',
    { apps: { a: { ...entry, associateOf: 'b' }, b: { ...entry, sortValue: 2 } } },
    ['a', 'b'],
  ],
  [
    'numbers that are none',
    { apps: { a: { ...entry, sortValue: 'x', lastFocusTimeMs: null, popupBox: 7 } } },
    ['a'],
  ],
])('a stored state with %s brings back what is usable', async (_, stored, expected) => {
  const { layout } = await setUp();
  expect(await layout.loadState(stored)).toBe(expected.length > 0);
  expect(layout.getAllAppRefs().map(({ appId }) => appId)).toEqual(expected);
  expect(layout.loadingState()).toBe(false);
});

it('what was in sight comes first, and the others behind it keep their order', async () => {
  const first = await setUp();
  for (const id of ['a', 'b', 'c']) await first.layout.openApp('Center', id, note);
  await first.layout.openApp('RightBar', 'list', note);
  await first.layout.getAppRef('a')!.openAssociateApp('RightBar', 'members', note);
  first.layout.selectApp('b');
  const saved = windowState.getWindowState(first.layout.state);
  TestBed.resetTestingModule();

  const { layout, settle } = await setUp();
  const created = vi.spyOn(NoteApp.prototype, 'afterAppInitialized');
  await layout.loadState(saved);
  await settle();
  const inOrder = (created.mock.contexts as NoteApp[]).map(({ app }) => app.appId);
  expect(inOrder).toEqual(['list', 'b', 'a', 'a-members', 'c']);
  expect(layout.getAllAppRefs().map(({ appId }) => appId)).toEqual(['a', 'b', 'c', 'list', 'a-members']);
});

it('settings of an older version are completed', async () => {
  const { layout } = await setUp();
  await layout.loadState({ apps: { a: entry }, settings: { a: { text: 'Old' } } });
  expect(layout.getAppRef('a')?.appSettings()).toEqual({ text: 'Old', colour: 'yellow' });
});

describe('saving', () => {
  beforeEach(() => {
    vi.useFakeTimers();
    vi.spyOn(windowState, 'getWindowState').mockReturnValue({} as windowState.LayoutWindowState);
  });

  function setUpSaving() {
    const saving = new Saving({} as LayoutState, 2000);
    const writes: PromiseWithResolvers<void>[] = [];
    saving.saveFunction = () => {
      writes.push(Promise.withResolvers());
      return writes.at(-1)!.promise;
    };
    return { saving, writes };
  }

  it('folds changes into one, and those made meanwhile into one more', async () => {
    const { saving, writes } = setUpSaving();
    for (const waitMs of [900, 900, 199]) {
      saving.storeAppState();
      await vi.advanceTimersByTimeAsync(waitMs);
    }
    expect(writes).toHaveLength(0);
    await vi.advanceTimersByTimeAsync(1);
    expect(writes).toHaveLength(1);

    saving.storeAppState();
    saving.storeAppState(true);
    saving.storeAppState();
    await vi.advanceTimersByTimeAsync(9000);
    expect(writes).toHaveLength(1);
    writes[0]?.reject(new Error('full'));
    await vi.advanceTimersByTimeAsync(1);
    expect(writes).toHaveLength(2);
    writes[1]?.resolve();
    await vi.advanceTimersByTimeAsync(9000);
    expect(writes).toHaveLength(2);
  });

  it('is quick when it has to be, and over after a logout', async () => {
    const { saving, writes } = setUpSaving();
    saving.storeAppState();
    saving.storeAppState(true);
    await vi.advanceTimersByTimeAsync(1);
    expect(writes).toHaveLength(1);
    saving.storeAppState();
    saving.flush();
    expect(writes).toHaveLength(2);
    for (const { resolve } of writes) resolve();
    await vi.advanceTimersByTimeAsync(0);

    saving.storeAppState();
    saving.stop();
    saving.storeAppState(true);
    saving.flush();
    await vi.advanceTimersByTimeAsync(9000);
    expect(writes).toHaveLength(2);
  });
});

describe('when memory runs short', () => {
  const minute = 60_000;
  it.each<[string, MemoryLevel, Partial<Record<KeepOpenMode, number>>, number]>([
    ['few tabs stay', 'medium', { Normal: 6 }, 6],
    ['the oldest go', 'medium', { Normal: 8 }, 6],
    ['some are always kept', 'medium', { Always: 5, Normal: 8 }, 11],
    ['others unless it is critical', 'medium', { MemoryPressure: 8 }, 8],
    ['then they go too', 'critical', { MemoryPressure: 8 }, 1],
    ['a few of low priority stay', 'ok', { LowPriority: 7 }, 5],
    ['those of low priority go first', 'medium', { LowPriority: 4, Normal: 4 }, 6],
  ])('%s', async (_, level, modes, left) => {
    vi.useFakeTimers({ toFake: ['Date'], now: 0 });
    const { layout } = await setUp();
    for (const [mode, count = 0] of Object.entries(modes)) {
      for (let i = 0; i < count; i++) {
        const app = await layout.openApp('Center', `${mode}-${i}`, note);
        app?.setKeepOpen(mode as KeepOpenMode);
      }
    }
    closeOldTabs(layout.state, layout.closing, level, { startedAt: -minute, now: 60 * minute });
    const open = layout.getAllAppRefs().map(({ appId }) => appId);
    expect(open).toHaveLength(left);
    if (modes.Normal && modes.LowPriority)
      expect(open.filter((id) => id.startsWith('Normal'))).toHaveLength(4);
  });

  it('what was used lately, or is being edited, stays', async () => {
    const { layout } = await setUp();
    for (let i = 0; i < 8; i++) await layout.openApp('Center', `${i}`, note);
    const close = (minutesLater: number) => {
      closeOldTabs(layout.state, layout.closing, 'medium', {
        startedAt: 0,
        now: Date.now() + minutesLater * minute,
      });
      return layout.getAllAppRefs().length;
    };
    expect(close(10)).toBe(8);
    layout.getAppRef('0')?.closeProhibited.set(true);
    expect(close(20)).toBe(7);
    expect(layout.getAppRef('0')).toBeDefined();
  });
});
