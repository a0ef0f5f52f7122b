import { DataEventDispatcher } from '#foundation/contract/events';
import type { WindowType } from '#foundation/contract/windows';
import type { Window } from './window';
import type { WindowList } from './window-list';

/** Who has the keyboard, and who had it last. */
export class FocusTracker {
  readonly userFocusedWindowId = new DataEventDispatcher<number>();
  readonly appFocused = new DataEventDispatcher<boolean>(false);
  /** Nothing while another program has the keyboard. */
  readonly focusedWindowType = new DataEventDispatcher<WindowType | undefined>();

  /** Of any window but the Api window; cleared when that one is hidden, or closed by a shortcut. */
  lastFocusedWindowId: number | undefined;
  lastFocusedTqWindowId: number | undefined;

  constructor(
    private readonly list: WindowList,
    private readonly now: () => number = Date.now,
  ) {}

  setLastFocusedWindow(window: Window): void {
    const { windowType, windowId } = window;
    if (windowType === 'Api') return;
    if (windowType === 'Tq') this.lastFocusedTqWindowId = windowId;
    this.lastFocusedWindowId = windowId;
    for (const other of this.list.allWindows) this.mark(other, other === window);
    this.appFocused.triggerIfChanged(true);
    this.userFocusedWindowId.triggerIfChanged(windowId);
    this.focusedWindowType.triggerIfChanged(windowType);
  }

  /** Another program has it now, or one of our windows is about to tell that it does. */
  lost(window: Window): void {
    this.mark(window, false);
    const focused = () => this.list.allWindows.find((other) => other.focused);
    this.appFocused.triggerIfChanged(!!focused());
    // By then it is known who has it.
    setTimeout(() => this.focusedWindowType.triggerIfChanged(focused()?.windowType), 100);
  }

  /** Activating the application must not lead back to a window that has been put away. */
  hidden({ windowId }: Window): void {
    if (this.lastFocusedWindowId === windowId) this.lastFocusedWindowId = undefined;
  }

  get focusedWindow(): Window | undefined {
    if (this.lastFocusedWindowId === undefined) return undefined;
    return this.list.byId(this.lastFocusedWindowId) ?? this.list.byId(this.lastFocusedTqWindowId);
  }

  private mark(window: Window, focused: boolean): void {
    if (window.focused === focused) return;
    window.focused = focused;
    window.lastFocusTimestamp = this.now();
  }
}
