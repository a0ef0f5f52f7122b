import { type TranslateService, textIfKnown } from '#foundation/contract/texts';
import type {
  AppNotification,
  ChatNotificationInfo,
  NotificationText,
  NotificationType,
} from './contract/notification';
import type { NewNotification } from './contract/notifications';

const updates: ReadonlySet<NotificationType> = new Set<NotificationType>([
  'AutoUpdateAvailable',
  'AutoUpdateProgress',
  'AutoUpdateDownloaded',
]);

/** Of these steps on the way to one update, only the latest is of interest. */
export const isSingletonAutoUpdateNotification = ({ notificationType }: AppNotification) =>
  updates.has(notificationType);

export const isUpdate = ({ notificationType }: AppNotification) => notificationType.startsWith('AutoUpdate');

/** About the application itself: whoever logs in next may read it. */
export const isForEverybody = (notification: AppNotification) =>
  isUpdate(notification) || !!notification.message?.key?.startsWith('login.');

export function isExpired(notification: AppNotification, now: number): boolean {
  const { createdMs, displayedMs, expiresAfterCreatedMs = 0, expiresAfterDisplayedMs = 0 } = notification;
  const isOver = (start: number | undefined, limit: number) => !!start && limit > 0 && now > start + limit;
  return isOver(createdMs, expiresAfterCreatedMs) || isOver(displayedMs, expiresAfterDisplayedMs);
}

/** Changes when the notification has been displayed; the progress of an update stays one item in every list. */
export function trackingId({ id, notificationType, displayedMs }: AppNotification): string {
  return notificationType === 'AutoUpdateProgress' ? notificationType : `${id}#${displayedMs ?? ''}`;
}

export const hasLoadingIndicator = ({ notificationType, message }: AppNotification) =>
  notificationType === 'AutoUpdateProgress' && message?.args === 0;

/** A line as people read it, behind the name of the field that it is about. */
export function lineText(
  texts: Pick<TranslateService, 'getTranslation' | 'getTranslationIfExists'>,
  { args, field, key, msg }: NotificationText,
): string {
  const text = msg ?? (key ? texts.getTranslation(key, args) : '');
  const [name] = field?.match(/\w+(?=(\[\d+\])?$)/) ?? [];
  const label = name && textIfKnown(texts, `field.${name}`);
  return label ? `${label}: ${text}` : text;
}

/** The first line may be missing, as in a notification that only has a small text. */
function linesOf([first, ...others]: readonly (NotificationText | undefined)[]) {
  const says = (text: NotificationText | undefined) => !!(text?.msg || text?.key);
  return {
    message: says(first) ? first : undefined,
    subMessages: others.filter((text): text is NotificationText => says(text)),
  };
}

/** Who says it, behind the room if there is one. */
export function chatNotificationTitle({ chatInfo }: AppNotification): string | undefined {
  const name = chatInfo?.presenceDisplayName || chatInfo?.displayName;
  const room = chatInfo?.groupChat && chatInfo.roomName;
  // In a room, the words themselves say who has reacted.
  if (room && chatInfo.isReaction) return room;
  return name && [room, name].filter(Boolean).join(' ← ');
}

export function createNotification(given: NewNotification, id: string, createdMs: number): AppNotification {
  const { type, lines, buttons = [], onUnanswered, ...rest } = given;
  return {
    ...rest,
    ...linesOf(lines),
    id,
    notificationType: type,
    createdMs,
    buttons: buttons.map(({ run, ...button }) => button),
  };
}

/** The address of the person or the room that the user answers to. */
export const conversationOf = ({ groupChat, roomJid, presenceJid }: ChatNotificationInfo) =>
  groupChat ? roomJid : presenceJid;
