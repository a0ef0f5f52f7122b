import type { Observable, Unsubscribable } from 'rxjs';
import { DataEventDispatcher, type EventDispatcher, type EventDispatcherSettings } from '../contract/events';
import { getLogger } from '../contract/logging';
import type { Copy, IpcEventSettings } from '../contract/messaging';

const log = getLogger('RemoteEvents');

export interface RemoteEventOptions {
  readonly result?: Copy<unknown>;
  readonly dispatcher?: EventDispatcherSettings;
  readonly ipc?: IpcEventSettings;
}

/** Makes a local event that repeats what its original in another process says. */
export function mirrorEvent<E extends EventDispatcher<unknown>>(
  original: Observable<unknown>,
  { result = (value) => value, dispatcher, ipc = {} }: RemoteEventOptions,
  create: (settings?: EventDispatcherSettings) => E,
): E {
  const publish = (value: unknown) => {
    try {
      if (event instanceof DataEventDispatcher) event.triggerIfChanged(result(value));
      else event.trigger(result(value));
    } catch (error) {
      log.reason('Handling a remote event', error)();
    }
  };
  const follow = () =>
    original.subscribe({ next: publish, error: (error) => log.reason('Following a remote event', error)() });

  const event = create(ipc.subscribeOnDemand ? whileUsed(follow, ipc, dispatcher) : dispatcher);
  if (!ipc.subscribeOnDemand) follow();
  return event;
}

/** Follows only as long as the event has handlers, and a little longer, as many come and go quickly. */
function whileUsed(
  follow: () => Unsubscribable,
  { unsubscribeDelayMsecs = 1000 }: IpcEventSettings,
  settings: EventDispatcherSettings = {},
): EventDispatcherSettings {
  let handlers = 0;
  let following: Unsubscribable | undefined;
  let checking = false;

  const stopUnlessUsed = () => {
    checking = false;
    if (handlers) return;
    following?.unsubscribe();
    following = undefined;
  };
  return {
    ...settings,
    registerCallback: (count, handler) => {
      handlers = count;
      following ??= follow();
      settings.registerCallback?.(count, handler);
    },
    unregisterCallback: (count, handler) => {
      handlers = count;
      if (!checking) setTimeout(stopUnlessUsed, unsubscribeDelayMsecs);
      checking = true;
      settings.unregisterCallback?.(count, handler);
    },
  };
}
