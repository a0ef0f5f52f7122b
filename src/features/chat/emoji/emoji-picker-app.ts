import type { AppRef, AppType } from '#ui/frame/contract/layout';
import type { EmojiFinderAppComponent } from './emoji-finder-app.component';

export interface EmojiFinderAppSettings {
  /** Offers the emojis with which the user often reacts, rather than those of their messages. */
  readonly reaction?: boolean;
}

export const emojiFinderApp: AppType<EmojiFinderAppSettings, EmojiFinderAppComponent> = {
  name: 'EmojiFinder',
  load: () => import('./emoji-finder-app.component').then((file) => file.EmojiFinderAppComponent),
  createSettings: () => ({}),
};

/** Hears of the emoji that is chosen in an opened picker, which closes then. */
export function followPicked(popup: AppRef, picked: (emoji: string) => void): void {
  popup.onAfterInitialized(() => {
    (popup.instance as EmojiFinderAppComponent).emojiSelection.subscribe((emoji) => {
      popup.close();
      picked(emoji);
    });
  });
}
