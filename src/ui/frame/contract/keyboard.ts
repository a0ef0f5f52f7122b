import type { IDataEvent, Remover } from '#foundation/contract/events';
import type { AppRef } from './app-ref';

/** In place of the name of a key. */
export const AnyKey = '_any_key_';
export const AnyKeyPrintable = '_any_key_printable';
export const AnyKeyPrintableNoWhitespace = '_any_key_printable_no_whitespace';
export const EscapeKey = '_escape_key_';

/** A key press with exactly these modifiers. */
export interface KeyBind {
  /** As in `event.key`, in any case. */
  readonly key: string;
  /** The place on the keyboard, whatever is printed there. */
  readonly code?: string;
  readonly ctrlKey?: boolean;
  readonly metaKey?: boolean;
  readonly shiftKey?: boolean;
  readonly altKey?: boolean;
}

export type KeyboardActionType = 'keydown' | 'keyup';

/** `App`: only while the action's app has the focus. */
export type KeyboardActionScope = 'Global' | 'App';

export interface KeyboardAction {
  readonly keyBind: KeyBind;
  readonly actionType: KeyboardActionType;
  /** Of several actions for a key, the one with the lowest number runs. */
  readonly priority: number;
  readonly scope: KeyboardActionScope;
  readonly app?: AppRef;

  readonly enabled?: () => boolean;
  /** Also while a button or a text field has the keyboard. */
  readonly enableOnInput?: boolean;
  readonly action: (event: KeyboardEvent) => void;
  /** For the list of all keys. */
  readonly description: string;
}

/** The window's keys: all that is not the business of a single control. */
export abstract class KeyboardActionService {
  abstract readonly onKeyboardActionRegister: IDataEvent<readonly KeyboardAction[]>;
  /** Ends with the action's app. */
  abstract register(action: KeyboardAction): Remover;
}

/** Who gets what is typed. The rules hold for the whole window; the shell's class of that name tells them. */
export abstract class WindowKeyboard {
  /** Whether somebody can be led on without being torn from anything: nothing has the keyboard in which they could do something. */
  abstract isFree(): boolean;
  /** Nothing has the keyboard from now on. */
  abstract release(): void;
  /**
   * Somebody has decided to open this: what they type until it is there belongs to it, and to nobody if the promise answers
   * false. Without a promise, it only has to be drawn.
   */
  abstract waitFor(opening?: Promise<unknown>): void;
  /** The same for what a shortcut opens. */
  abstract openByKey(opening: Promise<unknown>): void;
  /** Tells later whether the keyboard is still free: whoever uses it meanwhile goes on where they are. */
  abstract watch(): () => boolean;
  /** Somebody goes on there. A phone would cover half the window with its own keyboard, so there the next key leads to it. */
  abstract give(to: HTMLElement | null | undefined): void;
  /** What has opened takes the keyboard, unless somebody writes elsewhere. */
  abstract offer(to: HTMLElement | null | undefined): void;
}

/** A search field that is found by typing, wherever the keyboard is. */
export interface InputSelectable {
  readonly appRef: AppRef;
  /** Above 0 for a search that belongs to the whole window; the center's own search comes first. */
  readonly globalPriority: number;
  selectInputField(): void;
  /** Absent where people write: nothing is cleared there, and what they type goes there first. */
  clearInputField?(): void;
}

export abstract class InputSelectableService {
  abstract register(selectable: InputSelectable): Remover;
}
