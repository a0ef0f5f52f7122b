import { untracked } from '@angular/core';
import { getLogger } from '../../../foundation/contract/logging';
import type { LayoutState } from './state/layout-state';

const log = getLogger('LayoutManager');

/** An element that fills the screen by itself would cover a popup, so it gives way. */
export function leaveForeignFullScreen(): void {
  const filling = document.fullscreenElement;
  if (!filling || filling === document.documentElement) return;
  log.w('Auto-exit fullscreen, because popups cannot be shown above it')();
  document.exitFullscreen().catch((error: unknown) => log.reason('Leave full screen', error)());
}

/** Makes the page fill the screen while an app wants to; the layout then gives that app the page. */
export class FullScreen {
  constructor(private readonly state: LayoutState) {}

  /** Reads the wishes as signals. */
  follow(): void {
    const wanted = [...this.state.appRefs().values()].some((app) => app.fullScreen());
    const root = document.documentElement;
    if (wanted && !document.fullscreenElement) {
      root.requestFullscreen().catch((error: unknown) => {
        log.reason('Enter full screen', error)();
        this.end();
      });
    } else if (!wanted && document.fullscreenElement === root) {
      document.exitFullscreen().catch((error: unknown) => log.reason('Leave full screen', error)());
    }
  }

  /** The user may leave with a key of the browser. */
  changed(): void {
    if (!document.fullscreenElement) this.end();
  }

  private end(): void {
    for (const app of untracked(this.state.appRefs).values()) app.fullScreen.set(false);
  }
}
