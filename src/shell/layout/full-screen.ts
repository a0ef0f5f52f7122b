import { untracked } from '@angular/core';
import type { Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { FullScreenHelper } from '../contract/full-screen';
import type { LayoutState } from './state/layout-state';

const log = getLogger('LayoutManager');

const leave = () =>
  FullScreenHelper.exitFullScreen().catch((error: unknown) => log.reason('Leave full screen', error)());

/** An element that fills the screen by itself would cover a popup, so it gives way. */
export function leaveForeignFullScreen(): void {
  const filling = FullScreenHelper.fullScreenElement;
  if (!filling || filling === document.documentElement) return;
  log.w('Auto-exit fullscreen, because popups cannot be shown above it')();
  void leave();
}

/** Makes the page fill the screen while an app wants to; the layout then gives that app the page. */
export class FullScreen {
  readonly end: Remover;
  private wanted = false;

  constructor(private readonly state: LayoutState) {
    // The user may leave with a key of the browser.
    this.end = FullScreenHelper.onFullScreenChanged.on((on) => {
      if (!on) this.endWishes();
    });
  }

  /** Reads the wishes as signals. */
  follow(): void {
    const wanted = [...this.state.appRefs().values()].some((app) => app.fullScreen());
    // Whoever has just left it would be taken back, as browsers tell of it a moment later.
    if (wanted === this.wanted) return;
    this.wanted = wanted;
    const root = document.documentElement;
    const filling = FullScreenHelper.fullScreenElement;
    if (wanted && !filling) {
      FullScreenHelper.enterFullScreen(root).catch((error: unknown) => {
        log.reason('Enter full screen', error)();
        this.endWishes();
      });
    } else if (!wanted && filling === root) void leave();
  }

  private endWishes(): void {
    for (const app of untracked(this.state.appRefs).values()) app.fullScreen.set(false);
  }
}
