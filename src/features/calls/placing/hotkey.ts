import { PlatformInfo } from '#foundation/contract/client';
import type { KeyBind } from '#ui/frame/contract/keyboard';
import type { QuickDial } from '../contract/quick-dial';

const modifiers = { ctrl: 'ctrlKey', alt: 'altKey', shift: 'shiftKey', meta: 'metaKey' } as const;

/** Names that differ from those of the browser. */
const keys: Readonly<Record<string, string>> = {
  plus: '+',
  space: ' ',
  esc: 'Escape',
  up: 'ArrowUp',
  down: 'ArrowDown',
  left: 'ArrowLeft',
  right: 'ArrowRight',
};

/** Reads a text such as "Ctrl+Shift+F5"; nothing when it names no key or one that doesn't exist. */
export function parseHotkey(text: string): KeyBind | undefined {
  const names = text.toLowerCase().split('+');
  const key = names.pop()?.trim();
  const held = names.map((name) => {
    const plain = name.trim().replace('cmdorctrl', PlatformInfo.isMac() ? 'meta' : 'ctrl');
    return modifiers[plain as keyof typeof modifiers];
  });
  const isKey = !!key && (key.length === 1 || key in keys || /^(f\d+|[a-z]{3,})$/.test(key));
  if (!isKey || held.includes(undefined as never) || key in modifiers) return undefined;
  return {
    key: keys[key] ?? key,
    // With the shift key, digits become other characters.
    ...(/^\d$/.test(key) && { code: `Digit${key}` }),
    ...Object.fromEntries(held.map((name) => [name, true])),
  };
}

export const noKeyCode = 'NONE';

/** The key to offer for a new entry. */
export function determineNextAvailableKeyCode(quickdials: readonly Pick<QuickDial, 'keycode'>[]): string {
  const used = new Set(quickdials.map(({ keycode }) => keycode?.toLowerCase()));
  const offered = Array.from({ length: 9 }, (_, index) => `Alt+Shift+${index + 1}`);
  return offered.find((code) => !used.has(code.toLowerCase())) ?? noKeyCode;
}
