import { EventDispatcher } from '#foundation/contract/events';
import type { Window } from './window';

/** What stands over a window, in the task bar and in the window menu. */
export class WindowTitles {
  readonly onWindowTitlesChanged = new EventDispatcher();

  constructor(
    private appName: string,
    private readonly platform: string = process.platform,
  ) {}

  updateWindowTitle(
    window: Window | undefined,
    appName: string | undefined,
    title: string | undefined,
  ): void {
    if (appName) this.appName = appName;
    if (!window) return;
    window.menuTitle = title ?? '';
    if (window.visible) this.show(window);
  }

  /** A hidden window gets its title when it appears. */
  show(window: Window): void {
    const own = window.menuTitle || window.defaultTitle;
    // The Windows task bar shows several windows side by side, told apart by their beginning.
    const shown = this.platform !== 'win32' ? own : [this.appName, own].filter(Boolean).join(' - ');
    if (window.title === shown) return;
    window.title = shown;
    window.nativeWindow.setTitle(shown);
    this.onWindowTitlesChanged.trigger();
  }
}
