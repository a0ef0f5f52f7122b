import type { AppNotification } from '#ui/frame/contract/notification';
import { conversationOf } from '#ui/frame/notification';

/** What is shown as one: a notification, or the messages that somebody writes in a row. */
export interface Card {
  readonly key: string;
  readonly latest: AppNotification;
  readonly earlier: readonly AppNotification[];
}

/** The latest first; one that only changes, as the progress of a download, stays where it is. */
export function cardsOf(notifications: readonly AppNotification[]): readonly Card[] {
  return [...Map.groupBy(notifications.toReversed(), keyOf)].map(([key, [latest, ...earlier]]) => ({
    key,
    latest: latest!,
    earlier: earlier.toReversed(),
  }));
}

function keyOf({ id, notificationType, chatInfo }: AppNotification): string {
  const isMessage = notificationType === 'ChatMessage' && chatInfo && !chatInfo.isReaction;
  return isMessage ? `${conversationOf(chatInfo)} ${chatInfo.presenceJid}` : id;
}

/** While somebody is at a card, it stays with all it said, and in its place: `held` are those above and the card itself. */
export function withHeld(notifications: readonly AppNotification[], held: readonly Card[]): readonly Card[] {
  const ids = new Set(notifications.map(({ id }) => id));
  const gone = held.flatMap(({ earlier, latest }) => [...earlier, latest]).filter(({ id }) => !ids.has(id));
  const cards = cardsOf([...gone, ...notifications]);
  const places = held.map(({ key }) => cards.find((card) => card.key === key)!);
  return [...places, ...cards.filter((card) => !places.includes(card))];
}
