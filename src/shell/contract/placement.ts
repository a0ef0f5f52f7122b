import type { ServiceDescription, ServiceKey } from '#foundation/contract/messaging';
import { TranslationScope } from '#foundation/contract/texts';
import type { AppWindow, TargetWindow } from '#foundation/contract/windows';
import { MobileNativeHelper } from '#foundation/platform/shell';

/** Real and served to the others, real for this window alone, absent, or a client of another window. */
export type Seat = 'serve' | 'own' | 'none' | Client;

type Client = { readonly clientOf: TargetWindow };

/** Where a service lives, for each window; `other` stands for all that are not named. */
export type Seats<S extends Seat = Seat> = { readonly [W in AppWindow]?: S } & { readonly other: S };

const api = { clientOf: 'Api' } as const;
const call = { clientOf: 'Call' } as const;
const host = { clientOf: 'Host' } as const;
const inPhone = MobileNativeHelper.mobileNative;
const anyMainWindow = { clientOf: 'AnyTq' } as const;

/** Needed before anybody is logged in; each of these counts towards the first load. */
export const startSeats = {
  host: { Browser: 'none', other: host },
  windowManagement: { Browser: 'none', other: host },
  storage: { other: 'own' },
  texts: { other: 'own' },
  /** The other windows join this connection by a factory of their own. */
  sharedConnection: { Api: 'serve', other: 'none' },
  apiClient: { other: 'own' },
  thirdPartyLogin: { other: 'own' },
  login: { other: 'own' },
  branding: { other: 'own' },
  appSettings: { other: 'own' },
  zoom: { other: 'own' },
  windowTitle: { other: 'own' },
  notificationList: { Api: 'serve', Browser: 'own', other: api },
  notifications: { other: 'own' },
} as const satisfies Record<string, Seats>;

export const sessionSeats = {
  browserStorage: { other: 'own' },
  accessChecker: { other: 'own' },
  reload: { other: 'own' },
  urlApps: { Api: 'none', other: 'own' },
  /** Each main window is reached under its own id, and so is the one with the calls, which can search, too. */
  mainWindow: { Tq: 'serve', Call: 'serve', other: 'none' },
  appReceiver: { Tq: 'serve', Browser: 'none', other: anyMainWindow },
  openAppInWindow: { Tq: 'none', Browser: 'none', Api: 'none', other: 'own' },
  uiMode: { other: 'own' },
  hotkeys: { Api: 'none', other: 'own' },
  mfaNotifications: { Api: 'own', Browser: 'own', other: 'none' },
  memoryWatcher: { Browser: 'none', other: 'own' },
  settingsStore: { other: 'own' },
  userSettings: { Login: 'none', Api: 'none', other: 'own' },
  unifiedSettings: { Browser: 'own', Tq: 'own', other: 'none' },
  settingsElsewhere: { Browser: 'none', Tq: 'none', other: 'own' },
  serverSettings: { Api: 'serve', Browser: 'own', other: api },
  /** Apps of phones lose their page's databases now and then, so there the storage has to do. */
  indexedDb: { Browser: inPhone ? 'none' : 'own', other: 'own' },
  timeline: { Tq: 'own', Browser: 'own', other: 'none' },
  missedAndUnread: { Api: 'serve', Browser: 'own', Login: 'none', other: api },
  timelineOpen: { Api: 'none', Login: 'none', other: 'own' },
  logout: { Api: 'serve', Browser: 'own', Login: 'none', other: api },
  rights: { Api: 'serve', Browser: 'own', other: api },
  voipSettingsInfo: { Api: 'serve', Browser: 'own', other: api },
  voipSettingsUpdate: { other: 'own' },
  callControlSettings: { Call: 'serve', Browser: 'own', Login: 'none', other: call },
  /** What the others of this group are made of. */
  callServices: { Call: 'own', Browser: 'own', other: 'none' },
  callKeys: { Call: 'serve', Api: 'none', Login: 'none', Notification: 'none', other: 'own' },
  callControl: { Call: 'serve', Browser: 'own', Login: 'none', other: call },
  activeCall: { Call: 'serve', Browser: 'own', Login: 'none', other: call },
  webRtcCallController: { Call: 'own', Browser: 'own', other: 'none' },
  userMedia: { Call: 'own', Browser: 'own', other: 'none' },
  callMedia: { Call: 'own', Browser: 'own', other: 'none' },
  callInitiation: { Login: 'none', other: 'own' },
  oneClickCall: { Login: 'none', other: 'own' },
  audioDeviceConfig: { Call: 'serve', Browser: 'own', Login: 'none', other: call },
  headsetControl: { Call: 'serve', Browser: 'own', Login: 'none', other: call },
  openActiveCalls: { Login: 'none', Api: 'none', other: 'own' },
  pickedCall: { Call: 'serve', Browser: 'own', Login: 'none', other: call },
  quickdial: { Login: 'none', Api: 'none', other: 'own' },
  soundSettings: { Login: 'none', other: 'own' },
  /** The window that can always be heard plays for all. */
  ringTones: { Api: 'serve', Browser: 'own', other: api },
  audioNotifications: { Call: 'own', Browser: 'own', other: 'none' },
  chat: { Api: 'serve', Browser: 'own', Login: 'none', other: api },
  chatOutbox: { Api: 'serve', Browser: 'own', Login: 'none', other: api },
  /** Only where a message box shows what waits, and takes it back when a file is refused. */
  heldMessages: { Tq: 'own', Browser: 'own', other: 'none' },
  rooms: { Api: 'serve', Browser: 'own', Login: 'none', other: api },
  ownStatus: { Login: 'none', other: 'own' },
  fileUpload: { Login: 'none', other: 'own' },
  emojiPreferences: { Login: 'none', Api: 'none', other: 'own' },
  chatTimeline: { Login: 'none', Api: 'none', other: 'own' },
  osIntegration: { Browser: 'none', other: host },
  globalHotkeys: { Call: 'own', other: 'none' },
  osNotifications: { Browser: 'own', other: host },
  autoUpdate: { Browser: 'none', other: host },
  remoteControl: { Browser: 'none', other: host },
  notificationSettings: { other: 'own' },
  notificationDisplay: { other: 'own' },
  chatNotifications: { other: 'own' },
  /** The window that is always there tells for all. */
  desktopNotifications: { Api: 'own', Browser: 'own', other: 'none' },
  headsetIntegration: { other: 'own' },
  /** Each window knows whom it shows. */
  people: { Login: 'none', other: 'own' },
  search: { Login: 'none', Api: 'none', other: 'own' },
  documentation: { Login: 'none', Api: 'none', other: 'own' },
  callCenter: { Login: 'none', Api: 'none', Call: 'none', Notification: 'none', other: 'own' },
  errorReport: { Login: 'none', Api: 'none', other: 'own' },
  localAddressbook: { Browser: 'none', other: host },
  /** Where there is something to be shown around in. */
  tour: { Tq: 'own', Browser: 'own', other: 'none' },
  /** Only in the app of a phone, or where a browser plays one. */
  phoneShell: {
    Browser: TranslationScope.translationScope.startsWith('native') ? 'own' : 'none',
    other: 'none',
  },
  /** Phones have contacts of their own, which no host looks after. */
  contactsOfPhone: { Browser: inPhone ? 'own' : 'none', other: 'none' },
  numberOwners: { Browser: inPhone ? 'own' : 'none', Login: 'none', other: 'own' },
} as const satisfies Record<string, Seats>;

interface Service<S> {
  readonly key: ServiceKey<S>;
}

interface Factory<S> {
  /** Runs in the injection context, so it uses `inject()`. A `destroy` of the service runs when the login ends. */
  readonly create: () => S;
  /** The phone shell's own service, tried first. */
  readonly native?: () => S | undefined;
}

/** Whatever other windows reach needs a description. */
interface Described<S> {
  readonly description: ServiceDescription<S>;
}

interface PrivateService<S> extends Service<S>, Factory<S> {
  readonly seats: Seats<'own' | 'none'>;
}

interface SharedService<S> extends Service<S>, Factory<S>, Described<S> {
  readonly seats: Seats;
}

/** One that no window holds itself. */
interface OutsideService<S> extends Service<S>, Described<S> {
  readonly seats: Seats<Client | 'none'>;
}

export type PlacedService<S extends object> = PrivateService<S> | SharedService<S> | OutsideService<S>;

/** An entry that was checked: what its seats ask for is there. */
export interface PlacementEntry extends Service<object>, Factory<object>, Described<object> {
  readonly seats: Seats;
}

export type PlacementTable = readonly PlacementEntry[];

/** Checks one entry against its own service, which a list of different services cannot. */
export function place<S extends object>(service: PlacedService<S>): PlacementEntry {
  return service as never;
}
