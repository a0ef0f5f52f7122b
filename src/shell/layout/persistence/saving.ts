import { untracked } from '@angular/core';
import { getLogger } from '#foundation/contract/logging';
import { DesktopShellFlags, MobileNativeHelper } from '#foundation/platform/shell';
import type { LayoutState } from '../state/layout-state';
import { getWindowState, type LayoutWindowState } from './window-state';

const log = getLogger('LayoutManager');

export type SaveFunction = (state: LayoutWindowState) => Promise<unknown>;

/** Elsewhere a page may be gone any moment, while each save costs a message to another process. */
const saveDelayMs = DesktopShellFlags.desktopHost || MobileNativeHelper.mobileNative ? 2000 : 100;

/** Writes the window's state soon after each change: one at a time, and never more often than the delay. */
export class Saving {
  /** Without it, nothing is saved. */
  saveFunction: SaveFunction | undefined;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private running = false;
  /** Something changed while an earlier state was being written. */
  private again: { force: boolean } | undefined;

  constructor(
    private readonly state: LayoutState,
    private readonly delayMs = saveDelayMs,
  ) {}

  /** With `force` at once, as when the window is about to go. */
  storeAppState(force = false): void {
    if (this.running) {
      this.again = { force: force || !!this.again?.force };
      return;
    }
    if (this.timer !== undefined && !force) return;
    clearTimeout(this.timer);
    this.timer = setTimeout(() => void this.store(), force ? 1 : this.delayMs);
  }

  /** The window goes: what still waits is written now, as far as the platform lets it. */
  flush(): void {
    if (this.timer === undefined && !this.again) return;
    clearTimeout(this.timer);
    this.again = undefined;
    void this.store();
  }

  /** For good: after a logout, nothing may come back that was cleared. */
  stop(): void {
    clearTimeout(this.timer);
    this.saveFunction = undefined;
    this.again = undefined;
  }

  private async store(): Promise<void> {
    this.timer = undefined;
    if (!this.saveFunction) return;
    this.running = true;
    try {
      await this.saveFunction(untracked(() => getWindowState(this.state)));
    } catch (error) {
      log.reason('Store window state', error)();
    }
    this.running = false;
    const { again } = this;
    this.again = undefined;
    if (again) this.storeAppState(again.force);
  }
}
