import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { createEvent, fireEvent, screen } from '@testing-library/dom';
import { afterEach, describe, expect, it } from 'vitest';
import {
  type InputSelectable,
  InputSelectableService,
  type KeyboardAction,
  KeyboardActionService,
  WindowKeyboard,
} from '#ui/frame/contract/keyboard';
import type { AppRef } from '#ui/frame/contract/layout';
import { frameServices } from '../areas/provide';
import { appTypeOf, openTestWindow } from '../layout/testing';
import { KeyboardRules } from './window-keyboard';

@Component({ template: '<button type="button">Send</button><input aria-label="Message" />' })
class ChatApp {}

@Component({ template: '<input aria-label="Search" />' })
class SearchApp {}

@Component({ template: '' })
class ListApp {}

afterEach(() => TestBed.resetTestingModule());

async function setUp() {
  const window = await openTestWindow(frameServices);
  const list = await window.open(appTypeOf(ListApp), undefined, 'LeftBar');
  const chat = await window.open(appTypeOf(ChatApp));
  const done: string[] = [];
  return { ...window, list, chat, done };
}

describe('a key that several wait for', () => {
  async function withActions() {
    const { chat, done, list, settle } = await setUp();
    const keyboard = TestBed.inject(KeyboardActionService);
    const register = (name: string, more: Partial<KeyboardAction>) =>
      keyboard.register({
        keyBind: { key: 'n' },
        actionType: 'keydown',
        priority: 1000,
        scope: 'Global',
        action: () => done.push(name),
        description: name,
        ...more,
      });
    const press = (on?: HTMLElement) => {
      if (on) on.focus();
      else TestBed.inject(WindowKeyboard).release();
      fireEvent.keyDown(on ?? document.body, { key: 'n' });
      return done.splice(0);
    };
    return { chat, keyboard, list, press, register, settle };
  }

  it('belongs to the first by priority, and to the others when that one is gone', async () => {
    const { press, register } = await withActions();
    register('last', {});
    const remove = register('first', { priority: 800 });
    register('never', { priority: 1, enabled: () => false });
    expect(press()).toEqual(['first']);
    remove();
    expect(press()).toEqual(['last']);
  });

  it('belongs to the app that was used last', async () => {
    const { chat, keyboard, list, press, register, settle } = await withActions();
    register('list', { scope: 'App', app: list, priority: 1 });
    register('chat', { scope: 'App', app: chat, priority: 2 });
    expect(press()).toEqual(['chat']);
    list.focus();
    await settle();
    expect(press()).toEqual(['list']);
    list.close();
    expect(keyboard.onKeyboardActionRegister.value?.map(({ description }) => description)).not.toContain(
      'list',
    );
  });

  it('stays with a text field and with a button, unless the action says otherwise', async () => {
    const { press, register } = await withActions();
    register('quiet', { priority: 1 });
    register('everywhere', { enableOnInput: true });
    for (const name of ['Send', 'Message']) {
      const control = screen.queryByRole('button', { name }) ?? screen.getByLabelText(name);
      expect(press(control)).toEqual(['everywhere']);
    }
  });

  it('does nothing worse than nothing when an action fails', async () => {
    const { press, register } = await withActions();
    register('broken', {
      action: () => {
        throw new Error('broken');
      },
    });
    expect(press()).toEqual([]);
  });
});

it('a popup stays when one answers a call while writing there, and else closes', async () => {
  const { layout, list, open } = await setUp();
  await open(appTypeOf(SearchApp), undefined, 'Popup');
  list.elementRef.nativeElement.innerHTML = '<section data-call="1"><button>Answer</button></section>';
  const popupsAfterClick = () => {
    fireEvent.click(screen.getByRole('button', { name: 'Answer' }));
    return layout.getAllAppRefs('Popup').length;
  };
  screen.getByLabelText('Search').focus();
  expect(popupsAfterClick()).toBe(1);
  screen.getByLabelText('Search').blur();
  expect(popupsAfterClick()).toBe(0);
});

/** As browsers do it for what is typed again. */
const insertText: Document['execCommand'] = (_, __, text) => {
  (document.activeElement as HTMLInputElement).value += text;
  return true;
};

it('what is typed before a chosen app has the keyboard is written there', async () => {
  const { chat } = await setUp();
  document.execCommand = insertText;
  const other = document.body.appendChild(document.createElement('button'));
  other.focus();
  fireEvent.mouseDown(other);
  screen.getByLabelText('Message').focus();
  other.focus();
  chat.focus();
  for (const key of ['H', 'i']) fireEvent.keyDown(other, { key });
  await expect.poll(() => screen.getByLabelText<HTMLInputElement>('Message').value).toBe('Hi');
  other.remove();
});

describe('typing without a field leads', () => {
  it('into one that has to open first, with all letters', async () => {
    const { chat: appRef, open } = await setUp();
    document.execCommand = insertText;
    const search = appTypeOf(SearchApp);
    const selectInputField = () => void open(search);
    TestBed.inject(InputSelectableService).register({ appRef, globalPriority: 1, selectInputField });
    TestBed.inject(WindowKeyboard).release();
    for (const key of 'Ruth') fireEvent.keyDown(document.body, { key });
    await expect.poll(() => screen.queryByLabelText<HTMLInputElement>('Search')?.value).toBe('Ruth');
  });

  it.each<[string, (apps: { chat: AppRef; list: AppRef }) => readonly [AppRef, number][], string]>([
    ['into the only search', ({ list }) => [[list, 0]], '0'],
    [
      'into the search of the center',
      ({ chat, list }) => [
        [list, 5],
        [chat, 0],
      ],
      '1',
    ],
    [
      'into that of the whole window',
      ({ list }) => [
        [list, 0],
        [list, 3],
        [list, 2],
      ],
      '1',
    ],
    [
      'into the first, where all are equal',
      ({ list }) => [
        [list, 0],
        [list, 0],
      ],
      '0',
    ],
  ])('%s', async (_, searches, expected) => {
    const apps = await setUp();
    const service = TestBed.inject(InputSelectableService);
    for (const [index, [appRef, globalPriority]] of searches(apps).entries()) {
      const selectable: InputSelectable = {
        appRef,
        globalPriority,
        selectInputField: () => apps.done.push(`${index}`),
        clearInputField: () => apps.done.push(`clear ${index}`),
      };
      service.register(selectable);
    }
    fireEvent.keyDown(document.body, { key: 'a', ctrlKey: true });
    fireEvent.keyDown(document.body, { key: ' ' });
    fireEvent.keyDown(document.body, { key: 'a' });
    fireEvent.keyDown(document.body, { key: 'Escape' });
    expect(apps.done).toEqual([expected, `clear ${expected}`]);
  });

  it('to a field that never opens only once more', async () => {
    const { chat: appRef, done } = await setUp();
    const selectInputField = () => {
      done.push('asked');
      TestBed.inject(WindowKeyboard).waitFor();
    };
    TestBed.inject(InputSelectableService).register({ appRef, globalPriority: 1, selectInputField });
    TestBed.inject(WindowKeyboard).release();
    fireEvent.keyDown(document.body, { key: 'a' });
    for (let frames = 0; frames < 30; frames += 1) await new Promise(requestAnimationFrame);
    expect(done).toEqual(['asked', 'asked']);
  });

  it('into the search of the list that has the keyboard, whatever stands in the center', async () => {
    const { chat, done, list } = await setUp();
    const service = TestBed.inject(InputSelectableService);
    for (const appRef of [chat, list]) {
      service.register({ appRef, globalPriority: 0, selectInputField: () => done.push(appRef.appId) });
    }
    const row = document.createElement('button');
    list.elementRef.nativeElement.append(row);
    row.focus();
    fireEvent.keyDown(row, { key: 'a' });
    expect(done).toEqual([list.appId]);
  });

  it('into the message only from its conversation, or when nothing has the keyboard', async () => {
    const { chat, done, list } = await setUp();
    const service = TestBed.inject(InputSelectableService);
    service.register({ appRef: chat, globalPriority: 0, selectInputField: () => done.push('message') });
    const search = { globalPriority: 1, clearInputField: () => {} };
    service.register({ ...search, appRef: chat, selectInputField: () => done.push('search') });
    const type = (on?: HTMLElement) => {
      TestBed.inject(WindowKeyboard).release();
      on?.focus();
      fireEvent.keyDown(on ?? document.body, { key: 'a' });
    };
    const button = list.elementRef.nativeElement.appendChild(document.createElement('button'));
    for (const place of [button, undefined, screen.getByRole('button', { name: 'Send' })]) type(place);
    expect(done.splice(0)).toEqual(['search', 'message', 'message']);
    // Words whose field has gone may still go on after a pause.
    TestBed.inject(WindowKeyboard).release();
    TestBed.inject(KeyboardRules).wroteNowhere();
    const letter = createEvent.keyDown(document.body, { key: 'a' });
    Object.defineProperty(letter, 'timeStamp', { value: letter.timeStamp + 3000 });
    fireEvent(document.body, letter);
    expect(done).toEqual(['search']);
  });

  it('nowhere but into its own field from a popup, a menu or a call', async () => {
    const { chat, done, open } = await setUp();
    const popup = await open(appTypeOf(ListApp, 'Popup'), undefined, 'Popup');
    const service = TestBed.inject(InputSelectableService);
    const field = (appRef: AppRef, name: string) =>
      service.register({ appRef, globalPriority: 0, selectInputField: () => done.push(name) });
    field(chat, 'message');
    const typeIn = (front: Element) => {
      const button = front.appendChild(document.createElement('button'));
      button.focus();
      fireEvent.keyDown(button, { key: 'a' });
      return done.splice(0);
    };
    const call = document.createElement('section');
    call.dataset.call = '1';
    const menu = document.createElement('div');
    menu.className = 'cdk-overlay-container';
    document.body.append(menu, call);
    expect([popup.elementRef.nativeElement, menu, call].flatMap(typeIn)).toEqual([]);
    const forget = field(popup, 'filter');
    call.append(document.createElement('textarea'));
    expect([popup.elementRef.nativeElement, menu, call].flatMap(typeIn)).toEqual(['filter']);
    expect(document.activeElement).toBe(call.querySelector('textarea'));
    forget();
    menu.remove();
    call.remove();
  });

  it('nowhere from a question, whose button no blank between the words presses, as it does in a menu', async () => {
    await setUp();
    TestBed.inject(InputSelectableService);
    const overlay = document.body.appendChild(document.createElement('div'));
    overlay.className = 'cdk-overlay-container';
    const blankPresses = (role: string) => {
      overlay.innerHTML = `<div role="${role}"><button></button></div>`;
      const button = overlay.querySelector('button')!;
      button.focus();
      fireEvent.keyDown(button, { key: 'a' });
      return fireEvent.keyDown(button, { key: ' ' });
    };
    expect(['menu', 'alertdialog'].filter(blankPresses)).toEqual(['menu']);
    overlay.remove();
  });

  it('nowhere before a starting window has its search, and no rest of the words into a message', async () => {
    const { layout, open } = await openTestWindow(frameServices);
    layout.onFullyLoaded.trigger(false);
    const done: string[] = [];
    const service = TestBed.inject(InputSelectableService);
    const type = (key: string) => {
      fireEvent.keyDown(document.body, { key });
      return done.splice(0);
    };
    const register = async (name: string, area: 'TopBar' | 'Center', globalPriority: number) => {
      const appRef = await open(appTypeOf(ListApp, name), undefined, area);
      service.register({ appRef, globalPriority, selectInputField: () => done.push(name) });
    };
    await register('message', 'Center', 0);
    expect(type('a')).toEqual([]);
    await register('search', 'TopBar', 1);
    expect(type('b')).toEqual([]);
    type('Escape');
    expect(type('c')).toEqual(['message']);
  });

  it('nowhere while the field that one was writing in has gone, until one does something else', async () => {
    const { chat: appRef, done } = await setUp();
    TestBed.inject(InputSelectableService).register({
      appRef,
      globalPriority: 0,
      selectInputField: () => done.push('message'),
      clearInputField: () => done.push('clear'),
    });
    const type = (key: string, on: Element = document.body) => {
      fireEvent.keyDown(on, { key });
      return done.splice(0);
    };
    const write = (markup: string) => {
      document.body.insertAdjacentHTML('beforeend', markup);
      const field = document.body.lastElementChild as HTMLElement;
      field.focus();
      return field;
    };
    const note = write('<textarea></textarea>');
    type('Enter', note);
    fireEvent.input(note, { inputType: 'insertLineBreak' });
    note.remove();
    expect([...type('a'), ...type('Enter'), ...type('b')]).toEqual([]);
    expect(type('Escape')).toEqual(['clear']);
    expect(type('a')).toEqual(['message']);

    for (const finished of ['<input />', '<textarea></textarea>']) {
      const field = write(finished);
      type('Enter', field);
      field.remove();
      expect(type('a')).toEqual(['message']);
    }

    write('<textarea></textarea>').remove();
    fireEvent.mouseDown(document.body);
    expect(type('a')).toEqual(['message']);

    // Closed in the middle of an answer.
    const notice = write('<p role="status"><button>Close</button><textarea></textarea></p>');
    notice.querySelector('textarea')!.focus();
    fireEvent.mouseDown(notice.querySelector('button')!);
    notice.remove();
    expect([...type('a'), ...type('b')]).toEqual([]);
    // And another one, between two words.
    document.body.insertAdjacentHTML('beforeend', '<button role="status">Close</button>');
    fireEvent.mouseDown(document.body.lastElementChild!);
    document.body.lastElementChild!.remove();
    expect(type('c')).toEqual([]);
    type('Escape');
  });

  it('into the message of a conversation, whose search the Escape key clears all the same', async () => {
    const { chat: appRef, done } = await setUp();
    const service = TestBed.inject(InputSelectableService);
    const field = (name: string) => ({ appRef, globalPriority: 0, selectInputField: () => done.push(name) });
    service.register({ ...field('search'), clearInputField: () => done.push('clear search') });
    service.register(field('message'));
    fireEvent.keyDown(document.body, { key: 'a' });
    fireEvent.keyDown(document.body, { key: 'Escape' });
    expect(done).toEqual(['message', 'clear search']);
  });
});
