import { DataEventDispatcher, type IDataEvent } from '#foundation/contract/events';

const tookPlace = new DataEventDispatcher<boolean>();
const signs = ['keydown', 'pointerdown', 'touchstart', 'click'];
let listening: AbortController | undefined;

/** Whether somebody sits at this window: before that, nothing counts as read. */
export const UserInteractionDetector = {
  init(): void {
    if (listening || tookPlace.value) return;
    listening = new AbortController();
    const options = { capture: true, passive: true, signal: listening.signal };
    for (const sign of signs) {
      addEventListener(sign, () => UserInteractionDetector.triggerInteractionTookPlace(), options);
    }
  },

  /** For what proves it in other ways, such as a phone's shell that came to the front. */
  triggerInteractionTookPlace(): void {
    listening?.abort();
    tookPlace.triggerIfChanged(true);
  },

  onInteractionTookPlace: (): IDataEvent<boolean> => tookPlace,
};
