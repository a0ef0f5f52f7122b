import { TestBed } from '@angular/core/testing';
import { fireEvent, screen } from '@testing-library/dom';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { KeyboardRules } from './window-keyboard';

let keyboard: KeyboardRules;

const page = `
  <textarea aria-label="Message"></textarea>
  <section data-area="RightBar">
    <section data-call="1"><button>Mute</button><button data-first-stop="running">Hold</button></section>
  </section>
  <section data-area="Center"><p><button>Anna ×</button></p><p><button>Bert ×</button></p><p><button>Carl ×</button></p></section>`;

const button = (name: string) => screen.getByRole('button', { name });
const message = () => screen.getByLabelText<HTMLTextAreaElement>('Message');
const focused = () =>
  document.activeElement?.textContent || document.activeElement?.getAttribute('aria-label');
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
});
afterEach(() => TestBed.resetTestingModule());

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
  for (const key of ['N', 'o', ' ', 'p']) fireEvent.keyDown(button('Anna ×'), { key });
  message().focus();
  await expect.poll(() => message().value).toBe('No p');
});

it('what opens takes the keyboard from nobody who writes, unless they have opened it', () => {
  message().focus();
  fireEvent.input(message());
  keyboard.offer(button('Hold'));
  expect(focused()).toBe('Message');
  fireEvent.pointerDown(button('Hold'));
  keyboard.offer(button('Hold'));
  expect(focused()).toBe('Hold');
});

it('the mouse on a button of a call leaves the keyboard in the field in which one writes', () => {
  message().focus();
  expect(['Mute', 'Anna ×'].map((name) => fireEvent.mouseDown(button(name)))).toEqual([false, true]);
});

it.each([
  ['the next one', 'Bert ×', (gone: Element) => gone.parentElement?.remove(), 'Carl ×'],
  [
    'the last one, where there is no next',
    'Carl ×',
    (gone: Element) => gone.parentElement?.remove(),
    'Bert ×',
  ],
  [
    'what took its place',
    'Anna ×',
    (gone: Element) => {
      gone.parentElement!.innerHTML = '<button class="tone-danger">Delete</button><button>Cancel</button>';
    },
    'Cancel',
  ],
  [
    'the same call, wherever it stands now',
    'Hold',
    (gone: Element) => {
      gone.closest('[data-call]')?.remove();
      const line =
        '<section data-call="1"><button>Jonas</button><button data-first-stop="waiting">Resume</button></section>';
      document.body.insertAdjacentHTML('beforeend', line);
    },
    'Resume',
  ],
  [
    'where one was before a call that is over',
    'Mute',
    (gone: Element) => gone.closest('[data-call]')?.remove(),
    'Message',
  ],
])('when the pressed button goes away, the keyboard goes on at %s', async (_, pressed, change, next) => {
  message().focus();
  button(pressed).focus();
  change(button(pressed));
  await expect.poll(focused).toBe(next);
});

it('a button that is switched off while it works has the keyboard afterwards', async () => {
  const pressed = button('Hold') as HTMLButtonElement;
  pressed.focus();
  pressed.disabled = true;
  pressed.blur();
  await drawn();
  pressed.disabled = false;
  await expect.poll(focused).toBe('Hold');
});
