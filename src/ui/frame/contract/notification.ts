export type NotificationType =
  | 'AutoUpdateAvailable'
  | 'AutoUpdateDownloaded'
  | 'AutoUpdateInfo'
  | 'AutoUpdateProgress'
  | 'Error'
  | 'Warn'
  | 'Info'
  | 'ConfirmLogout'
  | 'ChatMessage'
  | 'ChatRoomInvitation'
  | 'ChatBuddyInvitation'
  | 'ChatOnline'
  | 'ChatOnlineGrouped'
  | 'ApiDeprecated'
  | 'UserInteraction'
  | 'DownloadInfo'
  | 'NewHeadset'
  | 'AudioConfigUnavailable'
  | 'AllWindowsClosed'
  | 'Mfa';

/** A line: ready text, or the key of one that is translated where it is shown. */
export interface NotificationText {
  readonly msg?: string;
  readonly key?: string;
  readonly args?: unknown;
  /** The path of the field that it is about. */
  readonly field?: string;
  /** The address of a picture that says more than the text. */
  readonly picture?: string;
}

export interface NotificationButton {
  readonly message?: string;
  /** For buttons without a ready text. */
  readonly messageKey?: string;
  readonly cssClass?: string;
  /** Pressing it removes the notification, unless this is false. */
  readonly closeOnClick?: boolean;
}

/** Whom and what a notification about a chat concerns. */
export interface ChatNotificationInfo {
  readonly timestamp: number;
  readonly stableId?: string;
  readonly senderId?: string;

  readonly presenceJid?: string;
  readonly presencePersonId?: number;
  readonly presenceDisplayName?: string;

  readonly groupChat: boolean;
  readonly roomJid?: string;
  readonly roomName?: string;
  /** For whom the server knows no name, such as a guest in a room. */
  readonly displayName?: string;
  readonly inviterOriginalJid?: string;
  readonly roomPassword?: string;
  readonly isReaction: boolean;
}

/** Never changed: a new record with the same id takes its place. */
export interface AppNotification {
  /** Unique among the notifications of all windows. */
  readonly id: string;
  readonly notificationType: NotificationType;

  readonly createdMs: number;
  readonly displayedMs?: number;
  readonly expiresAfterCreatedMs?: number;
  readonly expiresAfterDisplayedMs?: number;

  readonly message?: NotificationText;
  readonly subMessages: readonly NotificationText[];
  /** As in `icon-warning tone-warning`. */
  readonly iconCssClass?: string;
  readonly buttons: readonly NotificationButton[];

  readonly chatInfo?: ChatNotificationInfo;
  /** The notifications that this one stands for. */
  readonly groupedIds?: readonly string[];
}

export { chatNotificationTitle, hasLoadingIndicator, lineText } from '../notification';
