import { EventDispatcher, type Remover } from '#foundation/contract/events';
import type { HotkeyPress, WindowHotkey } from '../contract/windows';
import type { KeyPress, Window } from './window';

interface HotkeysOfPage {
  readonly pressed: EventDispatcher<HotkeyPress>;
  readonly keys: Map<string, Remover>;
}

/** Keys that a page wants before its own text fields and the browser engine see them. */
export class Hotkeys {
  private readonly windows = new Map<Window, HotkeysOfPage>();

  /** `onPageEnd` tells once when the window's page closes, crashes or loads anew. */
  constructor(private readonly onPageEnd: (window: Window, ended: () => void) => void) {}

  /** The presses meant for one window. */
  onHotkey(window: Window): EventDispatcher<HotkeyPress> {
    return this.of(window).pressed;
  }

  registerHotkey(window: Window, hotkey: string, keys: WindowHotkey): void {
    const { pressed } = this.of(window);
    this.unregisterHotkey(window, hotkey);
    const listen = ({ event, input }: KeyPress) => {
      if (input.type !== 'keyDown' || !matches(input, keys)) return;
      event.preventDefault();
      pressed.trigger({ hotkey });
    };
    this.of(window).keys.set(hotkey, window.onBeforeInput.on(listen));
  }

  unregisterHotkey(window: Window, hotkey: string): void {
    const { keys } = this.of(window);
    keys.get(hotkey)?.();
    keys.delete(hotkey);
  }

  private reset(window: Window): void {
    for (const remove of this.windows.get(window)?.keys.values() ?? []) remove();
    this.windows.delete(window);
  }

  private of(window: Window): HotkeysOfPage {
    const known = this.windows.get(window);
    if (known) return known;
    const made = { pressed: new EventDispatcher<HotkeyPress>(), keys: new Map<string, Remover>() };
    this.windows.set(window, made);
    this.onPageEnd(window, () => this.reset(window));
    return made;
  }
}

function matches({ key, alt, control, shift, meta }: KeyPress['input'], wanted: WindowHotkey): boolean {
  return (
    key === wanted.key &&
    alt === !!wanted.altKey &&
    control === !!wanted.ctrlKey &&
    shift === !!wanted.shiftKey &&
    meta === !!wanted.metaKey
  );
}
