import type { Remover } from '#foundation/contract/events';
import type { AutoUpdateService } from '#host/contract/auto-update';
import type { ExternalAppConfig } from '#host/contract/external-app-config';
import type { NewNotification, NotificationService } from '#ui/frame/contract/notifications';

export interface UpdateSurroundings {
  readonly updates: AutoUpdateService;
  readonly notifications: NotificationService;
  readonly config: () => ExternalAppConfig | undefined;
  /** False while the server holds an update back. */
  readonly publishAutoUpdateNotificationNow: () => Promise<boolean>;
  /** Loads the installer, for when the update by itself has failed. */
  readonly downloadInstaller: () => void;
}

/** Asks and tells the user on the way from a new version to the restart. */
export class UpdateNotifications {
  private readonly removers: readonly Remover[];
  private offered?: string;
  private currentUpdateProgressNotificationId?: string;
  private updateAfterDownload = false;

  constructor(private readonly around: UpdateSurroundings) {
    const { updates } = around;
    this.removers = [
      updates.updateAvailable.on(() => void this.lookForOffer()),
      updates.autoUpdateStatus.on(() => void this.lookForOffer()),
      updates.downloadProgress.on((percent) => this.publishAutoUpdateProgress(percent)),
      updates.updateDownloaded.on(() => this.publishAutoUpdateDownloaded()),
      updates.updateInfo.on((text) => this.publishAutoUpdateInfo(text)),
    ];
    // It may be there since before the login.
    updates.autoUpdateStatus.once((status) => {
      if (status === 'Downloaded') this.publishAutoUpdateDownloaded();
    });
  }

  destroy(): void {
    for (const remove of this.removers) remove();
  }

  private async lookForOffer(): Promise<void> {
    const { updateAvailable, autoUpdateStatus } = this.around.updates;
    const version = autoUpdateStatus.value === 'Available' ? updateAvailable.value : undefined;
    const isNew = version !== this.offered;
    this.offered = version;
    if (version && isNew && (await this.around.publishAutoUpdateNotificationNow()))
      this.publishAutoUpdateAvailable(version);
  }

  private publishAutoUpdateAvailable(version: string): void {
    // That was said of a version whose download has failed.
    this.updateAfterDownload = false;
    const { updates, notifications, config } = this.around;
    if (config()?.autoUpdateAsInfo) {
      notifications.publishNotification({
        type: 'AutoUpdateInfo',
        iconCssClass: updateIcon,
        lines: [{ key: 'host.update.info', args: version }, { key: 'host.update.byAdministrator' }],
        expiresAfterDisplayedMs: 30_000,
      });
      return;
    }
    notifications.publishNotification({
      type: 'AutoUpdateAvailable',
      iconCssClass: updateIcon,
      lines: [{ key: 'host.update.info', args: version }, { key: 'host.update.downloadLatestNow' }],
      buttons: [
        { messageKey: 'host.update.download', run: () => updates.startDownload() },
        { messageKey: 'host.update.notNow', run: () => updates.declineDownload('the user said no') },
      ],
      onUnanswered: () => updates.declineDownload('the user closed the question'),
    });
  }

  private publishAutoUpdateProgress(percent: number | undefined): void {
    if (percent === undefined) {
      if (this.currentUpdateProgressNotificationId)
        this.around.notifications.remove(this.currentUpdateProgressNotificationId);
      this.currentUpdateProgressNotificationId = undefined;
      return;
    }
    const notification = this.progress(Math.min(100, Math.max(0, Math.ceil(percent))));
    if (this.currentUpdateProgressNotificationId)
      this.around.notifications.publishChange(this.currentUpdateProgressNotificationId, notification);
    else
      this.currentUpdateProgressNotificationId = this.around.notifications.publishNotification(notification);
  }

  private progress(percent: number): NewNotification {
    const key = percent ? 'host.updateProgress' : 'host.updateProgress.0';
    const install = () => {
      this.updateAfterDownload = true;
      this.publishAutoUpdateProgress(this.around.updates.downloadProgress.value);
    };
    return {
      type: 'AutoUpdateProgress',
      iconCssClass: 'icon-download tone-neutral',
      lines: [
        { key, args: percent },
        this.updateAfterDownload ? { key: 'host.update.willUpdateAfterDownload' } : undefined,
      ],
      ...(this.updateAfterDownload
        ? { expiresAfterDisplayedMs: 25_000 }
        : { buttons: [{ messageKey: 'host.update.updateLater', closeOnClick: false, run: install }] }),
    };
  }

  private publishAutoUpdateDownloaded(): void {
    const { updates, notifications } = this.around;
    const install = () => void updates.installUpdate();
    if (this.updateAfterDownload) {
      this.updateAfterDownload = false;
      install();
      return;
    }
    notifications.publishNotification({
      type: 'AutoUpdateDownloaded',
      iconCssClass: updateIcon,
      lines: [{ key: 'host.update.downloaded' }, { key: 'host.update.quitAndUpdateNow' }],
      buttons: [{ messageKey: 'host.update.update', run: install }, { messageKey: 'host.update.notNow' }],
    });
  }

  private publishAutoUpdateInfo(msg: string): void {
    const { notifications, downloadInstaller, updates } = this.around;
    const failed = updates.autoUpdateStatus.value === 'Error';
    notifications.publishNotification({
      type: 'AutoUpdateInfo',
      iconCssClass: 'icon-info tone-neutral',
      lines: [{ msg }],
      buttons: failed ? [{ messageKey: 'host.update.download', run: downloadInstaller }] : [],
      expiresAfterDisplayedMs: 30_000,
    });
  }
}

const updateIcon = 'icon-download tone-accent';
