import type { IDataEvent, Remover } from '#foundation/contract/events';
import type { OsNotificationService } from '#host/contract/os-notifications';
import type { Displayed } from '../contract/notification-display';
import { callToOsNotification, type EntrySurroundings, toOsNotification } from './entry';
import { OpenNotifications } from './open-notifications';

/** Tells of calls and notifications through the operating system, or through the browser. */
export class DesktopNotificationService {
  private readonly calls: OpenNotifications;
  private readonly others: OpenNotifications;
  private readonly remove: Remover;

  constructor(displayed: IDataEvent<Displayed>, system: OsNotificationService, around: EntrySurroundings) {
    this.calls = new OpenNotifications(system);
    this.others = new OpenNotifications(system);
    this.remove = displayed.on((now) => this.display(now, around));
  }

  destroy(): void {
    this.remove();
    this.calls.destroy();
    this.others.destroy();
  }

  private display({ calls, notifications }: Displayed, around: EntrySurroundings): void {
    void this.calls.displayNotifications(
      calls.flatMap((call) => {
        const { callActionInfo, callId } = call;
        const back = around.forwards.value?.find((forward) => forward.back && forward.callId === callId);
        if (!callActionInfo.canAccept && !back) return [];
        // Who comes back is told of once more.
        const key = back ? `call_${callId}_${back.since}` : `call_${callId}`;
        return { key, make: () => callToOsNotification(call, around, back?.to) };
      }),
    );
    void this.others.displayNotifications(
      notifications.map((notification) => ({
        key: `notification_${notification.id}`,
        make: () => toOsNotification(notification, around),
        onDisplayed: () => around.notifications.markDisplayed([notification.id]),
      })),
    );
  }
}
