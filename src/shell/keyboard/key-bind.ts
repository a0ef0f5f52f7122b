import { PlatformInfo } from '#foundation/contract/client';
import {
  AnyKey,
  AnyKeyPrintable,
  AnyKeyPrintableNoWhitespace,
  EscapeKey,
  type KeyBind,
} from '#ui/frame/contract/keyboard';

/** What a key press tells of itself. */
export type PressedKey = Pick<KeyboardEvent, 'key' | 'code' | 'ctrlKey' | 'metaKey' | 'shiftKey' | 'altKey'>;

/** Keys with a name of several letters, such as "Enter", print nothing. */
export const isPrintable = ({ key }: PressedKey) => [...key].length === 1;

/** On a Mac, the Option key makes them; with a letter, as in "å", it is a shortcut, such as the one that answers a call. */
const isOptionSign = ({ key }: PressedKey) => PlatformInfo.isMac() && /[!-~€]/.test(key);

/** The space key presses buttons. */
export const isLetter = (event: PressedKey) =>
  isPrintable(event) &&
  event.key !== ' ' &&
  (!event.altKey || isOptionSign(event)) &&
  !event.ctrlKey &&
  !event.metaKey;

export const isEscape = ({ key }: PressedKey) => key === 'Escape' || key === 'Esc';

export function matchesKey(bind: KeyBind, event: PressedKey): boolean {
  const { altKey = false, ctrlKey = false, metaKey = false, shiftKey = false } = bind;
  if (event.altKey !== altKey || event.ctrlKey !== ctrlKey || event.metaKey !== metaKey) return false;
  if (bind.key === EscapeKey) return isEscape(event);
  // Shift only chooses among printable keys.
  if (bind.key === AnyKeyPrintable) return isPrintable(event);
  if (bind.key === AnyKeyPrintableNoWhitespace) return isPrintable(event) && event.key.trim() !== '';
  if (event.shiftKey !== shiftKey) return false;
  return (
    bind.key === AnyKey ||
    (!!bind.code && bind.code === event.code) ||
    bind.key.toLowerCase() === event.key.toLowerCase()
  );
}

/** Where letters, spaces and arrow keys have a meaning of their own. */
export function takesText(element: Element | null): boolean {
  return (
    element instanceof HTMLInputElement ||
    element instanceof HTMLTextAreaElement ||
    (element instanceof HTMLElement && element.isContentEditable)
  );
}
