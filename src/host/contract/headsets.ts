import type { IDataEvent, IEvent } from '#foundation/contract/events';
import { call, dataEvent, describeService, event } from '#foundation/contract/messaging';

/** `HOST` stands for all drivers of the desktop application, as its windows see them. */
export type DriverName = 'HOST' | 'JABRA' | 'POLY' | 'YEALINK' | 'SNOM' | 'GIGASET';

/** A microphone or speaker, as the window that phones sees it. */
export interface MediaDevice {
  readonly deviceId: string;
  readonly label: string;
  /** Stands for whichever device the system prefers. */
  readonly defaultDevice: boolean;
}

export interface HeadsetFeatures {
  readonly busyLightSupported: boolean;
  readonly ringerSupported: boolean;
  readonly muteSupported: boolean;
  readonly holdSupported: boolean;
  readonly batterySupported: boolean;
  readonly onlineSupported: boolean;
  readonly offHookSupported: boolean;
  readonly uploadRingToneSupported: boolean;
  readonly uploadImageSupported: boolean;
}

export interface HeadsetInfo extends HeadsetFeatures {
  /** Unique over the headsets of all makers. */
  readonly headsetId: string;
  /** The driver's own name for it. */
  readonly deviceId: string;
  readonly driverType: DriverName;
  readonly label: string;
  readonly extendedLabel?: string;
  /** Keys of texts that say what keeps it from working as it should. */
  readonly warnings: readonly string[];

  // Its microphone and speaker, as the browser names them.
  readonly audioInputDeviceId: string;
  readonly audioOutputDeviceId: string;
}

export interface HeadsetList {
  /** False while some are still being looked for. */
  readonly firstScanDone: boolean;
  /** The drivers that have looked for theirs. */
  readonly scannedDrivers: readonly DriverName[];
  readonly headsets: readonly HeadsetInfo[];
}

/** About a device that is no headset for us, or not yet. */
export interface HeadsetWarning {
  readonly deviceId: string;
  readonly msgKey: string;
  readonly msgArgs?: unknown;
}

/** What the device itself shows. */
export interface HeadsetState {
  readonly headsetId: string;
  /** We have taken it off the hook. */
  readonly onDial: boolean;
  readonly mute: boolean;
  readonly localHold: boolean;
  readonly ring: boolean;
  /** It listens to us alone among the programs of this computer. */
  readonly lock: boolean;
  readonly offhook: boolean;
}

export type HeadsetActionType = 'Pickup' | 'Hangup' | 'Mute' | 'UnMute';

/** A button that the user has pressed. */
export interface HeadsetAction {
  readonly headsetId: string;
  readonly headsetActionType: HeadsetActionType;
}

/**
 * All headsets, whatever their maker; each driver offers the same for its own. What is set concerns the active headset,
 * and only ringing all of them. False means that there was no headset to tell.
 */
export abstract class HeadsetIntegrationService {
  abstract readonly headsetList: IDataEvent<HeadsetList>;
  abstract readonly headsetStates: IDataEvent<readonly HeadsetState[]>;
  abstract readonly headsetWarnings: IDataEvent<readonly HeadsetWarning[]>;
  abstract readonly onHeadsetState: IEvent<HeadsetState>;
  abstract readonly onHeadsetAction: IEvent<HeadsetAction>;

  /** A headset is one only together with its microphone and speaker, which the window that phones knows. */
  abstract updateMediaDevices(inputs: readonly MediaDevice[], outputs: readonly MediaDevice[]): Promise<void>;
  /** The user lets this driver reach its devices; a browser then asks for each of them. */
  abstract allowHeadsetConnection(driver: DriverName): Promise<void>;

  abstract setActiveHeadsetId(headsetId: string | undefined): Promise<void>;
  abstract callOpen(open: boolean): Promise<boolean>;
  /** Taking the headset off the hook will begin a call. */
  abstract listenForOffhook(listen: boolean): Promise<boolean>;
  abstract ringing(ring: boolean): Promise<boolean>;
  abstract silencedRinging(ring: boolean): Promise<boolean>;
  abstract setMute(mute: boolean): Promise<boolean>;
  abstract setLocalHold(hold: boolean): Promise<boolean>;
}

export const headsetIntegrationDescription = describeService(HeadsetIntegrationService, 'headsets', {
  headsetList: dataEvent(),
  headsetStates: dataEvent(),
  headsetWarnings: dataEvent(),
  onHeadsetState: event(),
  onHeadsetAction: event(),
  updateMediaDevices: call(),
  allowHeadsetConnection: call(),
  setActiveHeadsetId: call(),
  callOpen: call(),
  listenForOffhook: call(),
  ringing: call(),
  silencedRinging: call(),
  setMute: call(),
  setLocalHold: call(),
});
