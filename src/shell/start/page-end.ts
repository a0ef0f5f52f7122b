import type { ApiClientService } from '#api/contract/api-client';
import { EventDispatcher } from '#foundation/contract/events';

/** The page really goes; before that, the user may still decide to stay. What is said to the server here still leaves. */
export const onPageEnd = new EventDispatcher();

/** A page that the browser only puts aside may come back, and keeps its session. Only one window has a connection to end. */
export function watchPageEnd(connection?: Pick<ApiClientService, 'disconnect'>): void {
  const atEnd = (run: () => unknown) =>
    addEventListener('pagehide', ({ persisted }) => void (persisted || run()));
  // Two listeners, as messages are written between them.
  atEnd(() => onPageEnd.trigger());
  if (connection) atEnd(() => connection.disconnect());
}
