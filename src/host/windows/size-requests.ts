import { getLogger } from '#foundation/contract/logging';
import { type Bounds, type Displays, keepReachable, placeWindow, type Size } from './placement';
import type { Window } from './window';

const log = getLogger('SizeRequests');

/** A page sizes its own window: a size shows it, none hides it. */
export class SizeRequests {
  /** What was applied last; absent while the window is hidden. */
  private readonly sizes = new Map<number, Size>();
  /** Where the user has put a window. */
  private readonly manualPositions = new Map<number, Pick<Bounds, 'x' | 'y'>>();

  constructor(private readonly displays: () => Displays) {}

  request(window: Window, width: number, height: number, animate: boolean): void {
    if (window.destroyed) return;
    try {
      if (width > 0 && height > 0) this.appear(window, { width, height }, animate);
      else this.disappear(window);
    } catch (error) {
      log.reason(`Size ${width} x ${height} of ${window}`, error)();
    }
  }

  /** From now on the window grows and shrinks where the user has put it. */
  moved(window: Window, position: Pick<Bounds, 'x' | 'y'>): void {
    this.manualPositions.set(window.windowId, position);
  }

  forget(window: Window): void {
    this.sizes.delete(window.windowId);
    this.manualPositions.delete(window.windowId);
  }

  private appear(window: Window, size: Size, animate: boolean): void {
    const { windowId } = window;
    const last = this.sizes.get(windowId);
    if (last?.width !== size.width || last.height !== size.height) {
      window.setBounds(this.place(window, size), animate);
      this.sizes.set(windowId, size);
    }
    if (window.windowType !== 'Notification') window.show();
    else if (!last) window.showInactiveOnTop('screen-saver');
  }

  private disappear(window: Window): void {
    this.sizes.delete(window.windowId);
    window.hide();
  }

  private place(window: Window, size: Size): Bounds {
    const displays = this.displays();
    const usual = placeWindow(window.positioning, window.screen, size, displays);
    const manual = this.manualPositions.get(window.windowId);
    return manual ? keepReachable({ ...usual, ...manual }, displays) : usual;
  }
}
