/*
 * Drives one browser window over two channels: the browser's protocol for bounds and window state,
 * and the X11 desktop for visibility, focus, stacking and flags. The constructor starts making the
 * window at once, and the public methods that change it append a step to one promise chain, so
 * they return before anything has happened. Steps read the window ids when they run, not when they
 * are queued, so callers may use the object before the window exists. Once `gone` is called, steps
 * still waiting do nothing.
 */
import { randomUUID } from 'node:crypto';
import type { Page } from './chromium';
import { runtime } from './runtime';
import type { Area } from './x11-desktop';

export type WindowState = 'normal' | 'minimized' | 'maximized' | 'fullscreen';

export interface WindowLook {
  readonly shown: boolean;
  /** By a border alone a window can still be sized. */
  readonly frame: 'full' | 'border' | 'none';
  readonly focusable: boolean;
  readonly alwaysOnTop: boolean;
  readonly skipTaskbar: boolean;
  readonly area: Area;
}

/**
 * The real window of a page. Making it takes a moment; whatever is asked of it meanwhile happens afterwards, and all
 * in the order asked.
 */
export class NativeWindow {
  readonly made: Promise<void>;
  /**
   * Both ids stay 0 until `make` has learned them; `current` takes a zero browser id to mean that
   * there is nothing to ask about yet.
   */
  xWindow = 0;
  private browserWindow = 0;
  private shown: boolean;
  private closed = false;
  private last: Promise<void>;

  constructor(look: WindowLook, adopt: (page: Page) => void) {
    this.shown = look.shown;
    this.made = this.make(look, adopt);
    // The queue starts from a caught copy, so a failure is logged here, while `made` itself still
    // rejects for whoever awaits it.
    this.last = this.made.catch((error) => console.error('[electron stand-in] No window:', error));
  }

  /** Without activation it appears, but the keyboard stays where it is. */
  show(activate: boolean): void {
    this.next(async ({ desktop }) => {
      // `shown` is read when the step runs, so a `show` queued right after a `hide` sees the
      // window as hidden and does show it.
      if (!this.shown) await desktop.show(this.xWindow, activate);
      this.shown = true;
      if (activate) await desktop.activate(this.xWindow);
    });
  }

  hide(): void {
    this.next(({ desktop }) => {
      desktop.hide(this.xWindow);
      this.shown = false;
    });
  }

  focus(): void {
    this.next(({ desktop }) => desktop.activate(this.xWindow));
  }

  raise(): void {
    this.next(({ desktop }) => desktop.raise(this.xWindow));
  }

  place({ x, y, width, height }: Area): void {
    this.setBounds({ left: x, top: y, width, height });
  }

  setState(windowState: WindowState): void {
    this.setBounds({ windowState });
  }

  setFlag(flag: 'ABOVE' | 'SKIP_TASKBAR' | 'DEMANDS_ATTENTION', on: boolean): void {
    this.next(({ desktop }) => desktop.setState(this.xWindow, flag, on, this.shown));
  }

  setFocusable(focusable: boolean): void {
    this.next(({ desktop }) => desktop.setFocusable(this.xWindow, focusable));
  }

  setMouseTransparent(transparent: boolean): void {
    this.next(({ desktop }) => desktop.setMouseTransparent(this.xWindow, transparent));
  }

  /** Where it really is; nothing while it is hidden or gone. */
  async current(): Promise<{ area: Area; state: WindowState } | undefined> {
    const { chromium } = runtime();
    // This question doesn't go through the queue, so changes still waiting there are not in the
    // answer.
    if (!this.shown || this.closed || !this.browserWindow) return undefined;
    try {
      const { bounds } = await chromium.browser.send('Browser.getWindowBounds', {
        windowId: this.browserWindow,
      });
      const { left = 0, top = 0, width = 0, height = 0, windowState = 'normal' } = bounds;
      return { area: { x: left, y: top, width, height }, state: windowState };
    } catch {
      return undefined;
    }
  }

  gone(): void {
    this.closed = true;
  }

  private async make(look: WindowLook, adopt: (page: Page) => void): Promise<void> {
    const { chromium, desktop } = runtime();
    const page = await chromium.openPage();
    adopt(page);

    // The random title ties the page to its X window: the page is given it first, then the desktop
    // is asked for the window that bears it.
    const mark = randomUUID();
    await page.session.send('Runtime.evaluate', { expression: `document.title = '${mark}'` });
    this.xWindow = await desktop.find(mark);
    desktop.watch(this.xWindow);
    if (!look.shown) desktop.hide(this.xWindow);
    const { windowId } = await chromium.browser.send('Browser.getWindowForTarget', {
      targetId: page.targetId,
    });
    this.browserWindow = windowId;

    if (look.frame !== 'full') await desktop.removeFrame(this.xWindow, look.frame === 'border');
    if (!look.focusable) await desktop.setFocusable(this.xWindow, false);
    if (look.alwaysOnTop) await desktop.setState(this.xWindow, 'ABOVE', true, look.shown);
    if (look.skipTaskbar) await desktop.setState(this.xWindow, 'SKIP_TASKBAR', true, look.shown);
    const { x, y, width, height } = look.area;
    // Applied directly, because the queue moves on only after `make` has ended; through
    // `setBounds` the placing would come after `made` had resolved.
    await this.applyBounds({ left: x, top: y, width, height });
    await desktop.tellActive();
  }

  private next(step: (r: ReturnType<typeof runtime>) => unknown): void {
    this.last = this.last.then(async () => {
      // Checked when the step's turn comes, not when it is queued, as the window may go in
      // between. For the same reason an error after closing isn't reported below.
      if (!this.closed) await step(runtime());
    });
    this.last.catch((error) => {
      if (!this.closed) console.warn('[electron stand-in] Window:', error);
    });
  }

  private setBounds(bounds: Bounds): void {
    this.next(() => this.applyBounds(bounds));
  }

  private async applyBounds(bounds: Bounds): Promise<void> {
    await runtime().chromium.browser.send('Browser.setWindowBounds', {
      windowId: this.browserWindow,
      bounds,
    });
  }
}

interface Bounds {
  readonly left?: number;
  readonly top?: number;
  readonly width?: number;
  readonly height?: number;
  readonly windowState?: WindowState;
}
