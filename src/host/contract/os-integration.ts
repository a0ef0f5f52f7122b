import type { IDataEvent, IEvent, ISettableDataEvent } from '#foundation/contract/events';
import {
  call,
  dataEvent,
  describeService,
  event,
  oneWay,
  settableDataEvent,
} from '#foundation/contract/messaging';
import type { DownloadAction, DownloadInfo } from './downloads';
import type { ExternalAppConfig } from './external-app-config';
import type { HostSettings } from './host-settings';

export type DarkMode = 'Light' | 'Dark' | 'SystemDefault';

export type MediaAccess = 'Unknown' | 'Granted' | 'Denied';

/** How long nobody has touched the computer. */
export type OsIdleState = 'Active' | 'Idle' | 'ExtendedIdle' | 'Locked';

const screens = ['Main', 'Secondary'] as const;
const corners = ['TopRight', 'TopLeft', 'TopCenter', 'BottomRight', 'BottomLeft'] as const;

/** Where calls and messages show outside our windows: nowhere, in the system's own list, or in a window of ours. */
export type OsNotificationMode =
  'None' | 'NativeOs' | `NotificationWindow${(typeof screens)[number]}Screen${(typeof corners)[number]}`;

export const osNotificationModes: readonly OsNotificationMode[] = [
  'None',
  'NativeOs',
  ...screens.flatMap((screen) =>
    corners.map((corner) => `NotificationWindow${screen}Screen${corner}` as const),
  ),
];

/** What the windows tell of a call, for the commands that administrators have configured. */
export interface CallInfo {
  /** One of the user's own. */
  readonly own: boolean;
  readonly incoming: boolean;
  readonly accepted: boolean;
  readonly closed: boolean;
  readonly sourceNumber?: string;
  readonly sourceDisplayName?: string;
  readonly destinationNumber?: string;
  readonly destinationDisplayName?: string;
}

/** What the desktop application does with the operating system; absent in browsers. */
export abstract class OsIntegrationService {
  /** Has no value until the configuration has been read. */
  abstract readonly externalAppConfigParsed: IDataEvent<ExternalAppConfig>;
  abstract updateHostSettings(settings: HostSettings): void;

  abstract readonly appDarkMode: ISettableDataEvent<DarkMode>;
  abstract readonly osDefaultDarkMode: IDataEvent<boolean>;

  /** Whether the application starts with the user's session. */
  abstract readonly autostart: ISettableDataEvent<boolean>;
  /** The key of a text, or the system's own words. */
  abstract readonly autostartFailure: IEvent<string>;

  abstract readonly osNotificationMode: ISettableDataEvent<OsNotificationMode>;
  abstract readonly availableOsNotificationModes: IDataEvent<readonly OsNotificationMode[]>;
  abstract readonly osDoNotDisturbMode: IDataEvent<boolean>;
  abstract readonly osIdleState: IDataEvent<OsIdleState>;
  abstract osIdleTimeoutMsecsDefault(): Promise<number>;
  abstract osExtendedIdleTimeoutMsecsDefault(): Promise<number>;

  abstract readonly mediaAccessAudio: IDataEvent<MediaAccess>;
  abstract readonly mediaAccessVideo: IDataEvent<MediaAccess>;
  abstract readonly mediaAccessScreen: IDataEvent<MediaAccess>;
  // These may make the system ask the user.
  abstract requestMediaAccessAudio(): Promise<MediaAccess>;
  abstract requestMediaAccessVideo(): Promise<MediaAccess>;
  abstract requestMediaAccessScreen(): Promise<MediaAccess>;

  /** Text for the user that something of this has failed. */
  abstract readonly errorNotification: IEvent<string>;
  abstract showEmojiPanel(): Promise<void>;
  /** Looks again at what the user may have changed in the system's settings. */
  abstract refresh(): Promise<void>;
  /** Deletes what the application keeps on this computer, and starts anew. */
  abstract resetAndRestart(): Promise<void>;

  abstract readonly onDownloadInfo: IEvent<DownloadInfo>;
  abstract downloadAction(id: string, action: DownloadAction): Promise<void>;

  /** Fails when the system or another program keeps the keys. */
  abstract registerHotkey(accelerator: string): Promise<void>;
  abstract unregisterHotkey(accelerator: string): Promise<void>;
  abstract readonly onHotkey: IEvent<string>;
  /** Whether the keys are free. */
  abstract checkHotkey(accelerator: string): Promise<boolean>;
  /** Waits for the user to press them; false when they are taken, nothing when the time is over. */
  abstract checkHotkeyTrigger(accelerator: string, timeoutMsecs: number): Promise<boolean | undefined>;

  abstract isTelephonyHandler(): Promise<boolean>;
  abstract registerAsTelephonyHandler(): Promise<boolean>;
  abstract deregisterAsTelephonyHandler(): Promise<boolean>;
  abstract registerAsCustomSchemeHandler(): Promise<boolean>;
  abstract deregisterAsCustomSchemeHandler(): Promise<boolean>;

  /** Which calls the configured commands need to know. */
  abstract isSendCallInfoToHost(): Promise<'own' | 'all' | undefined>;
  abstract sendCallInfoToHost(info: CallInfo): void;

  /** Whether Linux lets users reach headsets of this maker. */
  abstract checkJabraUdev(): Promise<boolean>;
  /** False when it could not be done, as without a program that asks for the administrator's password. */
  abstract enableJabraUdev(): Promise<boolean>;
}

export const osIntegrationDescription = describeService(OsIntegrationService, 'osIntegration', {
  externalAppConfigParsed: dataEvent(),
  updateHostSettings: oneWay(),
  appDarkMode: settableDataEvent(),
  osDefaultDarkMode: dataEvent(),
  autostart: settableDataEvent(),
  autostartFailure: event(),
  osNotificationMode: settableDataEvent(),
  availableOsNotificationModes: dataEvent(),
  osDoNotDisturbMode: dataEvent(),
  osIdleState: dataEvent(),
  osIdleTimeoutMsecsDefault: call(),
  osExtendedIdleTimeoutMsecsDefault: call(),
  mediaAccessAudio: dataEvent(),
  mediaAccessVideo: dataEvent(),
  mediaAccessScreen: dataEvent(),
  requestMediaAccessAudio: call(),
  requestMediaAccessVideo: call(),
  requestMediaAccessScreen: call(),
  errorNotification: event(),
  showEmojiPanel: call(),
  refresh: call(),
  resetAndRestart: call(),
  onDownloadInfo: event(),
  downloadAction: call(),
  registerHotkey: call(),
  unregisterHotkey: call(),
  onHotkey: event(),
  checkHotkey: call(),
  checkHotkeyTrigger: call(),
  isTelephonyHandler: call(),
  registerAsTelephonyHandler: call(),
  deregisterAsTelephonyHandler: call(),
  registerAsCustomSchemeHandler: call(),
  deregisterAsCustomSchemeHandler: call(),
  isSendCallInfoToHost: call(),
  sendCallInfoToHost: oneWay(),
  checkJabraUdev: call(),
  enableJabraUdev: call(),
});
