import type { AppNotification, NotificationType } from '#ui/frame/contract/notification';
import { conversationOf } from '#ui/frame/notification';

/** What is shown as one: a notification, or the messages that somebody writes in a row. */
export interface Card {
  readonly key: string;
  readonly latest: AppNotification;
  readonly earlier: readonly AppNotification[];
}

const maxEarlier = 5;

/** What a card says at once: somebody may write on and on while the user answers. */
export const shownOf = ({
  earlier,
  latest,
}: Pick<Card, 'earlier' | 'latest'>): readonly AppNotification[] => [...earlier.slice(-maxEarlier), latest];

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

/** What each of these says is outdated by what follows it. */
const steps: readonly NotificationType[] = ['DownloadInfo', 'AutoUpdateProgress'];

/** A button that is still seen has to work, so whoever asks something also takes it back. */
const canStay = ({ buttons, notificationType }: AppNotification) =>
  !buttons.length && !steps.includes(notificationType);

/** Nobody reads any more what was deleted for everybody. */
function withoutDeleted(notification: AppNotification, deleted: ReadonlySet<string>): AppNotification {
  const { chatInfo } = notification;
  if (!chatInfo?.stableId || !deleted.has(chatInfo.stableId)) return notification;
  return {
    ...notification,
    message: { key: 'app.notification.chat.deleted' },
    subMessages: [],
    // Nobody can react to it, either.
    chatInfo: { ...chatInfo, stableId: undefined },
  };
}

/**
 * While somebody is at a card, it stays with all it said, and in its place: `held` are those above and the card itself.
 * Cards with an unsent answer stay, too, wherever the others put them.
 */
export function withHeld(
  notifications: readonly AppNotification[],
  held: readonly Card[],
  answered: readonly Card[] = [],
  deleted: ReadonlySet<string> = new Set(),
): readonly Card[] {
  const gone = new Map(
    // In the order in which they came, so that they keep it.
    [...answered, ...held]
      .toReversed()
      .flatMap(({ earlier, latest }) => [...earlier, latest])
      .filter(canStay)
      .map((notification) => [notification.id, withoutDeleted(notification, deleted)]),
  );
  for (const { id } of notifications) gone.delete(id);
  const cards = cardsOf([...gone.values(), ...notifications]);
  const places = held.flatMap(({ key }) => cards.find((card) => card.key === key) ?? []);
  return [...places, ...cards.filter((card) => !places.includes(card))];
}
