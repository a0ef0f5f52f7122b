import type { IDataEvent, IEvent } from '#foundation/contract/events';
import { call, dataEvent, describeService, event, oneWay } from '#foundation/contract/messaging';
import type { MediaAccess } from './os-integration';

/** One notification as the operating system shows it. */
export interface OsNotification {
  readonly id: string;
  readonly title: string;
  readonly body: string;
  readonly expirationMs?: number;
  /** Their labels. */
  readonly buttons?: readonly string[];
  /** A PNG: its path or data URL. */
  readonly icon?: string;
  readonly silent?: boolean;
  readonly urgent?: boolean;
}

export interface OsNotificationButtonPress {
  readonly id: string;
  readonly index: number;
}

/** Notifications in the operating system's own list. Events carry the notification's id. */
export abstract class OsNotificationService {
  abstract closeNotification(id: string): void;
  abstract requestPermission(): Promise<MediaAccess>;
  /** False when it could not be shown. One with the same id is replaced. */
  abstract openNotification(notification: OsNotification): Promise<boolean>;
  abstract readonly onNotificationClose: IEvent<string>;
  abstract readonly onNotificationClick: IEvent<string>;
  abstract readonly onNotificationButtonPressed: IEvent<OsNotificationButtonPress>;
  abstract readonly onOperatingSystemPermission: IDataEvent<MediaAccess>;
}

export const osNotificationDescription = describeService(OsNotificationService, 'osNotifications', {
  closeNotification: oneWay(),
  requestPermission: call(),
  openNotification: call(),
  onNotificationClose: event(),
  onNotificationClick: event(),
  onNotificationButtonPressed: event(),
  onOperatingSystemPermission: dataEvent(),
});
