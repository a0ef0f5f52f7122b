import type { WebRTCBridge } from '../bridge/web-rtc-bridge';

let installed: WebRTCBridge | undefined;

/** The one bridge over which all objects of this page speak. */
export function webRtcBridge(): WebRTCBridge {
  if (!installed) throw new Error('The telephony of the phone is not installed');
  return installed;
}

export function useWebRtcBridge(bridge: WebRTCBridge): void {
  installed = bridge;
}

type Listener = ((event: Event) => void) | null;

/** Gives a class the members that a standard object has for each of its events, such as `onended`. */
export function addHandlerMembers(type: { readonly prototype: EventTarget }, ...events: string[]): void {
  for (const name of events) {
    const handlers = new WeakMap<object, NonNullable<Listener>>();
    Object.defineProperty(type.prototype, `on${name}`, {
      get(this: EventTarget): Listener {
        return handlers.get(this) ?? null;
      },
      set(this: EventTarget, handler: Listener) {
        const former = handlers.get(this);
        if (former) this.removeEventListener(name, former);
        handlers.delete(this);
        if (!handler) return;
        const call = (event: Event) => handler.call(this, event);
        handlers.set(this, call);
        this.addEventListener(name, call);
      },
    });
  }
}

/** An event with members of its own. */
export const eventWith = <T extends object>(name: string, members: T): Event & T =>
  Object.assign(new Event(name), members);
