import { PlatformInfo } from '#foundation/contract/client';
import {
  type Hotkey,
  type HotkeyModifier,
  isSameHotkey,
  parseHotkey,
  toHotkey,
} from '#ui/frame/contract/hotkeys';

/** The keys that are held together; without `keys` for as long as only Shift and the like are pressed. */
export function pressedHotkey(event: KeyboardEvent, isMac = PlatformInfo.isMac()): Hotkey {
  const altGr = event.getModifierState?.('AltGraph');
  const held: [HotkeyModifier, boolean | undefined][] = [
    ['altgr', altGr],
    ['cmdorctrl', isMac && event.metaKey],
    ['ctrl', event.ctrlKey && !altGr],
    ['alt', event.altKey && !altGr],
    ['shift', event.shiftKey],
  ];
  return { keys: toHotkey(event).keys, modifiers: held.flatMap(([name, isHeld]) => (isHeld ? name : [])) };
}

/** Everybody needs these for writing. */
const editing: readonly string[] = ['c', 'v', 'x', 'a', 'z', 'y'];

/** Why keys can't be chosen, as the key of a text. */
export function hotkeyProblem(hotkey: Hotkey, taken: readonly string[]): string | undefined {
  const [key = ''] = hotkey.keys;
  const isFunctionKey = /^f\d+$/.test(key);
  const commands = hotkey.modifiers.filter((name) => name !== 'shift');
  if (!commands.length && !isFunctionKey) return 'settings.hotkey.needsModifier';
  const isEditing = commands.join() === 'ctrl' || commands.join() === 'cmdorctrl';
  if (isEditing && hotkey.modifiers.length === 1 && editing.includes(key)) return 'settings.hotkey.editing';
  return taken.some((other) => isHotkey(hotkey, other)) ? 'settings.hotkey.taken' : undefined;
}

export function isHotkey(hotkey: Hotkey, text: string | undefined): boolean {
  const other = text ? parseHotkey(text) : undefined;
  return !!other && isSameHotkey(hotkey, other);
}
