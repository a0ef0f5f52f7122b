import { PlatformInfo } from '#foundation/contract/client';
import { EqualityHelper } from '#foundation/contract/equality';
import { getLogger } from '#foundation/contract/logging';
import type { Hotkey, HotkeyModifier } from './hotkeys';

const log = getLogger('Hotkey');

const modifierNames: ReadonlySet<string> = new Set<HotkeyModifier>([
  'cmdorctrl',
  'ctrl',
  'alt',
  'altgr',
  'shift',
]);

/** What `event.key` calls otherwise. */
const namedKeys: Readonly<Record<string, string>> = {
  '+': 'plus',
  ' ': 'space',
  ArrowUp: 'up',
  ArrowDown: 'down',
  ArrowLeft: 'left',
  ArrowRight: 'right',
  Escape: 'esc',
};
const otherKeys = ['pageup', 'pagedown', 'home', 'end', 'backspace', 'delete', 'insert', 'enter', 'tab'];
const keyNames: ReadonlySet<string> = new Set([
  ...'abcdefghijklmnopqrstuvwxyz0123456789-/*=',
  ...Array.from({ length: 10 }, (_, digit) => `numpad${digit}`),
  ...Array.from({ length: 19 }, (_, i) => `f${i + 1}`),
  ...Object.values(namedKeys),
  ...otherKeys,
  'printscreen',
]);

const pressedModifiers: Readonly<Record<string, HotkeyModifier>> = {
  Control: 'ctrl',
  Alt: 'alt',
  AltGraph: 'altgr',
  Shift: 'shift',
  Meta: 'cmdorctrl',
};

/** Early versions stored names without separators. */
const storedNames: Readonly<Record<string, string>> = {
  AltShiftS: 'Alt+Shift+S',
  AltShiftD: 'Alt+Shift+D',
  CtrlQ: 'Ctrl+Q',
  AltW: 'Alt+W',
  AltPageDown: 'Alt+PageDown',
  AltPageUp: 'Alt+PageUp',
  AltGrTilde: 'AltGr+~',
};

/** Reads "Alt+Shift+D", in any case and order. */
export function parseHotkey(text: string): Hotkey | undefined {
  const keys: string[] = [];
  const modifiers: HotkeyModifier[] = [];
  for (const part of (storedNames[text] ?? text).toLowerCase().split('+')) {
    const name = part || '+';
    if (modifierNames.has(name)) modifiers.push(name as HotkeyModifier);
    else {
      if (!keyNames.has(name) && name !== '+') log.w(`'${text}' names the unknown key '${name}'`)();
      keys.push(name);
    }
  }
  if (text && keys.length) return { keys, modifiers };
  log.w(`'${text}' names no key`)();
  return undefined;
}

/** The one key that was pressed last, whatever is held with it; nothing for a key that can't be chosen. */
export function toHotkey(event: Pick<KeyboardEvent, 'key' | 'code' | 'keyCode'>): Hotkey {
  const modifier = pressedModifiers[event.key];
  if (modifier) return { keys: [], modifiers: [modifier] };
  const key = keyName(event);
  return { keys: keyNames.has(key) ? [key] : [], modifiers: [] };
}

function keyName({ key, code, keyCode }: Pick<KeyboardEvent, 'key' | 'code' | 'keyCode'>): string {
  if (/^Numpad\d$/.test(code)) return code.toLowerCase();
  const name = namedKeys[key] ?? key.toLowerCase();
  // With Alt or Shift, many keys write other characters than are printed on them.
  return keyNames.has(name) ? name : String.fromCharCode(keyCode).toLowerCase();
}

interface Modifiers {
  readonly altKey: boolean;
  readonly ctrlKey: boolean;
  readonly metaKey: boolean;
  readonly shiftKey: boolean;
}

/** The modifiers as an event tells them. */
function modifiersOf({ modifiers }: Hotkey, isMac = PlatformInfo.isMac()): Modifiers {
  const has = (...names: readonly HotkeyModifier[]) => names.some((name) => modifiers.includes(name));
  return {
    altKey: has('alt', 'altgr'),
    ctrlKey: has('ctrl', 'altgr') || (!isMac && has('cmdorctrl')),
    metaKey: isMac && has('cmdorctrl'),
    shiftKey: has('shift'),
  };
}

/** In whatever order and by whatever names: where there is no Command key, "CmdOrCtrl+K" and "Ctrl+K" are the same. */
export function isSameHotkey(one: Hotkey, other: Hotkey, isMac?: boolean): boolean {
  const [keys, otherKeys] = [one.keys.toSorted(), other.keys.toSorted()];
  return (
    EqualityHelper.equals(keys, otherKeys) &&
    EqualityHelper.equals(modifiersOf(one, isMac), modifiersOf(other, isMac))
  );
}

export function matchesHotkey(
  hotkey: Hotkey,
  event: KeyboardEvent,
  { altKey, ctrlKey, metaKey, shiftKey } = modifiersOf(hotkey),
): boolean {
  const [key] = toHotkey(event).keys;
  const isSign = writesSign(event, hotkey.keys.at(-1));
  // Where Shift makes a sign of a digit, the digit is meant as well.
  const isPressed = (wanted: string) =>
    wanted === key || wanted === event.key.toLowerCase() || event.code === `Digit${wanted}`;
  return (
    hotkey.keys.every(isPressed) &&
    (event.altKey === altKey || (event.altKey && metaKey && isSign)) &&
    event.ctrlKey === ctrlKey &&
    event.metaKey === metaKey &&
    (event.shiftKey === shiftKey || (event.shiftKey && isSign))
  );
}

/** Some keyboards write this sign or digit only with Shift, or Option on a Mac, which then says nothing more. */
function writesSign({ key }: KeyboardEvent, wanted: string | undefined): boolean {
  return /^[^\p{L}\s]$/u.test(key) && (namedKeys[key] ?? key) === wanted;
}

const hostModifiers: Readonly<Record<HotkeyModifier, string>> = {
  cmdorctrl: 'CommandOrControl',
  ctrl: 'Ctrl',
  alt: 'Alt',
  altgr: 'AltGr',
  shift: 'Shift',
};
const hostKeys: Readonly<Record<string, string>> = { '/': 'numdiv', '-': 'numsub', '*': 'nummult' };

/** In the notation of the desktop host. */
export function acceleratorOf({ keys, modifiers }: Hotkey): string {
  return [
    ...modifiers.map((modifier) => hostModifiers[modifier]),
    ...keys.map((key) => hostKeys[key] ?? key.replace(/^numpad/, 'num')),
  ].join('+');
}
