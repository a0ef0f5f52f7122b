import { computed, inject, type Signal } from '@angular/core';
import { PresenceService } from '#features/people/contract/presence';
import { TranslateService } from '#foundation/contract/texts';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { EmojiFinder } from '../emoji/emoji-finder';
import { EmojiPreferences } from '../emoji/emoji-preferences';
import { getReactionsForMessage } from '../shared/reaction-suggestions';
import { emojiOptions, invitations, type MessageBoxOptionType, mentions, quickReactions } from './options';

const maxFavourites = 10;

/** The lists that open while somebody types; those of persons only in rooms. */
export function injectOptionTypes(isRoom: () => boolean): Signal<readonly MessageBoxOptionType[]> {
  const texts = inject(TranslateService);
  const presence = inject(PresenceService);
  const emojis = inject(EmojiPreferences);
  const usedReactions = dataEventToSignal(emojis.topReactions);

  const load = () => EmojiFinder.load(texts.usedLanguage);
  const favourites = () =>
    getReactionsForMessage(maxFavourites, { favourites: emojis.top(usedReactions() ?? {}) });
  const labelOf = (name: string) => texts.getTranslation('messagebox.invite', [name]);
  const forAll = [emojiOptions(load), quickReactions(load, favourites)];
  const inRooms = [...forAll, mentions(presence), invitations(presence, labelOf)];
  return computed(() => (isRoom() ? inRooms : forAll));
}
