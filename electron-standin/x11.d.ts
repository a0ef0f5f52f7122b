/** The few calls of the package that we use; it ships without types. */
declare module 'x11' {
  // The error comes first, which both answer and promisify rely on.
  export type Callback<T> = (error: unknown, result: T) => void;

  // One shape for all kinds of event, though not every field is filled for each: atom belongs to
  // PropertyNotify, keycode and buttons to KeyPress. Look at name first.
  export interface Event {
    readonly name: string;
    readonly wid: number;
    readonly atom: number;
    readonly keycode: number;
    readonly buttons: number;
  }

  export interface Client {
    on(event: 'event', listener: (event: Event) => void): void;
    on(event: 'error', listener: (error: unknown) => void): void;
    /**
     * One overload for each extension ties its name to the type that the callback gets.
     */
    require(extension: 'shape', callback: Callback<Shape>): void;
    require(extension: 'screen-saver', callback: Callback<ScreenSaver>): void;
    require(extension: 'randr', callback: Callback<RandR>): void;
    require(extension: 'xtest', callback: Callback<Input>): void;
    close(callback: () => void): void;

    InternAtom(onlyIfExists: boolean, name: string, callback: Callback<number>): void;
    /**
     * Literal types such as 0 allow just the value in use here; another value needs a wider type
     * first.
     */
    GetProperty(
      remove: 0,
      window: number,
      name: number,
      type: number,
      offset: number,
      length: number,
      callback: Callback<{ readonly data: Buffer }>,
    ): void;
    /**
     * The units are bits for each item, so with 32 the data must be a multiple of four bytes long.
     */
    ChangeProperty(mode: 0, window: number, name: number, type: number, units: number, data: Buffer): void;
    ChangeWindowAttributes(window: number, attributes: { eventMask: number }): void;
    SendEvent(destination: number, propagate: boolean, eventMask: number, event: object): void;

    MapWindow(window: number): void;
    UnmapWindow(window: number): void;
    RaiseWindow(window: number): void;

    GetKeyboardMapping(first: number, count: number, callback: Callback<number[][]>): void;
    GrabKey(window: number, ownerEvents: 0, modifiers: number, key: number, pointer: 1, keyboard: 1): void;
    /**
     * Takes the key before the modifiers, the other way round from GrabKey. Both are numbers, so
     * the compiler doesn't notice a swap.
     */
    UngrabKey(window: number, key: number, modifiers: number): void;
  }

  export interface Display {
    readonly client: Client;
    readonly screen: readonly {
      readonly root: number;
      readonly pixel_width: number;
      readonly pixel_height: number;
    }[];
    /**
     * Both ends belong to the range: 8 to 255 are 248 keys.
     */
    readonly min_keycode: number;
    readonly max_keycode: number;
  }

  export interface Shape {
    Rectangles(operation: 0, kind: 2, window: number, x: 0, y: 0, rectangles: []): void;
    Mask(operation: 0, kind: 2, window: number, x: 0, y: 0, bitmap: 0): void;
  }

  export interface ScreenSaver {
    /**
     * The idle time is in milliseconds.
     */
    QueryInfo(window: number, callback: Callback<{ readonly idle: number }>): void;
  }

  export interface RandR {
    GetScreenResources(window: number, callback: Callback<{ readonly crtcs: readonly number[] }>): void;
    GetCrtcInfo(
      crtc: number,
      time: 0,
      callback: Callback<{
        readonly x: number;
        readonly y: number;
        readonly width: number;
        readonly height: number;
      }>,
    ): void;
  }

  export interface Input {
    readonly MotionNotify: number;
    readonly ButtonPress: number;
    readonly ButtonRelease: number;
    /**
     * The delay is in milliseconds. For a motion, a button of 0 means that x and y are a position,
     * not a distance.
     */
    FakeInput(type: number, button: number, delay: number, window: number, x: number, y: number): void;
  }

  const x11: {
    createClient(callback: Callback<Display>): void;
    createClient(options: { readonly display: string }, callback: Callback<Display>): void;
    /**
     * The names are not checked: a misspelt one compiles and gives undefined.
     */
    readonly eventMask: Readonly<Record<string, number>>;
    readonly keySyms: Readonly<Record<string, number>>;
  };
  export default x11;
}
