import type { IEvent, Remover } from '#foundation/contract/events';

/** `cmdorctrl` is the Command key on a Mac, and Ctrl elsewhere. */
export type HotkeyModifier = 'cmdorctrl' | 'ctrl' | 'alt' | 'altgr' | 'shift';

/** Keys that are pressed together; the order is that of the text from which it was read. */
export interface Hotkey {
  readonly keys: readonly string[];
  readonly modifiers: readonly HotkeyModifier[];
}

export interface HotkeyOptions {
  /** Works while another program has the keyboard, too. */
  readonly global?: boolean;
  /** Others may react to the same keys. */
  readonly passOn?: boolean;
  /** Runs as often as the keys are pressed, however quickly; for steps such as zooming. */
  readonly ignoreGraceTime?: boolean;
  /** Also while a question is open, which other keys of this window would leave. */
  readonly inQuestions?: boolean;
}

/**
 * Keys that the user can choose, such as "Alt+Shift+D". They work in all of the window, also while somebody types. Fixed
 * keys of the application belong to the `KeyboardActionService`.
 */
export abstract class HotkeyService {
  /** A text that names no key does nothing. */
  abstract register(hotkey: string, action: () => void, options?: HotkeyOptions): Remover;
  /** In whatever order its keys are named. */
  abstract isRegistered(hotkey: Hotkey): boolean;
  /** Until the result is called, keys do nothing, for whoever chooses some. */
  abstract pause(): Remover;
}

/** Keys that the operating system keeps for us, in the notation of the desktop host; absent in a browser. */
export abstract class GlobalHotkeys {
  abstract register(accelerator: string): Promise<void>;
  abstract unregister(accelerator: string): Promise<void>;
  abstract readonly onPressed: IEvent<string>;
}

export { isSameHotkey, parseHotkey, toHotkey } from './hotkey-text';
