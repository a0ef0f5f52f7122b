import type { BrowserWindow, Input, Event as NativeEvent } from 'electron';
import { EqualityHelper } from '#foundation/contract/equality';
import { EventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { WindowType } from '#foundation/contract/windows';
import type { WindowColors, WindowPalette } from '../contract/windows';
import { type ColorsToSet, type Frame, windowColorsToSet } from './colors';
import type { Bounds, Size, WindowPosition, WindowScreen } from './placement';

/** A key on its way to the page; preventing the event keeps it from there. */
export interface KeyPress {
  readonly event: Pick<NativeEvent, 'preventDefault'>;
  readonly input: Input;
}

export interface WindowSettings {
  readonly windowType: WindowType;
  readonly nativeWindow: BrowserWindow;
  readonly frame: Frame;
  /** Settles when the page has loaded, or has failed to. */
  readonly afterLoadPromise: Promise<void>;
  /** In the language of the moment. */
  readonly defaultTitle: () => string;
  readonly positioning: WindowPosition;
  readonly screen: WindowScreen;
  readonly focusable: boolean;
  readonly fixBounds: (bounds: Bounds) => Bounds;
  /** Carries the focus out now, or when the screen is unlocked. */
  readonly safeFocus: (window: Window, focus: () => void) => void;
  readonly platform?: string;
}

type ShowLevel = Parameters<BrowserWindow['setAlwaysOnTop']>[1];

const log = getLogger('Window');

/** A native window with its page: here stands what must be done the same way for every window. */
export class Window {
  readonly windowId: number;
  readonly webContentsId: number;
  readonly windowType: WindowType;
  readonly nativeWindow: BrowserWindow;
  readonly afterLoadPromise: Promise<void>;
  readonly onBeforeInput = new EventDispatcher<KeyPress>();

  positioning: WindowPosition;
  screen: WindowScreen;
  /** The page's own colours, which go before those of the application. */
  hostColors: WindowPalette | undefined;

  title = '';
  menuTitle = '';

  focused = false;
  /** The last moment at which it had the focus. */
  lastFocusTimestamp = 0;
  closeRequested = false;

  /** Set to watch what native calls do to the rest of the desktop. */
  nativeOperationDiagnostics?: (reason: string, operation: () => void, logAlways: boolean) => void;

  private readonly platform: string;
  private readonly closeActions: (() => void)[] = [];
  private canFocus: boolean;
  private focusableTimer: NodeJS.Timeout | undefined;
  private zoomFactor = 1;
  /** What it gets back as it is dragged out of the whole screen. */
  private formerSize: Size | undefined;
  private lastSetColors: Partial<ColorsToSet> = {};

  constructor(private readonly settings: WindowSettings) {
    const { nativeWindow, windowType } = settings;
    this.nativeWindow = nativeWindow;
    this.windowType = windowType;
    this.windowId = nativeWindow.id;
    this.webContentsId = nativeWindow.webContents.id;
    this.afterLoadPromise = settings.afterLoadPromise;
    this.positioning = settings.positioning;
    this.screen = settings.screen;
    this.canFocus = settings.focusable;
    this.platform = settings.platform ?? process.platform;
    this.onClose(() => clearInterval(this.focusableTimer));
    nativeWindow.webContents.on('before-input-event', (event, input) =>
      this.onBeforeInput.trigger({ event, input }),
    );
    log.i(`Construct Window ${this}`)();
  }

  toString(): string {
    return `${this.windowType}-${this.windowId}`;
  }

  get destroyed(): boolean {
    return this.nativeWindow.isDestroyed();
  }

  get visible(): boolean {
    return !this.destroyed && this.nativeWindow.isVisible();
  }

  get maximized(): boolean {
    return !this.destroyed && this.nativeWindow.isMaximized();
  }

  get fullscreen(): boolean {
    return !this.destroyed && this.nativeWindow.isFullScreen();
  }

  get defaultTitle(): string {
    return this.settings.defaultTitle();
  }

  get focusable(): boolean {
    return this.canFocus;
  }

  set focusable(focusable: boolean) {
    if (focusable === this.canFocus) return;
    this.canFocus = focusable;
    if (this.isNotificationOnWindows && this.visible && !focusable) {
      // Windows would hand the focus to another program; hiding the window completes this.
      this.run('setFocusable deferred while visible', () => this.nativeWindow.setSkipTaskbar(true), true);
    } else {
      this.applyFocusable(`setFocusable state change to ${focusable}`, true);
    }
    if (this.platform === 'win32') this.focusableTimer ??= this.keepFocusable();
  }

  show(): void {
    if (!this.destroyed) this.run('show', () => this.nativeWindow.show());
  }

  hide(): void {
    if (this.destroyed) return;
    if (this.fullscreen) this.nativeWindow.setFullScreen(false);
    this.run('hide', () => this.nativeWindow.hide(), true);
    if (!this.isNotificationOnWindows || this.visible) return;
    if (this.canFocus) this.focusable = false;
    else this.applyFocusable('setFocusable apply deferred false after hide', true);
  }

  focus(): void {
    this.settings.safeFocus(this, () => {
      if (this.destroyed) return;
      if (this.nativeWindow.isMinimized()) this.nativeWindow.restore();
      if (!this.visible) this.nativeWindow.show();
      this.run('focus', () => this.nativeWindow.focus());
    });
  }

  /** In front, while the keyboard stays where it is. */
  showInactive(): void {
    if (this.destroyed) return;
    this.run('showInactive', () => this.nativeWindow.showInactive(), true);
    this.run('moveTop', () => this.nativeWindow.moveTop(), true);
  }

  /** Also above whatever comes to the front later. */
  showInactiveOnTop(level: ShowLevel): void {
    if (this.destroyed) return;
    const { nativeWindow } = this;
    const keepFocusAway = this.platform === 'win32' && !this.visible;
    const run = (reason: string, operation: () => void) =>
      this.run(`showInactiveOnTop ${reason}`, operation, true);
    if (keepFocusAway) run('setFocusable false', () => nativeWindow.setFocusable(false));
    try {
      run(`setAlwaysOnTop ${level}`, () => nativeWindow.setAlwaysOnTop(true, level));
      this.showInactive();
    } finally {
      if (keepFocusAway && this.canFocus && !this.destroyed) {
        run('restore setFocusable true', () => nativeWindow.setFocusable(true));
      }
    }
  }

  close(): void {
    if (this.destroyed) return;
    this.closeRequested = true;
    this.nativeWindow.close();
  }

  getBounds(): Bounds {
    return this.nativeWindow.getBounds();
  }

  /** Without a width and height it only moves. */
  setBounds(bounds: Partial<Bounds>, animate = false): void {
    if (this.destroyed || this.closeRequested) return;
    try {
      if (bounds.width || bounds.height) {
        const fixed = this.settings.fixBounds({ ...this.getBounds(), ...bounds });
        this.run(`setBounds ${JSON.stringify(fixed)}`, () => this.nativeWindow.setBounds(fixed, animate));
      } else {
        const { x, y } = { ...this.getBounds(), ...bounds };
        const position = [Math.floor(x), Math.floor(y)] as const;
        this.run(`setPosition ${position}`, () => this.nativeWindow.setPosition(...position, animate));
      }
    } catch (error) {
      log.e(`Set window bounds of ${this} to ${JSON.stringify(bounds)} failed`, error)();
    }
  }

  /** Tells where it is. */
  beginDrag(): Pick<Bounds, 'x' | 'y'> {
    this.formerSize = undefined;
    const { x, y } = this.getBounds();
    return { x, y };
  }

  drag({ x, y }: Pick<Bounds, 'x' | 'y'>, animate?: boolean): void {
    // On a Mac, a window that fills the screen is moved as it is.
    if (this.maximized && this.platform !== 'darwin') {
      const { width, height } = this.nativeWindow.getNormalBounds();
      this.formerSize = { width, height };
      this.nativeWindow.unmaximize();
    }
    // Until the drag ends, as the system may need a moment, and still tell the large one.
    this.setBounds({ ...this.formerSize, x: Math.floor(x), y: Math.floor(y) }, animate);
  }

  setBackgroundColor(colors: WindowColors): void {
    if (this.destroyed) return;
    const { backgroundColor, titlebarOverlay, titlebarOverlaySupported } = windowColorsToSet(
      colors,
      this.settings.frame,
      this.platform,
    );
    const last = this.lastSetColors;
    this.lastSetColors = { backgroundColor: backgroundColor ?? last.backgroundColor, titlebarOverlay };
    if (
      titlebarOverlaySupported &&
      titlebarOverlay &&
      !EqualityHelper.equals(titlebarOverlay, last.titlebarOverlay)
    ) {
      this.nativeWindow.setTitleBarOverlay(titlebarOverlay);
    }
    if (backgroundColor && backgroundColor !== last.backgroundColor && this.platform !== 'win32') {
      this.nativeWindow.setBackgroundColor(backgroundColor);
    }
  }

  /** Larger letters need a larger window. */
  applyZoom(factor: number): void {
    const before = this.zoomFactor;
    this.zoomFactor = Math.max(1, factor);
    if (this.destroyed) return;
    const scaled = (length: number) => Math.ceil((length / before) * this.zoomFactor);
    const [oldWidth = 0, oldHeight = 0] = this.nativeWindow.getMinimumSize();
    const [minWidth, minHeight] = [scaled(oldWidth), scaled(oldHeight)];
    try {
      if (minWidth !== oldWidth || minHeight !== oldHeight) {
        this.nativeWindow.setMinimumSize(minWidth, minHeight);
      }
      const [width = 0, height = 0] = this.nativeWindow.getSize();
      if (width < minWidth || height < minHeight) {
        this.nativeWindow.setSize(Math.max(width, minWidth), Math.max(height, minHeight));
      }
    } catch (error) {
      log.reason(`Zoom of ${this} to ${factor}`, error, { logErrorAsWarn: true })();
    }
  }

  /** Runs when the window has closed, in the order given. */
  onClose(action: () => void): void {
    this.closeActions.push(action);
  }

  closed(): void {
    for (const action of this.closeActions.splice(0)) action();
  }

  private get isNotificationOnWindows(): boolean {
    return this.platform === 'win32' && this.windowType === 'Notification';
  }

  private run(reason: string, operation: () => void, logAlways = false): void {
    if (this.nativeOperationDiagnostics) this.nativeOperationDiagnostics(reason, operation, logAlways);
    else operation();
  }

  private applyFocusable(reason: string, logAlways: boolean): void {
    if (this.destroyed) return;
    this.run(reason, () => this.nativeWindow.setFocusable(this.canFocus), logAlways);
  }

  /** Windows forgets the setting now and then. */
  private keepFocusable(): NodeJS.Timeout {
    let runs = 0;
    return setInterval(() => {
      const logAlways = runs++ % 30 === 0;
      if (this.isNotificationOnWindows && this.visible && !this.canFocus) return;
      this.applyFocusable(`setFocusable interval run:${runs} value:${this.canFocus}`, logAlways);
    }, 2000);
  }
}
