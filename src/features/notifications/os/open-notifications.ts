import type { Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import type { OsNotificationService } from '#host/contract/os-notifications';
import type { NotificationDisplayEntry } from './entry';

export interface WantedNotification {
  readonly key: string;
  readonly make: () => Promise<NotificationDisplayEntry | undefined>;
  readonly onDisplayed?: () => void;
}

/** Enough for whatever can still be in the lists. */
const maxRemembered = 1000;

const log = getLogger('OsNotifications');

/** Keeps the operating system's notifications in step with what is wanted, each shown once. */
export class OpenNotifications {
  private readonly open = new Map<string, NotificationDisplayEntry>();
  /** Also those that the user has closed, which must not come back. */
  private readonly shown = new Set<string>();
  private readonly queue = PromiseHelper.serialize();
  private readonly removers: readonly Remover[];

  constructor(private readonly system: OsNotificationService) {
    this.removers = [
      system.onNotificationClose.on((key) => this.take(key)?.onClose?.()),
      system.onNotificationClick.on((key) => this.take(key)?.onClick?.()),
      system.onNotificationButtonPressed.on(({ id, index }) => this.take(id)?.buttons?.[index]?.run()),
    ];
  }

  displayNotifications(wanted: readonly WantedNotification[]): Promise<void> {
    return this.queue.invoke(async () => {
      const stale = new Set(this.open.keys());
      for (const item of wanted) {
        stale.delete(item.key);
        if (!this.shown.has(item.key)) await this.add(item);
      }
      for (const key of stale) {
        this.open.delete(key);
        this.system.closeNotification(key);
      }
    });
  }

  destroy(): void {
    for (const remove of this.removers) remove();
    for (const key of this.open.keys()) this.system.closeNotification(key);
  }

  private async add({ key, make, onDisplayed }: WantedNotification): Promise<void> {
    const entry = await make().catch((error) => log.reason(`Notification ${key}`, error)());
    if (!entry) return;
    this.remember(key);
    this.open.set(key, entry);
    const { onClick, onClose, buttons, ...looks } = entry;
    const texts = { ...looks, id: key, buttons: buttons?.map(({ label }) => label) };
    const showing = this.system.openNotification(texts).catch((error) => log.reason('Show', error)());
    void showing.then((success) => {
      if (success) {
        onDisplayed?.();
        return;
      }
      log.w(`The system does not show notification ${key}`)();
      // The next change tries again.
      this.shown.delete(key);
      this.open.delete(key);
    });
  }

  private remember(key: string): void {
    this.shown.add(key);
    const [oldest] = this.shown;
    if (this.shown.size > maxRemembered && oldest) this.shown.delete(oldest);
  }

  private take(key: string): NotificationDisplayEntry | undefined {
    const entry = this.open.get(key);
    this.open.delete(key);
    return entry;
  }
}
