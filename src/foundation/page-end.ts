import { EventDispatcher } from './events/event-dispatcher';

/**
 * The page or its login really ends; before that, the user may still decide to stay. What is said to the server here
 * still leaves.
 */
export const onPageEnd = new EventDispatcher();
