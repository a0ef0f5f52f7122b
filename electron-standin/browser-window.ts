/*
 * Gives each window of the program the interface of Electron's BrowserWindow, joining a
 * NativeWindow for the frame on the desktop with a WebContents for the page. The native window is
 * made asynchronously, so loading, titling and closing wait for its made promise, while the
 * getters answer at once from fields kept here. Those fields hold what the program last asked for
 * until refresh replaces place and state with what the desktop reports. The module also keeps the
 * list of living windows and the one with the focus, which the application object reaches through
 * find and focusMoved.
 */
import { EventEmitter } from 'node:events';
import type { BrowserWindowConstructorOptions, BrowserWindow as ElectronWindow, Rectangle } from 'electron';
import type { Page } from './chromium';
import { NativeWindow, type WindowState } from './native-window';
import { isPrevented } from './preventable';
import { screen } from './screen';
import { unavailable } from './unavailable';
import { WebContents } from './web-contents';

type Surface = Pick<
  ElectronWindow,
  | 'id'
  | 'show'
  | 'showInactive'
  | 'hide'
  | 'focus'
  | 'moveTop'
  | 'close'
  | 'destroy'
  | 'loadURL'
  | 'isDestroyed'
  | 'isVisible'
  | 'isFocused'
  | 'isFocusable'
  | 'isMinimized'
  | 'isMaximized'
  | 'isFullScreen'
  | 'isAlwaysOnTop'
  | 'minimize'
  | 'maximize'
  | 'unmaximize'
  | 'restore'
  | 'setFullScreen'
  | 'getBounds'
  | 'getNormalBounds'
  | 'setBounds'
  | 'getSize'
  | 'setSize'
  | 'getPosition'
  | 'setPosition'
  | 'getMinimumSize'
  | 'setMinimumSize'
  | 'getTitle'
  | 'setTitle'
  | 'setAlwaysOnTop'
  | 'setFocusable'
  | 'setSkipTaskbar'
  | 'setIgnoreMouseEvents'
  | 'flashFrame'
  | 'getNativeWindowHandle'
  | 'setBackgroundColor'
  | 'setMenuBarVisibility'
  | 'setTitleBarOverlay'
  | 'setOverlayIcon'
>;

/**
 * In order of creation, by id. A window is in here from its constructor until gone, so one that is
 * about to close still counts.
 */
const all = new Map<number, BrowserWindow>();
let lastId = 0;
let focused: BrowserWindow | undefined;

/**
 * Events for coming into a state, and below for leaving it. Normal has an empty name because it
 * has no event of its own, and refresh skips empty names.
 */
const entering = {
  normal: '',
  minimized: 'minimize',
  maximized: 'maximize',
  fullscreen: 'enter-full-screen',
};
const leaving = {
  normal: '',
  minimized: 'restore',
  maximized: 'unmaximize',
  fullscreen: 'leave-full-screen',
};

export class BrowserWindow extends EventEmitter implements Surface {
  readonly id = ++lastId;
  readonly webContents: WebContents;
  private readonly native: NativeWindow;
  private area: Rectangle;
  /**
   * The last area known in the normal state, kept while the window is minimized, maximized or
   * fullscreen.
   */
  private normalArea: Rectangle;
  private state: WindowState = 'normal';
  private minimum: [number, number];
  private title: string;
  private visible: boolean;
  private focusable: boolean;
  private onTop: boolean;
  private destroyed = false;

  constructor(options: BrowserWindowConstructorOptions = {}) {
    super();
    this.area = placeFor(options);
    this.normalArea = this.area;
    this.minimum = [options.minWidth ?? 0, options.minHeight ?? 0];
    this.title = options.title ?? '';
    this.visible = options.show ?? true;
    this.focusable = options.focusable ?? true;
    this.onTop = options.alwaysOnTop ?? false;
    // When the page asks to be closed it takes the same way as close, so the host can refuse that
    // too.
    this.webContents = new WebContents(options.webPreferences ?? {}, () => this.close());
    this.native = new NativeWindow(
      {
        shown: this.visible,
        frame: options.frame === false ? 'none' : options.titleBarStyle === 'hidden' ? 'border' : 'full',
        focusable: this.focusable,
        alwaysOnTop: this.onTop,
        skipTaskbar: options.skipTaskbar ?? false,
        area: this.area,
      },
      (page) => this.webContents.attach(page),
    );
    all.set(this.id, this);
    if (options.fullscreen) this.setFullScreen(true);
  }

  static getAllWindows = () => [...all.values()];
  static getFocusedWindow = () => focused ?? null;
  static fromId = (id: number) => all.get(id) ?? null;

  async loadURL(url: string): Promise<void> {
    // There is no page to load anything into before this.
    await this.native.made;
    await this.webContents.loadURL(url);
  }

  show(): void {
    this.appear(true);
  }

  showInactive(): void {
    this.appear(false);
  }

  private appear(activate: boolean): void {
    const before = this.visible;
    this.visible = true;
    this.native.show(activate && this.focusable);
    if (this.onTop) this.native.setFlag('ABOVE', true);
    // A second call may still raise or activate the window, but it is neither placed again nor
    // announced as shown.
    if (before) return;
    this.native.place(this.area);
    this.emit('show');
  }

  hide(): void {
    if (!this.visible) return;
    this.visible = false;
    this.native.hide();
    this.emit('hide');
  }

  focus = () => this.native.focus();
  moveTop = () => this.native.raise();

  close(): void {
    if (!this.destroyed) this.requestClose();
  }

  /** The host may refuse, whoever asked; false when it did. */
  requestClose(): boolean {
    if (isPrevented(this, 'close')) return false;
    // true means only that the host agreed. The window is gone when closed is emitted, and whoever
    // needs that has to wait for it.
    this.end(() => this.webContents.close());
    return true;
  }

  destroy(): void {
    if (!this.destroyed) this.end(() => this.webContents.closeAtOnce());
  }

  /** Not before there is a page that can end. */
  private end(close: () => void): void {
    // If the window could not be made or the closing fails, gone runs all the same, so closed is
    // emitted and nobody waits for it in vain.
    this.native.made.then(close).catch(() => this.gone());
  }

  isDestroyed = () => this.destroyed;
  isVisible = () => this.visible && !this.destroyed;
  isFocused = () => focused === this;
  isFocusable = () => this.focusable;
  isMinimized = () => this.state === 'minimized';
  isMaximized = () => this.state === 'maximized';
  isFullScreen = () => this.state === 'fullscreen';
  isAlwaysOnTop = () => this.onTop;

  /**
   * Like the three below, this only asks the desktop. The state here changes when refresh hears of
   * it, so isMinimized may still be false right after.
   */
  minimize = () => this.native.setState('minimized');
  maximize = () => this.native.setState('maximized');
  unmaximize = () => this.native.setState('normal');
  restore = () => this.native.setState('normal');
  setFullScreen = (on: boolean) => this.native.setState(on ? 'fullscreen' : 'normal');

  /**
   * A copy, so that a caller who changes the result does not move what we remember.
   */
  getBounds = () => ({ ...this.area });
  getNormalBounds = () => ({ ...this.normalArea });

  setBounds(bounds: Partial<Rectangle>): void {
    // Parts that are not given stay as they are. With an area of 800 by 600 and a minimum of 400
    // by 300, a width of 200 becomes 400, and height and position remain.
    const { width, height, ...position } = { ...this.area, ...bounds };
    const [minWidth, minHeight] = this.minimum;
    this.area = { ...position, width: Math.max(width, minWidth), height: Math.max(height, minHeight) };
    // In any other state the new area is not the one to return to, so the remembered one stays.
    if (this.state === 'normal') this.normalArea = this.area;
    this.native.place(this.area);
  }

  getSize = () => [this.area.width, this.area.height];
  setSize = (width: number, height: number) => this.setBounds({ width, height });
  getPosition = () => [this.area.x, this.area.y];
  setPosition = (x: number, y: number) => this.setBounds({ x, y });
  getMinimumSize = () => [...this.minimum];

  setMinimumSize(width: number, height: number): void {
    this.minimum = [width, height];
  }

  getTitle = () => this.title;

  setTitle(title: string): void {
    this.title = title;
    // Written as JSON the title is a valid string literal, whatever quotes or line breaks it
    // holds.
    const show = () => this.webContents.executeJavaScript(`document.title = ${JSON.stringify(title)}`);
    this.native.made.then(show).catch(() => {}); // gone
  }

  setAlwaysOnTop(on: boolean): void {
    this.onTop = on;
    this.native.setFlag('ABOVE', on);
  }

  setFocusable(focusable: boolean): void {
    this.focusable = focusable;
    this.native.setFocusable(focusable);
  }

  setSkipTaskbar = (skip: boolean) => this.native.setFlag('SKIP_TASKBAR', skip);
  flashFrame = (on: boolean) => this.native.setFlag('DEMANDS_ATTENTION', on);
  setIgnoreMouseEvents = (ignore: boolean) => this.native.setMouseTransparent(ignore);

  getNativeWindowHandle(): Buffer {
    const handle = Buffer.alloc(8);
    // Fills the first four of the eight bytes, lowest byte first, and leaves the others zero:
    // 0x01020304 becomes 04 03 02 01 00 00 00 00.
    handle.writeUInt32LE(this.native.xWindow);
    return handle;
  }

  // The page paints over all of it, and these are drawn by Electron alone.
  setBackgroundColor(): void {}
  setMenuBarVisibility(): void {}
  setTitleBarOverlay = () => unavailable('window buttons over the page');
  setOverlayIcon = () => unavailable('task bar badge');

  /** The window manager or the user moved, sized or changed it. */
  async refresh(): Promise<void> {
    const current = await this.native.current();
    // The window may have gone while we were asking, and a destroyed one must not emit anything
    // more.
    if (!current || this.destroyed) return;
    const { area, state } = current;
    const before = { area: this.area, state: this.state };
    this.state = state;
    // A minimized window keeps its last area, so minimizing emits neither move nor resize.
    if (state !== 'minimized') this.area = area;
    if (state === 'normal') this.normalArea = area;
    // Also after the host's own changes, which are known already.
    this.webContents.resized();
    if (before.area.x !== this.area.x || before.area.y !== this.area.y) this.emit('move', {});
    if (before.area.width !== this.area.width || before.area.height !== this.area.height) {
      this.emit('resize', {});
    }
    if (before.state === state) return;
    // Leaving comes before entering: from maximized to fullscreen this emits unmaximize and then
    // enter-full-screen, from normal to minimized only minimize.
    if (leaving[before.state]) this.emit(leaving[before.state]);
    if (entering[state]) this.emit(entering[state]);
  }

  titleChanged(title: string): void {
    if (title === this.webContents.title) return;
    // The page's title is taken over even if the host prevents the event; only the window's own
    // title then stays. A repeated report of the same title ends above without an event.
    this.webContents.title = title;
    if (!isPrevented(this, 'page-title-updated', {}, title, true)) this.title = title;
  }

  gone(): void {
    // Reached both when the browser reports the page closed and when closing fails; the second
    // time does nothing, so closed is emitted once.
    if (this.destroyed) return;
    this.destroyed = true;
    this.visible = false;
    this.native.gone();
    if (focused === this) focused = undefined;
    all.delete(this.id);
    this.webContents.gone();
    // Comes last, so that listeners find the window destroyed and no longer in the list.
    this.emit('closed');
  }

  isXWindow = (xWindow: number) => this.native.xWindow === xWindow;
  hasPage = (page: Page) => this.webContents.isPage(page);
}

export function find(matches: (window: BrowserWindow) => boolean): BrowserWindow | undefined {
  return [...all.values()].find(matches);
}

/** Returns who lost the keyboard, if it was one of ours. */
export function focusMoved(to: BrowserWindow | undefined): BrowserWindow | undefined {
  // A hidden window shows for a moment while it is made.
  if (to && !to.isVisible()) return undefined;
  const before = focused;
  if (before === to) return undefined;
  // Set before the events, so that isFocused already gives the new answer inside their handlers.
  // Without a window of ours as the target it becomes undefined, and only blur is emitted.
  focused = to;
  before?.emit('blur');
  to?.emit('focus');
  return before;
}

function placeFor({ x, y, width = 800, height = 600 }: BrowserWindowConstructorOptions): Rectangle {
  // Needs the screen to have been read, which the application does before it reports ready.
  const { workArea } = screen.getPrimaryDisplay();
  // Centred in the work area unless a position is given: a width of 800 in 1920 leaves 1120, so x
  // lies 560 from the left edge. A window larger than the area starts at its edge instead of
  // beyond it.
  return {
    x: x ?? workArea.x + Math.max(0, (workArea.width - width) >> 1),
    y: y ?? workArea.y + Math.max(0, (workArea.height - height) >> 1),
    width,
    height,
  };
}
