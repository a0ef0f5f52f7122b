import type { IDataEvent, IEvent } from '../../foundation/contract/events';

export interface HeadsetInfo {
  /** Unique over the headsets of all makers. */
  readonly headsetId: string;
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
  readonly onDial: boolean;
  readonly mute: boolean;
  readonly localHold: boolean;
  readonly ring: boolean;
  readonly lock: boolean;
  readonly offhook: boolean;
}

/** A button that the user has pressed. */
export interface HeadsetAction {
  readonly headsetId: string;
  readonly headsetActionType: 'Pickup' | 'Hangup' | 'Mute' | 'UnMute';
}

/** All headsets, whatever their maker; what is set concerns the active one. False means: there is none. */
export abstract class HeadsetIntegrationService {
  abstract readonly headsetList: IDataEvent<HeadsetList>;
  abstract readonly headsetWarnings: IDataEvent<readonly HeadsetWarning[]>;
  abstract readonly onHeadsetState: IEvent<HeadsetState>;
  abstract readonly onHeadsetAction: IEvent<HeadsetAction>;

  abstract setActiveHeadsetId(headsetId: string | undefined): Promise<void>;
  abstract callOpen(open: boolean): Promise<boolean>;
  /** Taking the headset off the hook will begin a call. */
  abstract listenForOffhook(listen: boolean): Promise<boolean>;
  abstract ringing(ring: boolean): Promise<boolean>;
  abstract silencedRinging(ring: boolean): Promise<boolean>;
  abstract setMute(mute: boolean): Promise<boolean>;
  abstract setLocalHold(hold: boolean): Promise<boolean>;
}
