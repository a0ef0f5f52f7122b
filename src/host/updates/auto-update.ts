import type { Clock } from '#foundation/clock';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { compareVersions } from '#foundation/format/versions';
import { AutoUpdateService, type AutoUpdateStatus } from '../contract/auto-update';
import type { HostTexts, TextKey, TranslationImpl } from '../texts';
import type { UpdateInstaller } from './installer';

const checkMsecs = 300_000;
/** After a "no" or a failure, nobody wants to hear of it again at once. */
const restMsecs = 10_800_000;
/** An older offer may have been replaced. */
const staleMsecs = 600_000;

const log = getLogger('AutoUpdate');

export interface AutoUpdateParts {
  /** Missing while the application runs from its sources. */
  readonly installer?: UpdateInstaller;
  readonly texts: Pick<TranslationImpl, 'getText'>;
  readonly clock: Clock;
  /** Whether the user and running work let the application end. */
  readonly confirmQuit: () => Promise<boolean>;
  /** Lets all windows close. */
  readonly markQuitting: () => void;
  /** Opens them again, as the application goes on. */
  readonly stay: () => void;
  readonly platform?: NodeJS.Platform;
  readonly arch?: string;
}

/** Keeps the application as new as the server that it is connected to. */
export class AutoUpdateImpl extends AutoUpdateService {
  readonly updateAvailable = new DataEventDispatcher<string>();
  readonly autoUpdateStatus = new DataEventDispatcher<AutoUpdateStatus>('None');
  readonly downloadProgress = new DataEventDispatcher<number | undefined>();
  readonly updateDownloaded = new EventDispatcher<string>();
  readonly updateInfo = new EventDispatcher<string>();

  private autoUpdateUrl: string | undefined;
  private updateVersion = '';
  private updateAvailableMs = 0;
  private stopTimer: () => void = () => {};

  constructor(private readonly parts: AutoUpdateParts) {
    super();
  }

  /** Follows the server that the user connects to. */
  start(serverUrl: string): void {
    const feed = this.feedOf(serverUrl);
    if (feed === this.autoUpdateUrl) return;
    this.autoUpdateUrl = feed;
    this.stopTimer();
    if (!feed || !this.parts.installer || !this.isTrusted(feed)) {
      this.setAutoUpdateStatus('InvalidUrl');
      return;
    }
    log.i(`New auto-update url: ${feed}`)();
    this.parts.installer.setFeed(feed);
    this.setAutoUpdateStatus('None');
    void this.autoUpdateCheckAndWatch();
  }

  async checkForAutoUpdates(): Promise<void> {
    const { autoUpdateUrl: feed } = this;
    const tell = (key: TextKey<HostTexts['autoupdate']>) =>
      this.updateInfo.trigger(this.parts.texts.getText(`autoupdate.${key}`));
    switch (this.autoUpdateStatus.value) {
      case 'InvalidUrl':
        tell(feed && !this.isTrusted(feed) ? 'updateCheckUnprotected' : 'updateCheckNoUrl');
        return;
      case 'Downloading':
        tell('updateCheckAlreadyDownloading');
        return;
      case 'Downloaded':
        this.updateDownloaded.trigger(this.updateVersion);
        return;
      case 'Available':
        return;
      default: {
        this.setAutoUpdateStatus('None');
        const found = await this.autoUpdateCheckAndWatch();
        if (found === undefined) tell('checkFailed');
        else if (!found) tell('noUpdateAvailable');
      }
    }
  }

  async startDownload(): Promise<void> {
    const { installer, clock, texts } = this.parts;
    if (this.autoUpdateStatus.value !== 'Available' || !installer) {
      log.w(`Can't start download in status ${this.autoUpdateStatus.value}`)();
      return;
    }
    const { autoUpdateUrl: feed } = this;
    // Another server has other versions.
    const isWanted = () => feed === this.autoUpdateUrl;
    this.setAutoUpdateStatus('Downloading');
    try {
      if (
        clock.now() - this.updateAvailableMs >= staleMsecs &&
        !(await this.autoUpdateAvailable(installer))
      ) {
        if (isWanted()) this.setAutoUpdateStatus('None');
        if (isWanted()) this.checkAfter(checkMsecs);
        return;
      }
      await installer.download((percent) => isWanted() && this.downloadProgress.trigger(percent));
      if (!isWanted()) return;
      this.setAutoUpdateStatus('Downloaded');
      this.updateDownloaded.trigger(this.updateVersion);
    } catch (error) {
      if (isWanted()) this.failed(error, texts.getText('autoupdate.downloadFailed'));
    }
  }

  declineDownload(reason: string): void {
    if (this.autoUpdateStatus.value !== 'Available') return;
    log.i(`Update download declined because ${reason}`)();
    this.setAutoUpdateStatus('Declined');
  }

  async installUpdate(): Promise<void> {
    const { installer, confirmQuit, markQuitting, stay } = this.parts;
    if (this.autoUpdateStatus.value !== 'Downloaded' || !installer) return;
    try {
      if (!(await confirmQuit())) return;
      // On macOS, installing begins with the end of all windows.
      markQuitting();
      await installer.quitAndInstall();
    } catch (error) {
      stay();
      installer.forget();
      this.failed(error);
    }
  }

  private feedOf(serverUrl: string): string {
    const { platform = process.platform, arch = process.arch } = this.parts;
    const server = URL.parse(serverUrl);
    if (!server || !/^https?:$/.test(server.protocol) || server.hostname === 'localhost') return '';
    const mac = arch === 'arm64' ? 'macarm' : 'mac';
    const folder = platform === 'win32' ? 'windows' : platform === 'darwin' ? mac : 'linux';
    return `${server.origin}/frontend/application/${folder}`;
  }

  /** Windows and macOS know who has made a new version; Linux installs whatever comes over the line. */
  private isTrusted(feed: string): boolean {
    const { platform = process.platform } = this.parts;
    return feed.startsWith('https:') || platform !== 'linux';
  }

  /** Answers whether there is something newer, if the server told, and goes on looking until there is. */
  private async autoUpdateCheckAndWatch(): Promise<boolean | undefined> {
    const { installer } = this.parts;
    const { autoUpdateUrl: feed } = this;
    const isOpen = () => feed === this.autoUpdateUrl && this.autoUpdateStatus.value === 'None';
    this.stopTimer();
    let found: boolean | undefined;
    try {
      found = installer && (await this.autoUpdateAvailable(installer));
    } catch (error) {
      log.reason('Look for updates', error, { logErrorAsWarn: true })();
    }
    if (!isOpen()) return found;
    if (!found) {
      this.checkAfter(checkMsecs);
      return found;
    }
    this.setAutoUpdateStatus('Available');
    this.updateAvailable.trigger(this.updateVersion);
    return true;
  }

  private async autoUpdateAvailable(installer: UpdateInstaller): Promise<boolean> {
    const version = await installer.check();
    if (!version || compareVersions(version, installer.currentVersion) <= 0) return false;
    this.updateVersion = version;
    this.updateAvailableMs = this.parts.clock.now();
    return true;
  }

  private checkAfter(msecs: number): void {
    this.stopTimer();
    this.stopTimer = this.parts.clock.after(msecs, () => {
      this.setAutoUpdateStatus('None');
      void this.autoUpdateCheckAndWatch();
    });
  }

  private failed(error: unknown, ...details: readonly string[]): void {
    const { texts } = this.parts;
    log.reason('Update', error, { logErrorAsWarn: true })();
    this.setAutoUpdateStatus('Error');
    const advice = [...details, texts.getText('autoupdate.downloadManually')].join(' ');
    this.updateInfo.trigger(`${texts.getText('autoupdate.error')}: ${advice}`);
  }

  private setAutoUpdateStatus(status: AutoUpdateStatus): void {
    this.autoUpdateStatus.triggerIfChanged(status);
    this.downloadProgress.triggerIfChanged(status === 'Downloading' ? 0 : undefined);
    if (status === 'Error' || status === 'Declined') this.checkAfter(restMsecs);
    else this.stopTimer();
  }
}
