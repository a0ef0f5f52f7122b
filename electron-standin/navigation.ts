/*
 * Holds each document request of a page at the browser's fetch layer, lets the host object through
 * an event, then fails or continues the request.
 */
import type { EventEmitter } from 'node:events';
import type { Page } from './chromium';
import { isPrevented } from './preventable';
import { fromBrowser } from './protocol';

/** Stops every page on its way elsewhere until the host has had its say. */
export function guardNavigation(page: Page, events: EventEmitter, ownDoing: () => boolean): void {
  const { session } = page;
  session.on('Fetch.requestPaused', ({ requestId, request, frameId, redirectedRequestId }) => {
    const url = fromBrowser(request.url);
    const event = redirectedRequestId ? 'will-redirect' : 'will-navigate';
    // Other frames pass unasked. A redirect of the page itself is asked about even while
    // `ownDoing` answers true; a first request then is not.
    const asked = frameId === page.targetId && (redirectedRequestId || !ownDoing());
    const refused = asked && isPrevented(events, event, { url, isMainFrame: true }, url);
    const answer = refused
      ? session.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' })
      : session.send('Fetch.continueRequest', { requestId });
    answer.catch(() => {}); // the page is gone
  });
  session.send('Fetch.enable', { patterns: [{ resourceType: 'Document' }] }).catch(() => {});
}
