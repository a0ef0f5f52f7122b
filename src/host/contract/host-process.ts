import type { IDataEvent } from '#foundation/contract/events';
import type { LogLevel } from '#foundation/contract/logging';
import { call, dataEvent, describeService, oneWay } from '#foundation/contract/messaging';
import type { Language } from '#foundation/contract/texts';

/** What the user interface was built from; the About dialog shows it. */
export interface BuildEnvironment {
  readonly production: boolean;
  readonly version: string;
  readonly codename?: string;
  readonly ownGitRev?: string;
  readonly controlsGitRev?: string;
  readonly utilsGitRev?: string;
  readonly apiGitRev?: string;
}

/** What every window shares with the host's process. */
export abstract class HostProcessService {
  /** Files a finished line under the window that wrote it. */
  abstract log(level: Exclude<LogLevel, 'Assert'>, line: string): void;
  /** The latest lines of all windows, for an error report. */
  abstract getLogMessages(): Promise<readonly string[]>;
  /** Whether any window has logged an error since the server connection last came back. */
  abstract readonly errorPresent: IDataEvent<boolean>;

  /** Menus and dialogs of the host speak the language of the windows. */
  abstract setLanguage(language: Language): void;
  abstract setEnvironment(environment: BuildEnvironment): void;
  /** How much waits for the user, shown on the application's icon. */
  abstract setBadgeCount(count: number): void;
  abstract setDoNotDisturb(active: boolean): void;
  abstract setRinging(ringing: boolean): void;
  /** Whether the user speaks through this computer. */
  abstract setInCall(inCall: boolean): void;
  /** Fails on the way back, to see how failures of messages are reported. */
  abstract triggerTestError(): Promise<void>;
}

export const hostProcessDescription = describeService(HostProcessService, 'host', {
  log: oneWay(),
  getLogMessages: call(),
  errorPresent: dataEvent(),
  setLanguage: oneWay(),
  setEnvironment: oneWay(),
  setBadgeCount: oneWay(),
  setDoNotDisturb: oneWay(),
  setRinging: oneWay(),
  setInCall: oneWay(),
  triggerTestError: call(),
});
