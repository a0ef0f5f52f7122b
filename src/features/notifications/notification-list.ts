import type { Clock } from '#foundation/clock';
import { EqualityHelper } from '#foundation/contract/equality';
import {
  DataEventDispatcher,
  EventDispatcher,
  type IDataEvent,
  type IEvent,
} from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { call, dataEvent, describeService, event, oneWay } from '#foundation/contract/messaging';
import type { AppNotification } from '#ui/frame/contract/notification';
import { isExpired, isForEverybody, isSingletonAutoUpdateNotification } from '#ui/frame/notification';

export type NotificationChange =
  | { readonly add: AppNotification }
  | { readonly update: AppNotification }
  | { readonly remove: string }
  | { readonly forgetUser: true };

export interface ButtonPress {
  readonly id: string;
  readonly index: number;
}

/** The one list behind the notification services of all windows. */
export abstract class NotificationList {
  abstract readonly onChanged: IDataEvent<readonly AppNotification[]>;
  abstract readonly onRemoved: IEvent<AppNotification>;
  abstract readonly onButtonTriggered: IEvent<ButtonPress>;

  /** Applies the changes in their order, and tells the result once. */
  abstract publishNotificationIpc(changes: readonly NotificationChange[]): Promise<void>;
  abstract markDisplayed(ids: readonly string[]): void;
  abstract pressButton(press: ButtonPress): void;
}

export const notificationListDescription = describeService(NotificationList, 'notifications', {
  onChanged: dataEvent(),
  onRemoved: event(),
  onButtonTriggered: event(),
  publishNotificationIpc: call(),
  markDisplayed: oneWay(),
  pressButton: oneWay(),
});

const evictEveryMsecs = 1000;

const log = getLogger('NotificationList');

export class NotificationListImpl extends NotificationList {
  // Never without a value, or other windows would keep the notifications of a list that has crashed.
  readonly onChanged = new DataEventDispatcher<readonly AppNotification[]>([]);
  readonly onRemoved = new EventDispatcher<AppNotification>();
  readonly onButtonTriggered = new EventDispatcher<ButtonPress>();
  private stopTimer?: () => void;

  constructor(private readonly clock: Clock) {
    super();
  }

  async publishNotificationIpc(changes: readonly NotificationChange[]): Promise<void> {
    let list = this.list;
    const removed: AppNotification[] = [];
    for (const change of changes) {
      if ('add' in change) {
        const { add } = change;
        if (list.some(({ id }) => id === add.id)) continue;
        if (isSingletonAutoUpdateNotification(add)) {
          list = list.filter((other) => !isSingletonAutoUpdateNotification(other));
        }
        // Who tries again is told once, and now.
        const before = list.filter((other) => saysSame(other, add));
        removed.push(...before);
        list = [...list.filter((other) => !before.includes(other)), add];
      } else if ('update' in change) {
        list = list.map((other) => (other.id === change.update.id ? change.update : other));
      } else {
        const stays = 'remove' in change ? ({ id }: AppNotification) => id !== change.remove : isForEverybody;
        removed.push(...list.filter((notification) => !stays(notification)));
        list = list.filter(stays);
      }
    }
    this.change(list, removed);
  }

  markDisplayed(ids: readonly string[]): void {
    const displayedMs = this.clock.now();
    const isNew = ({ id, displayedMs }: AppNotification) => !displayedMs && ids.includes(id);
    if (!this.list.some(isNew)) return;
    this.change(this.list.map((shown) => (isNew(shown) ? { ...shown, displayedMs } : shown)));
  }

  /** Removes in the same step, so that a second click finds nothing to press. */
  pressButton(press: ButtonPress): void {
    const pressed = this.list.find(({ id }) => id === press.id);
    const button = pressed?.buttons[press.index];
    if (!pressed || !button) {
      log.w(`There is no button ${press.index} of notification ${press.id}`)();
      return;
    }
    this.onButtonTriggered.trigger(press);
    if (button.closeOnClick !== false) {
      this.change(
        this.list.filter((other) => other !== pressed),
        [pressed],
      );
    }
  }

  destroy(): void {
    this.stopTimer?.();
  }

  private get list(): readonly AppNotification[] {
    return this.onChanged.value ?? [];
  }

  private change(list: readonly AppNotification[], removed: readonly AppNotification[] = []): void {
    this.onChanged.trigger(list);
    for (const notification of removed) this.onRemoved.trigger(notification);
    this.stopTimer ??= list.some(canExpire)
      ? this.clock.after(evictEveryMsecs, () => this.evictExpired())
      : undefined;
  }

  private evictExpired(): void {
    this.stopTimer = undefined;
    const now = this.clock.now();
    const expired = this.list.filter((notification) => isExpired(notification, now));
    const left = expired.length
      ? this.list.filter((notification) => !expired.includes(notification))
      : this.list;
    this.change(left, expired);
  }
}

const saysSame = (a: AppNotification, b: AppNotification) =>
  [a, b].every(({ notificationType }) => notificationType === 'Error') &&
  EqualityHelper.equals([a.message, a.subMessages], [b.message, b.subMessages]);

const canExpire = ({ expiresAfterCreatedMs, expiresAfterDisplayedMs }: AppNotification) =>
  !!(expiresAfterCreatedMs || expiresAfterDisplayedMs);
