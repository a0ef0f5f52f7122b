import { TestBed } from '@angular/core/testing';
import { createEvent, fireEvent, screen } from '@testing-library/dom';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { PlatformInfo } from '#foundation/contract/client';
import { KeyboardRules } from './window-keyboard';

let keyboard: KeyboardRules;

const page = `
  <textarea aria-label="Message"></textarea>
  <section class="titlebar" data-app-id="notices" aria-label="Title"></section>
  <section class="app" data-app-id="notices" role="region" aria-label="Notifications">
    <section data-call="1" aria-label="Ruth"><button>Mute</button><button>Hold</button></section>
  </section>
  <section role="list" aria-label="People"><p><button>Anna ×</button></p><p><button>Bert ×</button></p></section>`;

const button = (name: string) => screen.getByRole('button', { name });
const message = () => screen.getByLabelText<HTMLTextAreaElement>('Message');
const focused = () =>
  document.activeElement?.getAttribute('aria-label') ?? document.activeElement?.textContent;
/** A key that is pressed so much later. */
const later = (options: KeyboardEventInit, msecs: number) => {
  const event = createEvent.keyDown(document.body, options);
  Object.defineProperty(event, 'timeStamp', { value: event.timeStamp + msecs });
  return event;
};
const drawn = () => new Promise(requestAnimationFrame);

beforeEach(() => {
  TestBed.configureTestingModule({ providers: [KeyboardRules] });
  keyboard = TestBed.inject(KeyboardRules);
  document.body.innerHTML = page;
  // What browsers do with a key.
  document.execCommand = (_, __, text) => {
    (document.activeElement as HTMLTextAreaElement).value += text;
    return true;
  };
  // No browser gives it the keyboard.
  document.body.focus = () => {};
});
afterEach(async () => {
  TestBed.resetTestingModule();
  // What has been left still looks once where the keyboard went.
  await drawn();
});

it('what is typed after Enter waits for the field that is opening, and not in the one that is left', async () => {
  button('Anna ×').focus();
  fireEvent.keyDown(button('Anna ×'), { key: 'Enter' });
  const { promise, resolve } = Promise.withResolvers<void>();
  keyboard.waitFor(promise);
  const passed = ['N', 'o', ' ', 'p', 'Tab'].filter((key) => fireEvent.keyDown(button('Anna ×'), { key }));
  expect(passed).toEqual(['Tab']);
  // Whoever leaves has thought better of it.
  resolve();
  await drawn();
  expect(message().value).toBe('');

  fireEvent.keyDown(button('Anna ×'), { key: 'Enter' });
  keyboard.waitFor(drawn());
  // The Option key of a Mac makes both, and answers calls with one of them.
  const mac = vi.spyOn(PlatformInfo, 'isMac').mockReturnValue(true);
  const shortcuts = ['@', 'å'].filter((key) => fireEvent.keyDown(button('Anna ×'), { key, altKey: true }));
  expect(shortcuts).toEqual(['å']);
  mac.mockRestore();
  for (const key of ['N', 'o', ' ', 'p']) fireEvent.keyDown(button('Anna ×'), { key });
  message().focus();
  await expect.poll(() => message().value).toBe('@No p');
});

it('what is typed in a field while something else opens stays there when that is refused', async () => {
  message().value = 'Hello';
  message().focus();
  fireEvent.mouseDown(button('Mute'));
  keyboard.waitFor(Promise.resolve(false));
  for (const key of [' ', 'a', 'l', 'l', 'Enter']) fireEvent.keyDown(message(), { key });
  const sent = vi.fn();
  message().addEventListener('keydown', ({ key }) => key === 'Enter' && sent());
  await expect.poll(() => message().value).toBe('Hello all');
  expect(sent).not.toHaveBeenCalled();
});

it('what is typed in a field while something else opens stays there when one turns to a third thing', () => {
  for (const turn of [
    () => fireEvent.mouseDown(button('Hold')),
    () => fireEvent.keyDown(message(), { key: 'Tab' }),
  ]) {
    message().value = 'Room';
    message().focus();
    fireEvent.mouseDown(button('Mute'));
    keyboard.waitFor(drawn());
    for (const key of [' ', 'm', 'Enter']) fireEvent.keyDown(message(), { key });
    turn();
    expect(message().value).toBe('Room m');
  }
});

it('what was typed early, and opened no field, goes where its first letter leads, as it was typed', async () => {
  const pressed: string[] = [];
  const lead = ({ key, shiftKey }: KeyboardEvent) => {
    pressed.push(`${shiftKey ? 'Shift+' : ''}${key}`);
    if (key === 'p') message().focus();
  };
  document.addEventListener('keydown', lead);
  fireEvent.mouseDown(button('Anna ×'));
  keyboard.waitFor(drawn());
  const keys = [{ key: ' ' }, { key: 'p' }, { key: 'm' }, { key: 'Enter', shiftKey: true }];
  for (const key of keys) fireEvent.keyDown(button('Anna ×'), key);
  await expect.poll(() => message().value).toBe(' pm');
  document.removeEventListener('keydown', lead);
  expect(pressed).toEqual([' ', 'p', 'm', 'Shift+Enter']);
});

it('what opens takes the keyboard from nobody who writes, or has just gone elsewhere, unless they have opened it', () => {
  const isFreeForKeys = keyboard.watch();
  fireEvent.keyDown(document.body, { key: 'Tab' });
  button('Hold').focus();
  expect(isFreeForKeys()).toBe(false);

  const isFree = keyboard.watch();
  expect(isFree()).toBe(true);
  fireEvent.mouseDown(message());
  expect(isFree()).toBe(false);
  message().focus();
  fireEvent.input(message());
  keyboard.offer(button('Hold'));
  // It sends the message.
  fireEvent.keyDown(message(), { key: 'Enter' });
  keyboard.offer(button('Hold'));
  expect(focused()).toBe('Message');
  fireEvent.mouseDown(button('Hold'));
  keyboard.offer(button('Hold'));
  expect(focused()).toBe('Hold');
});

it('on a phone, what opens gets the keyboard with the first key, and none covers the screen before', () => {
  button('Anna ×').focus();
  vi.spyOn(PlatformInfo, 'isTouch').mockReturnValueOnce(true);
  keyboard.offer(message());
  expect(document.activeElement).toBe(document.body);
  expect(keyboard.isFree()).toBe(false);
  fireEvent.keyDown(document.body, { key: 'H' });
  expect(focused()).toBe('Message');
});

it('the mouse on a button of a call leaves the keyboard where it was, also after its menu and what that has opened', async () => {
  message().focus();
  expect(['Mute', 'Anna ×'].map((name) => fireEvent.mouseDown(button(name)))).toEqual([false, true]);

  const useMenu = (open: () => unknown = () => fireEvent.mouseDown(button('Mute')), opener = 'Mute') => {
    open();
    const menu = document.body.appendChild(document.createElement('div'));
    menu.className = 'cdk-overlay-container';
    menu.innerHTML = '<button>Note</button>';
    button('Note').focus();
    fireEvent.keyDown(button('Note'), { key: 'Enter' });
    menu.replaceChildren();
    button(opener).focus();
    menu.remove();
  };
  useMenu();
  expect(focused()).toBe('Message');

  // One still is in the popup.
  document.body.insertAdjacentHTML('beforeend', '<section data-area="Popup"><button>Tone</button></section>');
  fireEvent.mouseDown(button('Mute'));
  useMenu(() => button('Tone').focus(), 'Tone');
  expect(focused()).toBe('Tone');
  button('Tone').remove();
  await expect.poll(focused).toBe('Message');

  const note = button('Mute').parentElement!.appendChild(document.createElement('input'));
  note.focus();
  fireEvent.input(note);
  useMenu();
  expect(document.activeElement).toBe(note);
  // An answer in another notice.
  const answer = document.body
    .appendChild(document.createElement('p'))
    .appendChild(note.cloneNode() as HTMLElement);
  answer.parentElement!.role = 'status';
  answer.focus();
  useMenu();
  expect(document.activeElement).toBe(answer);
  // What was chosen there takes its place.
  answer.parentElement!.remove();
  keyboard.offer(button('Hold'));
  expect(focused()).toBe('Hold');
  note.focus();
  fireEvent.keyDown(note, { key: 'Enter' });
  note.remove();
  await expect.poll(focused).toBe('Message');

  // The host may catch the key that leads to the call.
  fireEvent.mouseDown(button('Mute'));
  useMenu(() => button('Mute').focus());
  expect(focused()).toBe('Mute');

  keyboard.release();
  useMenu();
  expect(document.activeElement).toBe(document.body);
});

it('whoever has opened a menu of a call by mouse and writes on chooses nothing there, unless by key', () => {
  const focusedAfter = (...keys: string[]) => {
    message().focus();
    fireEvent.mouseDown(button('Mute'));
    const menu = document.body.appendChild(document.createElement('div'));
    menu.className = 'cdk-overlay-container';
    menu.innerHTML = '<p role="menu"><button role="menuitem">Note</button></p>';
    const entry = menu.querySelector('button')!;
    entry.addEventListener('keydown', ({ key }) => key === 'Escape' && button('Mute').focus());
    entry.focus();
    for (const key of keys) fireEvent.keyDown(document.activeElement!, { key });
    const at = focused();
    menu.remove();
    return at;
  };
  expect([focusedAfter(' '), focusedAfter('ArrowDown', ' ')]).toEqual(['Message', 'Note']);
});

it('what is typed after a choice in a menu waits for what that opens, and gets into no message behind it', async () => {
  message().focus();
  fireEvent.mouseDown(button('Mute'));
  document.body.insertAdjacentHTML(
    'beforeend',
    '<p class="cdk-overlay-container"><button>Forward</button></p>',
  );
  const choice = button('Forward');
  choice.focus();
  fireEvent.mouseDown(choice);
  const { promise, resolve } = Promise.withResolvers<void>();
  keyboard.waitFor(promise);
  choice.remove();
  button('Mute').focus();
  fireEvent.keyDown(message(), { key: 'L' });
  resolve();
  await drawn();
  const name = document.body.appendChild(document.createElement('input'));
  name.focus();
  await expect.poll(() => [name.value, message().value]).toEqual(['L', '']);
});

it('the mouse on a button beside the page leaves the keyboard to whoever writes, but not on another contact or tab', () => {
  document.body.insertAdjacentHTML(
    'beforeend',
    `<div data-area="TopBar"><button>Status</button><input aria-label="Search" /></div>
     <div data-area="LeftBar"><button class="row-main">Emil</button></div>
     <div data-area="TabBar"><button role="tab">Calls</button></div>`,
  );
  const pressed = () =>
    [...document.querySelectorAll('[data-area] button')].filter((one) => !fireEvent.mouseDown(one));
  const names = () => pressed().map(({ textContent }) => textContent);
  message().focus();
  expect(names()).toEqual(['Status']);
  screen.getByLabelText('Search').focus();
  expect(names()).toEqual([]);
  button('Anna ×').focus();
  expect(names()).toEqual([]);
  // A popup that is half filled in stays open, and one goes on there.
  document.body.insertAdjacentHTML('beforeend', '<div data-area="Popup"><button>Add answer</button></div>');
  message().focus();
  expect(names()).toEqual(['Status']);
});

it('the rest of a note whose call has gone reaches neither the message behind it nor what opens', async () => {
  message().focus();
  fireEvent.mouseDown(button('Mute'));
  const note = button('Mute').parentElement!.appendChild(document.createElement('input'));
  note.focus();
  fireEvent.input(note);
  note.remove();
  await expect.poll(focused).toBe('Ruth');
  keyboard.offer(message());
  expect([focused(), keyboard.isFree()]).toEqual(['Ruth', false]);
  expect(fireEvent.keyDown(document.activeElement!, { key: 'n' })).toBe(false);
});

it('a note goes on where its call stands now', () => {
  const note = document.createElement('textarea');
  button('Hold').after(note);
  note.focus();
  note.value = 'Offer until';
  fireEvent.input(note);
  const [other, same] = ['', note.value].map((value) =>
    Object.assign(document.createElement('textarea'), { value }),
  );
  note.remove();
  document.body.append(other!, same!);
  keyboard.offer(other);
  expect(document.activeElement).not.toBe(other);
  keyboard.offer(same);
  expect(document.activeElement).toBe(same);
});

it.each([
  [
    'the key that answers a call',
    () => fireEvent.keyDown(document.activeElement!, { key: 'a', altKey: true }),
    'Ruth',
    false,
  ],
  ['the mouse on another call', () => fireEvent.mouseDown(button('Answer')), 'Ruth', false],
  ['its own button', () => fireEvent.mouseDown(button('Save')), 'Message', true],
])('a note that folds after %s leaves its words to no message', async (_, press, next, reaches) => {
  message().focus();
  fireEvent.mouseDown(button('Mute'));
  button('Hold').insertAdjacentHTML(
    'afterend',
    '<p role="group"><textarea></textarea><button>Save</button></p>',
  );
  document.body.insertAdjacentHTML('beforeend', '<p data-call="2"><button>Answer</button></p>');
  const panel = button('Save').parentElement!;
  panel.querySelector('textarea')!.focus();
  fireEvent.input(document.activeElement!);
  press();
  panel.style.display = 'none';
  (document.activeElement as HTMLElement).blur();
  await expect.poll(focused).toBe(next);
  expect(fireEvent.keyDown(document.activeElement!, { key: 'n' })).toBe(reaches);
});

it.each([
  ['a moment', 1500, () => {}],
  ['a click there', 500, () => fireEvent.mouseDown(message())],
  ['a word that no key has written', 500, () => fireEvent.input(message())],
])('Enter twice at the end of a note sends no message behind it before %s', async (_, msecs, goOn) => {
  message().focus();
  fireEvent.mouseDown(button('Mute'));
  const note = button('Mute').parentElement!.appendChild(document.createElement('input'));
  note.focus();
  fireEvent.input(note);
  fireEvent.keyDown(note, { key: 'Enter' });
  note.remove();
  await expect.poll(focused).toBe('Message');
  const enterAfter = (after: number) => fireEvent(message(), later({ key: 'Enter' }, after));
  expect(enterAfter(500)).toBe(false);
  goOn();
  expect(enterAfter(msecs)).toBe(true);
});

it('a blank goes on with the words that a click on the page has interrupted', () => {
  message().focus();
  fireEvent.input(message());
  fireEvent.mouseDown(document.body);
  message().blur();
  fireEvent.keyDown(document.body, { key: ' ' });
  expect(focused()).toBe('Message');
  // It only closes a menu.
  fireEvent.mouseDown(button('Mute'));
  document.body.insertAdjacentHTML('beforeend', '<p class="cdk-overlay-container"><button>Note</button></p>');
  button('Note').focus();
  fireEvent.mouseDown(document.body);
  button('Note').parentElement!.remove();
  fireEvent.keyDown(document.body, { key: ' ' });
  expect(focused()).toBe('Message');
  // They were sent.
  fireEvent.keyDown(message(), { key: 'Enter' });
  fireEvent.mouseDown(document.body);
  message().blur();
  fireEvent.keyDown(document.body, { key: ' ' });
  expect(document.activeElement).toBe(document.body);
});

it('a click beside the buttons stays in a popup or a form, and leaves a call', async () => {
  const popup = document.body.appendChild(document.createElement('section'));
  popup.dataset.area = 'Popup';
  const form = document.body.appendChild(document.createElement('form'));
  form.innerHTML = '<p></p><button type="submit">Save</button>';
  const pressed = button('Hold');
  const call = pressed.parentElement!;
  pressed.focus();
  pressed.blur();
  pressed.remove();
  await expect.poll(focused).toBe('Ruth');
  const frontAfterClick = (place: HTMLElement) => {
    fireEvent.mouseDown(place);
    place.focus();
    return keyboard.front();
  };
  const fronts = [keyboard.front(), ...[call, popup, form.querySelector('p')!].map(frontAfterClick)];
  expect(fronts).toEqual([call, undefined, popup, form]);

  const reachesPage = () => fireEvent.keyDown(document.body, { key: 'w' });
  frontAfterClick(call);
  expect(reachesPage()).toBe(true);
  // Whoever pressed "Forward" a moment too late goes on with a name.
  call.classList.add('is-over');
  frontAfterClick(call);
  expect(reachesPage()).toBe(false);
});

const goOn = {
  byMouse: (to: Element) => fireEvent.mouseDown(to),
  byKey: () => fireEvent.keyDown(document.activeElement!, { key: 'Tab' }),
};

it.each<[string, keyof typeof goOn, string, (gone: Element) => void, string]>([
  ['the list around it', 'byMouse', 'Bert ×', (gone) => gone.parentElement?.remove(), 'People'],
  [
    'the list around what has opened a menu',
    'byKey',
    'Anna ×',
    (gone) => {
      document.body.insertAdjacentHTML(
        'beforeend',
        '<p class="cdk-overlay-container"><button>Delete</button></p>',
      );
      button('Delete').focus();
      gone.parentElement?.remove();
      button('Delete').parentElement?.remove();
    },
    'People',
  ],
  ['the call', 'byKey', 'Hold', (gone) => gone.remove(), 'Ruth'],
  ['the column', 'byKey', 'Hold', (gone) => gone.closest('[data-call]')?.remove(), 'Notifications'],
  [
    'the title of what is folded',
    'byKey',
    'Hold',
    (gone) => {
      gone.closest<HTMLElement>('.app')!.style.display = 'none';
    },
    'Title',
  ],
])(
  'when what has the keyboard goes away, %s takes it over, and no key does anything there',
  async (_, how, pressed, change, next) => {
    // The mouse on a call has left the keyboard there, and one has gone on since.
    message().focus();
    fireEvent.mouseDown(button('Mute'));
    goOn[how](button(pressed));
    button(pressed).focus();
    change(button(pressed));
    (document.activeElement as HTMLElement).blur();
    await expect.poll(focused).toBe(next);
    expect(keyboard.isFree()).toBe(true);
  },
);

it('a button that is moved, or switched off while it works, has the keyboard at the next key', async () => {
  const pressed = button('Hold') as HTMLButtonElement;
  pressed.focus();
  pressed.blur();
  pressed.disabled = true;
  await expect.poll(focused).toBe('Ruth');
  pressed.disabled = false;
  fireEvent.keyDown(document.activeElement!, { key: 'Enter' });
  expect(focused()).toBe('Hold');
});

it('words that reach no field press nothing between them, until one does something else', () => {
  button('Hold').focus();
  keyboard.wroteNowhere();
  const reach = (...keys: string[]) => keys.filter((key) => fireEvent.keyDown(button('Hold'), { key }));
  expect(reach('a', ' ', 'Enter', 'b', 'Escape', ' ')).toEqual(['Escape', ' ']);

  // Or until they see that nothing is written, and mean the button.
  keyboard.wroteNowhere();
  reach('c');
  expect([...reach('Enter'), fireEvent(button('Hold'), later({ key: 'Enter' }, 3000))]).toEqual([true]);
});

it('the Enter that confirms a Japanese word does nothing else, and the next one does', () => {
  const search = vi.fn();
  document.addEventListener('keydown', search);
  fireEvent.keyDown(message(), { key: 'Enter', keyCode: 229, isComposing: true });
  expect(search).not.toHaveBeenCalled();
  fireEvent.keyDown(message(), { key: 'Enter', keyCode: 13 });
  expect(search).toHaveBeenCalledOnce();
  document.removeEventListener('keydown', search);
});
