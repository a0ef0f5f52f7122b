import type { IDataEvent, IEvent } from '#foundation/contract/events';
import { call, dataEvent, describeService, event, oneWay } from '#foundation/contract/messaging';

export type AutoUpdateStatus =
  | 'None'
  /** The server offers no updates. */
  | 'InvalidUrl'
  | 'Available'
  | 'Downloading'
  | 'Downloaded'
  | 'Declined'
  | 'Error';

/** Newer versions of the desktop application, which come from the server that it is connected to. */
export abstract class AutoUpdateService {
  /** The version that was found; counts only as long as the status says so. */
  abstract readonly updateAvailable: IDataEvent<string>;
  abstract startDownload(): void;
  abstract declineDownload(reason: string): void;

  abstract readonly autoUpdateStatus: IDataEvent<AutoUpdateStatus>;
  /** In percent; without a value while nothing is being loaded. */
  abstract readonly downloadProgress: IDataEvent<number | undefined>;
  abstract readonly updateDownloaded: IEvent<string>;
  /** Text for the user. */
  abstract readonly updateInfo: IEvent<string>;

  /** Ends the application, unless the user or running work refuses. */
  abstract installUpdate(): Promise<void>;
  abstract checkForAutoUpdates(): void;
}

export const autoUpdateDescription = describeService(AutoUpdateService, 'autoUpdate', {
  updateAvailable: dataEvent(),
  startDownload: oneWay(),
  declineDownload: oneWay(),
  autoUpdateStatus: dataEvent(),
  downloadProgress: dataEvent(),
  updateDownloaded: event(),
  updateInfo: event(),
  installUpdate: call(),
  checkForAutoUpdates: oneWay(),
});
