import { Notification, nativeImage } from 'electron';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { MediaAccess } from '../contract/os-integration';
import {
  type OsNotification,
  type OsNotificationButtonPress,
  OsNotificationService,
} from '../contract/os-notifications';

const log = getLogger('OsNotifications');

/** The system may never say what became of a notification. */
const patienceMsecs = 5000;

export class OsNotificationServiceImpl extends OsNotificationService {
  readonly onNotificationClose = new EventDispatcher<string>();
  readonly onNotificationClick = new EventDispatcher<string>();
  readonly onNotificationButtonPressed = new EventDispatcher<OsNotificationButtonPress>();
  readonly onOperatingSystemPermission = new DataEventDispatcher<MediaAccess>(
    Notification.isSupported() ? 'Granted' : 'Denied',
  );
  private readonly open = new Map<string, Notification>();

  /** Systems ask by themselves when the first notification is shown. */
  async requestPermission(): Promise<MediaAccess> {
    return this.onOperatingSystemPermission.value ?? 'Unknown';
  }

  openNotification(wanted: OsNotification): Promise<boolean> {
    const { id, title, body, expirationMs, buttons = [], icon, silent, urgent } = wanted;
    if (!id || !title.trim() || !body.trim()) {
      log.w('A notification needs an id, a title and a text')();
      return Promise.resolve(false);
    }
    this.closeNotification(id);
    const shown = new Notification({
      title,
      body,
      silent,
      urgency: urgent ? 'critical' : 'normal',
      timeoutType: urgent ? 'never' : 'default',
      icon: icon?.startsWith('data:') ? nativeImage.createFromDataURL(icon) : icon,
      actions: buttons.map((text) => ({ type: 'button', text })),
    });
    this.open.set(id, shown);
    const forget = () => this.open.get(id) === shown && this.open.delete(id);
    shown.on('click', () => this.onNotificationClick.trigger(id));
    shown.on('action', ({ actionIndex }) =>
      this.onNotificationButtonPressed.trigger({ id, index: actionIndex }),
    );
    shown.on('close', () => forget() && this.onNotificationClose.trigger(id));
    if (expirationMs) setTimeout(() => shown.close(), expirationMs).unref();
    return new Promise((resolve) => {
      setTimeout(() => resolve(true), patienceMsecs).unref();
      shown.on('show', () => resolve(true));
      shown.on('failed', (_event, error) => {
        log.w('The system refused a notification', error)();
        forget();
        resolve(false);
      });
      shown.show();
    });
  }

  closeNotification(id: string): void {
    const shown = this.open.get(id);
    this.open.delete(id);
    shown?.close();
  }

  appWillQuit(): void {
    for (const id of this.open.keys()) this.closeNotification(id);
  }
}
