import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import type { MediaAccess } from '#host/contract/os-integration';
import {
  type OsNotification,
  type OsNotificationButtonPress,
  OsNotificationService,
} from '#host/contract/os-notifications';
import { UserInteractionDetector } from '#ui/frame/contract/user-interaction';

const accessOf: { readonly [P in NotificationPermission]: MediaAccess } = {
  default: 'Unknown',
  denied: 'Denied',
  granted: 'Granted',
};

/** Phones have browsers without notifications. */
const permission = () => globalThis.Notification?.permission ?? 'denied';

/** Lets the browser show them. It draws no buttons, so a click on the notification leads to where they are. */
export class BrowserNotificationService extends OsNotificationService {
  readonly onNotificationClose = new EventDispatcher<string>();
  readonly onNotificationClick = new EventDispatcher<string>();
  readonly onNotificationButtonPressed = new EventDispatcher<OsNotificationButtonPress>();
  readonly onOperatingSystemPermission = new DataEventDispatcher(accessOf[permission()]);
  private readonly open = new Map<string, Notification>();

  async requestPermission(): Promise<MediaAccess> {
    const access = accessOf[await (globalThis.Notification?.requestPermission() ?? permission())];
    this.onOperatingSystemPermission.triggerIfChanged(access);
    return access;
  }

  async openNotification({ id, title, expirationMs, ...options }: OsNotification): Promise<boolean> {
    if (permission() !== 'granted') return false;
    const { body, icon, silent, urgent } = options;
    const shown = new Notification(title, { body, icon, silent, tag: id, requireInteraction: urgent });
    this.open.set(id, shown);
    shown.onclick = () => {
      window.focus();
      // The browser tells of no press, though somebody is there now.
      UserInteractionDetector.triggerInteractionTookPlace();
      this.onNotificationClick.trigger(id);
      shown.close();
    };
    shown.onclose = () => {
      if (this.open.get(id) !== shown) return;
      this.open.delete(id);
      this.onNotificationClose.trigger(id);
    };
    if (expirationMs) setTimeout(() => shown.close(), expirationMs);
    return new Promise((resolve) => {
      shown.onshow = () => resolve(true);
      shown.onerror = () => resolve(false);
    });
  }

  closeNotification(id: string): void {
    this.open.get(id)?.close();
  }
}
