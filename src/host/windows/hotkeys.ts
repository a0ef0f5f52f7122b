import { EventDispatcher, type Remover } from '../../foundation/contract/events';
import type { HotkeyPress, WindowHotkey } from '../contract/windows';
import type { KeyPress, Window } from './window';

/** Keys that a page wants before its own text fields and the browser engine see them. */
export class Hotkeys {
  private readonly windows = new Map<
    Window,
    { pressed: EventDispatcher<HotkeyPress>; keys: Map<string, Remover> }
  >();

  /** The presses meant for one window. */
  onHotkey(window: Window): EventDispatcher<HotkeyPress> {
    return this.of(window).pressed;
  }

  /** A page that loads anew registers its keys again, and the new one takes the place of the old. */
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

  /** The page has gone; the window may show another one. */
  reset(window: Window): void {
    for (const remove of this.windows.get(window)?.keys.values() ?? []) remove();
    this.windows.delete(window);
  }

  private of(window: Window) {
    const known = this.windows.get(window) ?? {
      pressed: new EventDispatcher<HotkeyPress>(),
      keys: new Map(),
    };
    this.windows.set(window, known);
    return known;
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
