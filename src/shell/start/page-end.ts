import type { ApiClientService } from '#api/contract/api-client';
import type { Remover } from '#foundation/contract/events';
import { onPageEnd } from '#foundation/page-end';

/** A page that the browser only puts aside may come back, and keeps its session. Only one window has a connection to end. */
export function watchPageEnd(connection?: Pick<ApiClientService, 'disconnect'>): void {
  const atEnd = (run: () => unknown) =>
    addEventListener('pagehide', ({ persisted }) => void (persisted || run()));
  // Two listeners, as messages are written between them.
  atEnd(() => onPageEnd.trigger());
  if (connection) atEnd(() => connection.disconnect());
}

/** Whoever closes or reloads the page while work would be lost is asked by the browser, in its own words. */
export function guardPage(losesWork: () => boolean): Remover {
  let hasEnded = false;
  const removeEnd = onPageEnd.on(() => {
    hasEnded = true;
  });
  const ask = (event: Event) => {
    if (!hasEnded && losesWork()) event.preventDefault();
  };
  // Before those who end with the page.
  addEventListener('beforeunload', ask, { capture: true });
  return () => {
    removeEnd();
    removeEventListener('beforeunload', ask, { capture: true });
  };
}
