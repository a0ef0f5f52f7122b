import { app } from 'electron';
import type { AppUpdater } from 'electron-updater';

/** Loads new versions and puts them in the place of the running one. */
export interface UpdateInstaller {
  readonly currentVersion: string;
  setFeed(url: string): void;
  /** The version that the server offers, newer or not. */
  check(): Promise<string | undefined>;
  /** Fails unless exactly that has arrived which the server has announced, and the system trusts its maker. */
  download(progress: (percent: number) => void): Promise<void>;
  /** Ends the application and starts the new one; fails when the application goes on. */
  quitAndInstall(): Promise<never>;
  /** Otherwise a new version that has been loaded is installed at the next quit. */
  forget(): void;
}

/** Nothing while the application runs from its sources. */
export async function createInstaller(): Promise<UpdateInstaller | undefined> {
  if (!app.isPackaged) return undefined;
  const { default: library } = await import('electron-updater');
  return new PackagedInstaller(library.autoUpdater);
}

class PackagedInstaller implements UpdateInstaller {
  constructor(private readonly updater: AppUpdater) {
    updater.autoDownload = false;
    updater.logger = null;
    // The promises below fail too, but an error event that nobody hears would end the host.
    updater.on('error', () => {});
  }

  get currentVersion(): string {
    return this.updater.currentVersion.version;
  }

  setFeed(url: string): void {
    this.updater.setFeedURL({ provider: 'generic', url });
  }

  async check(): Promise<string | undefined> {
    return (await this.updater.checkForUpdates())?.updateInfo.version;
  }

  async download(progress: (percent: number) => void): Promise<void> {
    const tell = ({ percent }: { readonly percent: number }) => progress(percent);
    this.updater.on('download-progress', tell);
    try {
      await this.updater.downloadUpdate();
    } finally {
      this.updater.off('download-progress', tell);
    }
  }

  quitAndInstall(): Promise<never> {
    return new Promise((_, reject) => {
      this.updater.once('error', reject);
      this.updater.quitAndInstall(true, true);
    });
  }

  forget(): void {
    this.updater.autoInstallOnAppQuit = false;
  }
}
