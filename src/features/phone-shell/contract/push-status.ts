import type { UserChatStatus } from '#api/messages/call-signals';
import type { IDataEvent } from '#foundation/contract/events';

export const appStatuses = [
  'Suspending',
  'Suspended',
  'Background',
  'Foreground',
  /** Out of sight, but with a call. */
  'BackgroundCall',
  'Terminated',
] as const;

/** What the phone lets the app do. */
export type NativeAppStatus = (typeof appStatuses)[number];

/** What the server shows of the user while the phone's app sleeps. */
export interface PushChatStatus {
  readonly status: UserChatStatus;
  readonly message: string;
  readonly missedCallsOnDnd: boolean;
  /** The status belongs to this device alone. */
  readonly local: boolean;
}

/** Follows the app around the page, and has the server wake it. Absent outside phones. */
export abstract class NativePushStatusService {
  abstract readonly appStatus: IDataEvent<NativeAppStatus | undefined>;
  abstract readonly devicePushToken: IDataEvent<string>;
  /** The phone rings for messages by itself. */
  abstract readonly silenceNotificationTones: IDataEvent<boolean>;
  /** Resolves when the app is in use, and the user logged in over a line that is known to work. */
  abstract awaitApiRecheck(): Promise<void>;
  abstract setPushChatStatusSettings(settings: PushChatStatus): void;
  /** Out of sight, the user has the status for that instead of the chosen one. */
  abstract isOverrideChatStatusWithPush(): boolean;
}

/** Whether somebody can look at the screen. */
export const isInSight = (status: NativeAppStatus | undefined): boolean =>
  status === undefined || status === 'Foreground';
