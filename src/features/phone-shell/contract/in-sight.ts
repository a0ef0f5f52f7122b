import { DataEventDispatcher } from '#foundation/contract/events';

/**
 * Whether the app of a phone is on its screen, which the page can't tell from its own visibility. Always true elsewhere,
 * and there before any service is.
 */
export const appInSight = new DataEventDispatcher(true);
