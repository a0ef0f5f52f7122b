/*
 * Talks to the X server over one connection. open connects, asks for the optional extensions and
 * listens to the root window; watch adds a single window, and X events then come out as desktop
 * events. Some calls change a window directly, while others send a message to the root window,
 * where the window manager picks it up. Apart from titles, properties are read and written as
 * lists of 32-bit numbers, and their names become atoms through one shared cache.
 */
import { EventEmitter } from 'node:events';
import x11, { type Callback, type Client, type Display, type RandR, type ScreenSaver, type Shape } from 'x11';

/**
 * A rectangle in pixels, counted from the upper left corner of the root window.
 */
export interface Area {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

interface DesktopEvents {
  /** The window that got the keyboard; 0 for none of any program. */
  active: [window: number];
  /** Moved, sized, minimised, …: ask the browser what it is now. */
  changed: [window: number];
  title: [window: number, title: string];
  key: [code: number, modifiers: number];
}

/**
 * Tells the window manager that the wish comes from the user's own action, not from a program by
 * itself.
 */
const fromPager = 2;
/**
 * This and the next two are atoms that the X protocol fixes in advance, so they need no question
 * to the server.
 */
const cardinal = 6;
const atomType = 4;
const wmHintsType = 35;

/**
 * What the browser's protocol can't do to a window is asked of the X server and the window manager: hide, raise,
 * keep above, take the frame off, and tell who has the keyboard.
 */
export class X11Desktop extends EventEmitter<DesktopEvents> {
  /**
   * Holds promises, not numbers, so that two callers who want the same name at once share one
   * question.
   */
  private readonly atoms = new Map<string, Promise<number>>();
  private readonly x: Client;
  private readonly root: number;

  private constructor(
    private readonly display: Display,
    private readonly shape: Shape | undefined,
    private readonly saver: ScreenSaver | undefined,
  ) {
    super();
    this.x = display.client;
    this.root = display.screen[0]!.root;
  }

  static async open(): Promise<X11Desktop> {
    const display = await answer<Display>((done) => x11.createClient(done));
    const { client } = display;
    client.on('error', () => {}); // a window that closed in the meantime
    // A missing extension is no failure: without shape, setMouseTransparent does nothing, and
    // without screen-saver, idleMsecs gives 0.
    const desktop = new X11Desktop(
      display,
      await answer<Shape>((done) => client.require('shape', done)).catch(() => undefined),
      await answer<ScreenSaver>((done) => client.require('screen-saver', done)).catch(() => undefined),
    );
    await desktop.listen();
    return desktop;
  }

  private async listen(): Promise<void> {
    // Events carry atoms as numbers, so these must be known before the first event is compared.
    const [active, state, title] = await Promise.all(
      ['_NET_ACTIVE_WINDOW', '_NET_WM_STATE', '_NET_WM_NAME'].map((name) => this.atom(name)),
    );
    // For a key, buttons holds the modifiers, locks included. Control and Shift with Num Lock are
    // 4 + 1 + 16 = 21, and the mask leaves 5.
    this.x.on('event', async ({ name, wid, atom, keycode, buttons }) => {
      if (name === 'ConfigureNotify') this.emit('changed', wid);
      else if (name === 'KeyPress') this.emit('key', keycode, buttons & (shift | control | alt | meta));
      else if (name !== 'PropertyNotify') return;
      else if (atom === state) this.emit('changed', wid);
      else if (atom === title) this.emit('title', wid, await this.title(wid));
      else if (atom === active) await this.tellActive();
    });
    // The active window is a property of the root window, so its changes tell who has the
    // keyboard.
    this.x.ChangeWindowAttributes(this.root, { eventMask: x11.eventMask.PropertyChange! });
  }

  /** Also for a window that had the keyboard before we knew it. */
  async tellActive(): Promise<void> {
    // An absent or empty property counts as 0, no window.
    const [window = 0] = await this.numbers(this.root, '_NET_ACTIVE_WINDOW');
    this.emit('active', window);
  }

  /** Waits until the window manager knows a window whose title holds this text. */
  async find(title: string): Promise<number> {
    // 500 rounds with a pause of 10 ms make about five seconds, and more if the server is slow.
    // The first match wins, so the text should be in one title only.
    for (let left = 500; left > 0; left--) {
      for (const window of await this.numbers(this.root, '_NET_CLIENT_LIST')) {
        if ((await this.title(window)).includes(title)) return window;
      }
      await new Promise((resolve) => setTimeout(resolve, 10));
    }
    throw new Error('The window manager shows no new window. Is one running, such as openbox?');
  }

  watch(window: number): void {
    const { PropertyChange, StructureNotify } = x11.eventMask;
    // Both in one call, as a later call replaces the mask. The first brings titles and states, the
    // second moves and sizes.
    this.x.ChangeWindowAttributes(window, { eventMask: PropertyChange! | StructureNotify! });
  }

  /** Without activation the window keeps out of the user's way until it is clicked. */
  async show(window: number, activate: boolean): Promise<void> {
    // Must be written before the window is mapped, as the window manager looks at it then. A time
    // of 0 asks for no keyboard.
    if (!activate) await this.setNumbers(window, '_NET_WM_USER_TIME', cardinal, [0]);
    this.x.MapWindow(window);
  }

  /** Takes the window off the screen and the task bar; its page goes on. */
  hide(window: number): void {
    this.x.UnmapWindow(window);
    // A window that is already unmapped, such as a minimised one, causes no event of its own, so
    // the window manager is told separately, as ICCCM asks.
    this.toRoot({ name: 'UnmapNotify', event: this.root, wid: window });
  }

  raise(window: number): void {
    this.x.RaiseWindow(window);
  }

  activate(window: number): Promise<void> {
    return this.ask(window, '_NET_ACTIVE_WINDOW', [fromPager, 0, 0]);
  }

  /** A hidden window's states stand on it; a shown one's belong to the window manager. */
  async setState(window: number, state: string, on: boolean, shown: boolean): Promise<void> {
    const atom = await this.atom(`_NET_WM_STATE_${state}`);
    // 1 adds the state and 0 removes it.
    if (shown) return this.ask(window, '_NET_WM_STATE', [on ? 1 : 0, atom, 0, fromPager]);
    // The whole list is written back, so the other states are read first and kept. The set
    // prevents doubles.
    const states = new Set(await this.numbers(window, '_NET_WM_STATE'));
    if (on) states.add(atom);
    else states.delete(atom);
    return this.setNumbers(window, '_NET_WM_STATE', atomType, [...states]);
  }

  async removeFrame(window: number, keepBorder: boolean): Promise<void> {
    const onlyDecorations = 2;
    const border = keepBorder ? 2 : 0;
    const hints = await this.atom('_MOTIF_WM_HINTS');
    // The first number says that only the third, the decorations, counts. The property's type is
    // the same atom as its name.
    await this.setNumbers(window, '_MOTIF_WM_HINTS', hints, [onlyDecorations, 0, border, 0, 0]);
  }

  async setFocusable(window: number, focusable: boolean): Promise<void> {
    // Skips the old second number, which is replaced, and keeps the others. With no hints yet,
    // false gives 1, 0 and seven zeros; the bit 1 in the flags makes the second number count.
    const [flags = 0, , ...rest] = await this.numbers(window, 'WM_HINTS');
    const padded = [...rest, ...Array(7).fill(0)].slice(0, 7);
    await this.setNumbers(window, 'WM_HINTS', wmHintsType, [flags | 1, focusable ? 1 : 0, ...padded]);
  }

  /** Lets clicks through to whatever lies below. */
  setMouseTransparent(window: number, transparent: boolean): void {
    const input = 2;
    // An empty list leaves no part of the window that takes the mouse; a mask of 0 removes the
    // restriction.
    if (transparent) this.shape?.Rectangles(0, input, window, 0, 0, []);
    else this.shape?.Mask(0, input, window, 0, 0, 0);
  }

  async idleMsecs(): Promise<number> {
    if (!this.saver) return 0;
    return (await answer<{ idle: number }>((done) => this.saver?.QueryInfo(this.root, done))).idle;
  }

  /** The screens, the main one first, and the part of it that panels leave free. */
  async screens(): Promise<{ areas: Area[]; workArea: Area | undefined }> {
    const [x, y, width, height] = await this.numbers(this.root, '_NET_WORKAREA');
    // Without the property, width is undefined and there is no work area. Numbers after the first
    // four are ignored.
    const workArea = width && height ? { x: x!, y: y!, width, height } : undefined;
    const { pixel_width, pixel_height } = this.display.screen[0]!;
    const whole = { x: 0, y: 0, width: pixel_width, height: pixel_height };
    // A missing extension or a failed question counts as no screens, and then the whole root
    // window stands for one.
    const connected = await this.connectedScreens().catch(() => []);
    return { areas: connected.length ? connected : [whole], workArea };
  }

  private async connectedScreens(): Promise<Area[]> {
    const randr = await answer<RandR>((done) => this.x.require('randr', done));
    const { crtcs } = await answer<{ crtcs: readonly number[] }>((done) =>
      randr.GetScreenResources(this.root, done),
    );
    const areas = await Promise.all(
      crtcs.map((crtc) => answer<Area>((done) => randr.GetCrtcInfo(crtc, 0, done))),
    );
    // A crtc that drives no screen has a width of 0. The copy drops the reply's other fields.
    return areas.filter((area) => area.width > 0).map(({ x, y, width, height }) => ({ x, y, width, height }));
  }

  /** Catches a key for us wherever the user presses it; Caps Lock and Num Lock don't matter. */
  async grabKey(symbol: number, modifiers: number): Promise<{ code: number; release: () => void }> {
    const { min_keycode: first, max_keycode: last } = this.display;
    const keys = await answer<number[][]>((done) => this.x.GetKeyboardMapping(first, last - first + 1, done));
    // The rows start at the first key code: with 8 as the first, row 30 is key 38.
    const code = first + keys.findIndex((symbols) => symbols.includes(symbol));
    const locks = [0, 2, 16, 18];
    // X compares modifiers exactly, so each state of the locks needs its own grab: for Control (4)
    // these are 4, 6, 20 and 22. Releasing must go through the same list.
    for (const lock of locks) this.x.GrabKey(this.root, 0, modifiers | lock, code, 1, 1);
    const release = () => {
      for (const lock of locks) this.x.UngrabKey(this.root, code, modifiers | lock);
    };
    return { code, release };
  }

  private atom(name: string): Promise<number> {
    const known = this.atoms.get(name);
    if (known) return known;
    const asked = answer<number>((done) => this.x.InternAtom(false, name, done));
    this.atoms.set(name, asked);
    return asked;
  }

  private async title(window: number): Promise<string> {
    return (await this.property(window, '_NET_WM_NAME')).toString();
  }

  private async numbers(window: number, name: string): Promise<number[]> {
    const data = await this.property(window, name);
    // Whole numbers only: 10 bytes give 2, and an empty buffer gives none.
    return Array.from({ length: data.length >> 2 }, (_, index) => data.readUInt32LE(index * 4));
  }

  private async property(window: number, name: string): Promise<Buffer> {
    const atom = await this.atom(name);
    // Type 0 accepts any type, and the length counts units of four bytes. A failure, as with a
    // closed window, looks like an absent property to the callers.
    const { data } = await answer<{ data: Buffer }>((done) =>
      this.x.GetProperty(0, window, atom, 0, 0, 100_000, done),
    ).catch(() => ({ data: undefined }));
    return data ?? Buffer.alloc(0);
  }

  private async setNumbers(window: number, name: string, type: number, values: number[]): Promise<void> {
    const data = Buffer.alloc(values.length * 4);
    // The shift makes a negative value unsigned, as the write refuses it otherwise: -1 becomes
    // 4294967295.
    for (const [index, value] of values.entries()) data.writeUInt32LE(value >>> 0, index * 4);
    this.x.ChangeProperty(0, window, await this.atom(name), type, 32, data);
  }

  /** A wish that the window manager may refuse. */
  private async ask(window: number, type: string, data: number[]): Promise<void> {
    const message = {
      message_type: await this.atom(type),
      format: 32,
      data: [...data, 0, 0, 0, 0, 0].slice(0, 5),
    };
    this.toRoot({ name: 'ClientMessage', wid: window, ...message });
  }

  private toRoot(event: object): void {
    // The window manager listens on the root window with these masks, so the event reaches it
    // there.
    const { SubstructureNotify, SubstructureRedirect } = x11.eventMask;
    this.x.SendEvent(this.root, false, SubstructureNotify! | SubstructureRedirect!, event);
  }
}

/**
 * These four are bits of X's modifier state, joined with |. The same values go into grabKey and
 * come out of the event 'key'.
 */
export const shift = 1;
export const control = 4;
export const alt = 8;
export const meta = 64;

/**
 * The caller passes a closure, so the method keeps its object. An error rejects, and nothing is
 * retried.
 */
function answer<T>(ask: (done: Callback<T>) => void): Promise<T> {
  return new Promise((resolve, reject) => {
    ask((error, result) => (error ? reject(error) : resolve(result)));
  });
}
