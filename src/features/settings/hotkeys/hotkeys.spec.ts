import { expect, it } from 'vitest';
import { asLabel } from '#ui/frame/shared/hotkey-label';
import { hotkeyProblem, pressedHotkey } from './pressed';

const texts = {
  getTranslation: (key: string) => key.split('.').slice(3).join('.'),
  getTranslationIfExists: (key: string) => (key.endsWith('pageup') ? 'Page up' : key),
};

it.each([
  ['Alt+Shift+D', false, 'Alt + Shift ⇧ + D'],
  ['shift+alt+d', true, 'Option ⌥ + Shift ⇧ + D'],
  ['Ctrl+PageUp', false, 'control.windows + Page up'],
  ['CmdOrCtrl+F5', true, 'command + F5'],
  ['', false, ''],
])('writes %s as it stands on the keys', (text, isMac, label) => {
  expect(asLabel(text, texts, isMac)).toBe(label);
});

const press = (key: string, held: KeyboardEventInit = {}) =>
  pressedHotkey({ key, code: '', keyCode: 0, getModifierState: () => false, ...held } as never, false);

it.each([
  ['a letter alone', press('d'), 'settings.hotkey.needsModifier'],
  ['a capital letter', press('D', { shiftKey: true }), 'settings.hotkey.needsModifier'],
  ['a function key', press('F9'), undefined],
  ['copying', press('c', { ctrlKey: true }), 'settings.hotkey.editing'],
  ['keys of another setting', press('D', { altKey: true, shiftKey: true }), 'settings.hotkey.taken'],
  ['keys that another setting names otherwise', press('k', { ctrlKey: true }), 'settings.hotkey.taken'],
  ['free keys', press('k', { altKey: true, shiftKey: true }), undefined],
])('decides on %s', (_, hotkey, problem) => {
  expect(hotkeyProblem(hotkey, ['Alt+Shift+D', 'CmdOrCtrl+K'])).toBe(problem);
});
