import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { AutoUpdateService, type AutoUpdateStatus } from '#host/contract/auto-update';

const log = getLogger('FakeAutoUpdateService');

/** Goes through a whole update without one, so that its notifications can be looked at. */
export class FakeAutoUpdateService extends AutoUpdateService {
  readonly updateAvailable = new DataEventDispatcher<string>();
  readonly autoUpdateStatus = new DataEventDispatcher<AutoUpdateStatus>('None');
  readonly downloadProgress = new DataEventDispatcher<number | undefined>();
  readonly updateDownloaded = new EventDispatcher<string>();
  readonly updateInfo = new EventDispatcher<string>();

  private updates = 0;
  private infos = 0;
  private timer?: ReturnType<typeof setTimeout>;

  testStart(): void {
    this.updateAvailable.trigger(`0.0.${this.updates++}`);
    this.setStatus('Available');
  }

  testInfo(): void {
    this.updateInfo.trigger(`Can't check for update, because the URL was invalid. ${this.infos++}`);
  }

  testManualDownload(): void {
    const text = 'Update error: Download failed. Please download the update manually.';
    this.setStatus('Error');
    this.updateInfo.trigger(`${text} ${this.infos++}`);
  }

  startDownload(): void {
    this.setStatus('Downloading');
    this.showProgress(0, 4000);
  }

  declineDownload(reason: string): void {
    log.w(`Called declineDownload because ${reason}`)();
    this.setStatus('Declined');
  }

  async installUpdate(): Promise<void> {
    log.w('Called installUpdate')();
    this.setStatus('None');
  }

  checkForAutoUpdates(): void {
    log.w('Called checkForAutoUpdates')();
    this.setStatus('Available');
  }

  destroy(): void {
    clearTimeout(this.timer);
  }

  private setStatus(status: AutoUpdateStatus): void {
    this.autoUpdateStatus.trigger(status);
    if (status !== 'Downloading') this.downloadProgress.trigger(undefined);
  }

  private showProgress(percent: number, nextInMsecs = 1000): void {
    this.downloadProgress.trigger(percent);
    clearTimeout(this.timer);
    this.timer = setTimeout(() => {
      if (percent < 94) this.showProgress(percent ? percent + 6 : 4);
      else {
        this.setStatus('Downloaded');
        this.updateDownloaded.trigger('6.6.6');
      }
    }, nextInMsecs);
  }
}
