import type { AppRef, AppType } from '../../shell/contract/layout';
import type { EmojiPickerComponent } from './emoji-picker.component';

export interface EmojiPickerSettings {
  /** Offers the emojis with which the user often reacts, rather than those of their messages. */
  readonly reaction?: boolean;
}

export const emojiPickerApp: AppType<EmojiPickerSettings, EmojiPickerComponent> = {
  name: 'EmojiFinder',
  load: () => import('./emoji-picker.component').then((file) => file.EmojiPickerComponent),
  createSettings: () => ({}),
};

/** Hears of the emoji that is chosen in an opened picker, which closes then. */
export function followPicked(popup: AppRef, picked: (emoji: string) => void): void {
  popup.onAfterInitialized(() => {
    (popup.instance as EmojiPickerComponent).emojiSelection.subscribe((emoji) => {
      popup.close();
      picked(emoji);
    });
  });
}
