import { EventDispatcher } from '../../foundation/contract/events';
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
    if (!window?.visible) return;
    const own = title || window.defaultTitle;
    // The Windows task bar shows several windows side by side, told apart by their beginning.
    const shown = this.platform !== 'win32' ? own : [this.appName, own].filter(Boolean).join(' - ');
    if (title) window.menuTitle = title;
    if (window.title === shown) return;
    window.title = shown;
    window.nativeWindow.setTitle(shown);
    this.onWindowTitlesChanged.trigger();
  }
}
