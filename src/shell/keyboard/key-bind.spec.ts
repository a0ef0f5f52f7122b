import { expect, it } from 'vitest';
import {
  AnyKey,
  AnyKeyPrintable,
  AnyKeyPrintableNoWhitespace,
  EscapeKey,
  type KeyBind,
} from '#ui/frame/contract/keyboard';
import { matchesKey } from './key-bind';

it.each<[KeyBind, Partial<KeyboardEvent>, boolean]>([
  [{ key: 'a' }, { key: 'A' }, true],
  [{ key: 'a' }, { key: 'A', shiftKey: true }, false],
  [{ key: 'a' }, { key: 'a', ctrlKey: true }, false],
  [{ key: 'y', code: 'KeyZ' }, { key: 'z', code: 'KeyZ' }, true],
  [{ key: AnyKey }, { key: 'F5' }, true],
  [{ key: AnyKeyPrintable }, { key: 'A', shiftKey: true }, true],
  [{ key: AnyKeyPrintable }, { key: 'Enter' }, false],
  [{ key: AnyKeyPrintable }, { key: ' ' }, true],
  [{ key: AnyKeyPrintableNoWhitespace }, { key: ' ' }, false],
  [{ key: EscapeKey }, { key: 'Esc' }, true],
  [{ key: EscapeKey }, { key: 'Escape', ctrlKey: true }, false],
])('%j and %j', (bind, pressed, matches) => {
  const event = { code: '', altKey: false, ctrlKey: false, metaKey: false, shiftKey: false, key: '' };
  expect(matchesKey(bind, { ...event, ...pressed })).toBe(matches);
});
