import { RejectionReason } from '#foundation/contract/errors';
import type { IDataEvent, IEvent, Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { errorLines } from '../error-lines';
import type {
  AppNotification,
  ChatNotificationInfo,
  NotificationButton,
  NotificationText,
  NotificationType,
} from './notification';

export { errorLines };

const log = getLogger('Notifications');

/** A button with what it does, in the window that asked. */
export interface ActiveButton extends NotificationButton {
  readonly run?: () => void;
}

export interface NewNotification {
  /** Nothing is published while a notification with this id is there; without one, it gets its own. */
  readonly id?: string;
  readonly type: NotificationType;
  /** The first one is the title. */
  readonly lines: readonly (NotificationText | undefined)[];
  readonly iconCssClass?: string;
  readonly buttons?: readonly ActiveButton[];
  /** Runs when the notification has gone without any button. */
  readonly onUnanswered?: () => void;

  readonly expiresAfterCreatedMs?: number;
  readonly expiresAfterDisplayedMs?: number;
  readonly chatInfo?: ChatNotificationInfo;
  readonly groupedIds?: readonly string[];
}

/** What the user should notice: one list for all windows. */
export abstract class NotificationService {
  abstract readonly onChanged: IDataEvent<readonly AppNotification[]>;
  abstract readonly onRemoved: IEvent<AppNotification>;
  abstract getById(id: string): AppNotification | undefined;

  /** Answers the notification's id. */
  abstract publishNotification(notification: NewNotification): string;
  /** Takes the place of the listed one, if it is still there; what its buttons do stays. */
  abstract publishChange(id: string, notification: NewNotification): void;
  /** Takes the place of the listed notification with the same id, if there is one. */
  abstract updateNotification(notification: AppNotification): void;
  abstract remove(id: string): void;
  abstract removeMatches(matches: (notification: AppNotification) => boolean): void;
  /** Leaves only what is for everybody. */
  abstract forgetUser(): void;
  /** Starts the time that is counted from the first display. */
  abstract markDisplayed(ids: readonly string[]): void;

  /** Whichever window the button is pressed in, the callback runs here, once. */
  abstract registerButtonCallback(id: string, callback: (index: number) => void): Remover;
  abstract triggerButtonByIndex(id: string, index: number): void;

  /**
   * Says what went wrong, under a title if there is one. Nothing is said of what the user stopped, and nothing twice
   * that has an id.
   */
  publishError(
    reason: unknown,
    title?: NotificationText,
    buttons?: readonly ActiveButton[],
    id?: string,
  ): string | undefined {
    const lines = errorLines(reason);
    if (!title && !lines.length) return undefined;
    if (RejectionReason.isRejectionReason(reason) && reason.silentError) return undefined;
    const subject = title?.key ?? title?.msg ?? '';
    log.reason(subject, reason, { logErrorAsWarn: true, logNonErrorAsWarn: true })();
    // Some errors bring the title themselves.
    const others = title?.key ? lines.filter(({ key }) => key !== title.key) : lines;
    return this.publishNotification({
      ...looks.Error,
      lines: title ? [title, ...others] : lines,
      buttons,
      id,
    });
  }

  publishWarn(lines: NewNotification['lines'], buttons?: readonly ActiveButton[]): string {
    return this.publishNotification({ ...looks.Warn, lines, buttons });
  }

  publishInfo(lines: NewNotification['lines'], buttons?: readonly ActiveButton[]): string {
    return this.publishNotification({ ...looks.Info, lines, buttons });
  }
}

const look = <T extends NotificationType>(type: T, iconCssClass: string) =>
  ({ type, iconCssClass, expiresAfterDisplayedMs: 25_000 }) as const;

const looks = {
  Error: look('Error', 'icon-error tone-danger'),
  Warn: look('Warn', 'icon-warning tone-warning'),
  Info: look('Info', 'icon-info tone-neutral'),
};
