import { Component, inject } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fireEvent, screen } from '@testing-library/dom';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { AppRef, type AppType } from '#ui/frame/contract/layout';
import { appTypeOf, openTestWindow } from '../testing';

@Component({
  selector: 'note-app',
  template: '<textarea [attr.aria-label]="app.appSettings().name"></textarea>',
})
class NoteApp {
  readonly app: AppRef<{ name: string }> = inject(AppRef);
}
const note: AppType<{ name: string }, NoteApp> = appTypeOf(NoteApp);

@Component({ template: '' })
class BrokenApp {
  constructor() {
    throw new Error('broken');
  }
}

afterEach(() => {
  vi.useRealTimers();
  TestBed.resetTestingModule();
});

async function setUp() {
  const window = await openTestWindow();
  window.registry.addAppType(note);
  const { layout, settle } = window;
  const openNote = async (name: string, id = name) => {
    const app = await layout.openApp('Center', id, note, { name });
    await settle();
    return app!;
  };
  const names = () =>
    screen.queryAllByRole('textbox').map((box) => box.ariaLabel ?? box.getAttribute('aria-label'));
  return { ...window, openNote, names };
}

describe('opening', () => {
  it('shows an app once, and its newest contents', async () => {
    const { layout, names, openNote } = await setUp();
    const first = await openNote('Monday', 'note');
    expect(await openNote('Monday', 'note')).toBe(first);
    expect(layout.centerAppRef()).toBe(first);
    expect(first.layoutInfo()).toMatchObject({ visible: true, area: 'Center' });

    const closed = vi.fn();
    first.onClose(closed);
    const second = await openNote('Tuesday', 'note');
    expect(closed).toHaveBeenCalledOnce();
    expect(second).not.toBe(first);
    expect(names()).toEqual(['Tuesday']);
  });

  it('answers with nothing where there is nothing to show', async () => {
    const { layout, names, openNote, registry } = await setUp();
    const broken = appTypeOf(BrokenApp);
    expect(await layout.openApp('Center', 'unknown', broken)).toBeUndefined();
    registry.addAppType(broken);
    expect(await layout.openApp('Center', 'broken', broken)).toBeUndefined();
    const lost = { name: 'Lost', load: () => Promise.reject(new Error('no such file')) };
    registry.addAppType(lost);
    const missing = vi.fn();
    layout.events.onPartMissing.on(missing);
    expect(await layout.openApp('Center', 'lost', lost)).toBeUndefined();
    expect(missing).toHaveBeenCalledOnce();
    expect(layout.getAllAppRefs()).toEqual([]);
    await openNote('Still works');
    expect(names()).toEqual(['Still works']);
  });

  it('opens the same thing once, however quickly it is asked for', async () => {
    const { layout, openNote, settle } = await setUp();
    const ask = (id: string, name: string) => layout.openOrFocus('Center', id, note, { name });
    const [first, second, other] = await Promise.all([ask('a', 'Mon'), ask('b', 'Mon'), ask('c', 'Tue')]);
    expect([second === first, other === first]).toEqual([true, false]);
    await openNote('Wednesday');
    expect(await ask('d', 'Mon')).toBe(first);
    await settle();
    expect(layout.getAllAppRefs()).toHaveLength(3);
    expect(layout.centerAppRef()).toBe(first);
  });

  it('leaves open what was opened while it loaded', async () => {
    const { layout, openNote, registry, settle } = await setUp();
    const { promise: arrives, resolve: arrive } = Promise.withResolvers<typeof NoteApp>();
    registry.addAppType({ name: 'Slow', load: () => arrives });
    const slow = layout.openApp('Center', 'slow', { name: 'Slow', load: () => arrives }, { name: 'Slow' });
    await layout.openPopup(undefined, 'menu', note, { name: 'Menu' });
    await settle();
    expect(screen.queryByRole('progressbar')).not.toBeNull();
    arrive(NoteApp);
    await slow;
    await settle();
    expect(screen.queryByRole('progressbar')).toBeNull();
    expect(layout.getAllAppRefs('Popup').map(({ appId }) => appId)).toEqual(['menu']);
    await openNote('Later');
    expect(layout.getAllAppRefs('Popup')).toEqual([]);
  });

  it('takes its turn by when it was asked for, not by when its code arrived', async () => {
    const { layout, names, openNote, registry, settle } = await setUp();
    const { promise: arrives, resolve: arrive } = Promise.withResolvers<typeof NoteApp>();
    const slow: AppType<{ name: string }, NoteApp> = { name: 'Slow', load: () => arrives };
    registry.addAppType(slow);
    const open = (id: string) => layout.openApp('Center', id, slow, { name: id });
    const [first, again, unwanted] = [open('slow'), open('slow'), open('unwanted')];
    await openNote('quick');
    layout.remove('unwanted');
    arrive(NoteApp);

    expect(await first).toBe(await again);
    expect(await unwanted).toBeUndefined();
    await settle();
    expect(names()).toEqual(['quick']);
    expect(layout.getAppRefsSortedByFocus().map(({ appId }) => appId)).toEqual(['quick', 'slow']);
  });
});

describe('apps opened on behalf of another', () => {
  it('close with it, each telling once', async () => {
    const { layout, openNote, settle } = await setUp();
    const owner = await openNote('owner');
    const child = (await owner.openAssociateApp('RightBar', 'child', note, { name: 'child' }))!;
    const grandchild = (await child.openAssociatePopup(undefined, 'more', note, { name: 'more' }))!;
    expect(grandchild.appId).toBe('owner-child-more');
    expect(owner.getAssociateAppRef('child')).toBe(child);

    const told: string[] = [];
    child.onClose(() => {
      throw new Error('one listener fails');
    });
    for (const app of [owner, child, grandchild]) app.onClose(() => told.push(app.appId));
    owner.close();
    owner.close();
    await settle();
    expect(told.sort()).toEqual(['owner', 'owner-child', 'owner-child-more']);
    expect(layout.getAllAppRefs()).toEqual([]);
  });

  it('are not opened when their owner goes while they load', async () => {
    const { layout, openNote } = await setUp();
    const owner = await openNote('owner');
    const child = owner.openAssociateApp('Center', 'child', note, { name: 'child' });
    owner.close();
    expect(await child).toBeUndefined();
    expect(layout.getAllAppRefs()).toEqual([]);
  });

  it('bring nothing forward by themselves, also when they are open already', async () => {
    const { layout, openNote, settle } = await setUp();
    const room = await openNote('Room');
    const openBeside = () =>
      room.openAssociateApp('RightBar', 'members', note, { name: 'Members' }, { keepFocus: true });
    await openBeside();
    await settle();
    // A small window would show that one.
    expect(layout.state.store.getCurrentFocusApp()?.id).toBe(room.appId);
    const chat = await openNote('Chat');
    await openBeside();
    await settle();
    expect(layout.centerAppRef()).toBe(chat);
  });

  it('can be offered as switches', async () => {
    const { layout, openNote, settle } = await setUp();
    const owner = await openNote('owner');
    const offer = { subId: 'side', type: note, area: 'RightBar', label: 'side', iconCssClass: '' } as const;
    owner.registerAssociateApp(offer);
    owner.registerAssociateApp(offer);
    const [side, ...others] = layout.getAssociateSwitches();
    expect(others).toEqual([]);
    for (const open of [true, false]) {
      side?.click();
      await vi.waitFor(() => expect(side?.isOpen()).toBe(open));
    }
    await openNote('other');
    expect(layout.getAssociateSwitches()).toEqual([]);
    owner.focus();
    await settle();
    expect(layout.getAssociateSwitches()).toEqual([side]);
    owner.close();
    await settle();
    expect(layout.getAssociateSwitches()).toEqual([]);
  });
});

it('remembers the order in which apps were used, even within a millisecond', async () => {
  const { layout, openNote, settle } = await setUp();
  const [a, b] = [await openNote('a'), await openNote('b')];
  const popup = (await a.openAssociatePopup(undefined, 'popup', note, { name: 'popup' }))!;
  vi.useFakeTimers({ toFake: ['Date'] });
  const order = () => layout.getAppRefsSortedByFocus().map(({ appId }) => appId);
  b.focus();
  a.focus();
  b.focus();
  expect(order().slice(0, 2)).toEqual(['b', 'a']);
  expect(layout.getAppRef(popup.appId)).toBeUndefined();

  const next = (await a.openAssociatePopup(undefined, 'popup', note, { name: 'popup' }))!;
  next.focus();
  await settle();
  expect(order()).toEqual(['a-popup', 'a', 'b']);
});

describe('the keyboard', () => {
  it('goes into the app that was opened, and back to where it was in one that is chosen again', async () => {
    const { openNote, settle } = await setUp();
    const a = await openNote('a');
    expect(document.activeElement).toBe(screen.getByLabelText('a'));
    await openNote('b');
    expect(document.activeElement).toBe(screen.getByLabelText('b'));
    a.focus();
    await settle();
    expect(document.activeElement).toBe(screen.getByLabelText('a'));
  });

  it('stays with whoever types while an app loads', async () => {
    const { layout, openNote, registry, settle } = await setUp();
    await openNote('a');
    const { promise, resolve } = Promise.withResolvers<typeof NoteApp>();
    const slow = { ...note, name: 'slow', load: () => promise };
    registry.addAppType(slow);
    const opened = layout.openApp('Center', 'slow', slow, { name: 'slow' });
    fireEvent.input(screen.getByLabelText('a'), { target: { value: 'b' } });
    resolve(NoteApp);
    await opened;
    await settle();
    expect(document.activeElement).toBe(screen.getByLabelText('a'));
  });

  it.each([
    ['ArrowDown', 'b'],
    ['Enter', 'c'],
  ])('is where %s has led last, although an app was to have it next', async (key, expected) => {
    const { layout, openNote, settle } = await setUp();
    await openNote('a');
    await openNote('b');
    const other = screen.getByLabelText('b');
    screen.getByLabelText('a').focus();
    await layout.openApp('Center', 'c', note, { name: 'c' });
    other.addEventListener('keydown', () => other.focus());
    fireEvent.keyDown(other, { key });
    await settle();
    expect(document.activeElement).toBe(screen.getByLabelText(expected));
  });

  it('goes on in what is seen when its app closes', async () => {
    const { openNote, settle } = await setUp();
    await openNote('a');
    await openNote('b');
    (await openNote('c')).close();
    await settle();
    expect(document.activeElement).toBe(screen.getByLabelText('b'));
  });

  it('returns from a popup that closes', async () => {
    const { openNote, settle } = await setUp();
    const a = await openNote('a');
    const popup = await a.openAssociatePopup(undefined, 'popup', note, { name: 'popup' });
    await settle();
    expect(document.activeElement).toBe(screen.getByLabelText('popup'));
    fireEvent.keyUp(document.activeElement!, { key: 'Escape' });
    await settle();
    expect(screen.queryByLabelText('popup')).toBeNull();
    expect(popup!.layoutInfo().visible).toBe(false);
    expect(document.activeElement).toBe(screen.getByLabelText('a'));
  });
});
