import { untracked } from '@angular/core';
import type { Box } from '#ui/frame/contract/view-port';
import type { AppRefImpl } from '../apps/app-ref';
import type { Focusing } from '../apps/focusing';
import type { LayoutState } from '../state/layout-state';

/** A pointer that moves less than this was meant as a click. */
const threshold = 4;

/** Lets the user move a popup by its title bar. */
export class PopupDragging {
  constructor(
    private readonly state: LayoutState,
    private readonly focusing: Focusing,
  ) {}

  start({ appId }: AppRefImpl, press: PointerEvent): void {
    const bar = press.currentTarget as HTMLElement;
    const from = this.placeOf(appId);
    if (!from || press.button !== 0) return;
    const zoom = untracked(this.state.results.viewPortInfo).zoomPercentage / 100;
    const listening = new AbortController();
    let moving = false;

    const move = (event: PointerEvent) => {
      const [x, y] = [event.clientX - press.clientX, event.clientY - press.clientY];
      if (!moving && Math.hypot(x, y) < threshold) return;
      if (!moving) {
        moving = true;
        // What lies under the pointer on its way shall not light up.
        bar.setPointerCapture(press.pointerId);
        this.focusing.touch(appId);
      }
      // The layout keeps it within reach, so the pointer may go where it likes.
      this.state.store.updateApp(appId, {
        popupBox: { left: from.left + x / zoom, top: from.top + y / zoom },
      });
    };
    const end = () => {
      listening.abort();
      if (moving) this.state.store.updateApp(appId, { popupBox: this.placeOf(appId) });
    };
    document.addEventListener('pointermove', move, { signal: listening.signal });
    for (const name of ['pointerup', 'pointercancel'] as const) {
      document.addEventListener(name, end, { signal: listening.signal });
    }
  }

  private placeOf(appId: string): Box | undefined {
    const { titleBarOutput } = untracked(() => this.state.results.output).result;
    const { left, top } = titleBarOutput.find((bar) => bar.selectedAppId === appId)?.space ?? {};
    return left === undefined || top === undefined ? undefined : { left, top };
  }
}
