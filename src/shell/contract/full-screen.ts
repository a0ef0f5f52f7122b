import { DataEventDispatcher } from '#foundation/contract/events';

const changed = new DataEventDispatcher(false);

/** The user can also leave with a key, and the element can go away. */
export function followFullScreen(): void {
  document.addEventListener('fullscreenchange', () => changed.trigger(!!document.fullscreenElement));
}

/** Lets one element fill the screen, such as the picture of a call. */
export const FullScreenHelper = {
  onFullScreenChanged: changed.expose(),
  fullScreenSupported: !!document.fullscreenEnabled,

  get fullScreenElement(): Element | undefined {
    return document.fullscreenElement ?? undefined;
  },

  async enterFullScreen(element: Element): Promise<void> {
    await element.requestFullscreen();
  },

  async exitFullScreen(): Promise<void> {
    if (document.fullscreenElement) await document.exitFullscreen();
  },
};
