import type { EventDispatcher } from '#foundation/contract/events';
import type { Logger } from '#foundation/contract/logging';

/** For steps that others count on: a handler that fails must not keep the next step from happening. */
export function publish<T>(log: Logger, event: EventDispatcher<T>, data: T): void {
  try {
    event.trigger(data);
  } catch (error) {
    log.reason('A listener', error)();
  }
}
