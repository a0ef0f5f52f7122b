import { EventEmitter } from 'node:events';
import type { BrowserWindow } from 'electron';
import type { WindowType } from '#foundation/contract/windows';
import type { Bounds } from './placement';
import { Window, type WindowSettings } from './window';

let lastId = 0;

/** A native window without a screen: it keeps what it is told and notes the calls that matter. */
class TestNativeWindow extends EventEmitter {
  readonly id = ++lastId;
  readonly webContents = Object.assign(new EventEmitter(), { id: this.id + 1000 });
  readonly calls: string[] = [];
  bounds: Bounds = { x: 0, y: 0, width: 800, height: 600 };
  normalBounds = this.bounds;
  minimum = [0, 0];
  visible = true;
  destroyed = false;
  fullscreen = false;
  maximized = false;

  isDestroyed = () => this.destroyed;
  isVisible = () => this.visible;
  isFullScreen = () => this.fullscreen;
  isMaximized = () => this.maximized;
  isMinimized = () => false;
  getBounds = () => this.bounds;
  getNormalBounds = () => this.normalBounds;
  getSize = () => [this.bounds.width, this.bounds.height];
  getMinimumSize = () => this.minimum;

  show = () => this.note('show', () => (this.visible = true));
  showInactive = () => this.note('showInactive', () => (this.visible = true));
  hide = () => this.note('hide', () => (this.visible = false));
  focus = () => this.note('focus');
  moveTop = () => this.note('moveTop');
  setAlwaysOnTop = (on: boolean, level = '') => this.note(`setAlwaysOnTop ${on} ${level}`.trimEnd());
  setFocusable = (on: boolean) => this.note(`setFocusable ${on}`);
  setSkipTaskbar = (on: boolean) => this.note(`setSkipTaskbar ${on}`);
  setFullScreen = (on: boolean) => this.note(`setFullScreen ${on}`);
  setTitle = (title: string) => this.note(`setTitle ${title}`);
  setBackgroundColor = (color: string) => this.note(`setBackgroundColor ${color}`);
  unmaximize = () => this.note('unmaximize', () => (this.maximized = false));
  setPosition = (x: number, y: number) => this.note(`setPosition ${x} ${y}`);
  setMinimumSize = (...size: [number, number]) => (this.minimum = size);

  setSize(width: number, height: number): void {
    this.bounds = { ...this.bounds, width, height };
  }

  setBounds(bounds: Bounds): void {
    this.note('setBounds');
    this.bounds = bounds;
  }

  close(): void {
    this.destroyed = true;
    this.emit('closed');
  }

  private note(call: string, effect?: () => void): void {
    this.calls.push(call);
    effect?.();
  }
}

export function createTestWindow(windowType: WindowType, settings: Partial<WindowSettings> = {}) {
  const native = new TestNativeWindow();
  const window = new Window({
    windowType,
    nativeWindow: native as unknown as BrowserWindow,
    afterLoadPromise: Promise.resolve(),
    defaultTitle: () => 'Telephony',
    positioning: 'Centered',
    screen: 'Primary',
    focusable: true,
    frame: {
      transparent: false,
      windowBackgroundTransparent: false,
      hideTitleBar: false,
      titlebarOverlay: false,
    },
    fixBounds: (bounds) => bounds,
    safeFocus: (_, focus) => focus(),
    platform: 'linux',
    ...settings,
  });
  return { window, native };
}
