import type { Observable } from 'rxjs';
import type { IEvent } from '#foundation/contract/events';
import type { HeadsetFeatures } from '../../../contract/headsets';

/**
 * What the driver needs of the maker's library. Its two builds, for browsers and for Node, each get an adapter, and
 * tests a headset of their own.
 */
export interface WrappedApi {
  readonly sdkVersion: string;
  readonly deviceList: Observable<readonly WrappedDevice[]>;
  readonly deviceAdded: Observable<WrappedDevice>;
  readonly deviceRemoved: Observable<WrappedDevice>;
  readonly onConnectionLost: IEvent<string>;
  /** Says in the log what kind of failure it was, and whether the headset is lost by it. */
  logJabraError(error: unknown, headsetId?: string): void;
}

export interface WrappedDevice {
  readonly id: string;
  readonly name: string;
  readonly serialNumber?: string;
  readonly features: HeadsetFeatures;
  /** Absent when the buttons cannot be used. */
  readonly deviceCallControl?: WrappedCallControl;
  readonly connectionList: Observable<readonly WrappedConnection[]>;
}

export interface WrappedCallControl {
  readonly deviceSignals: Observable<WrappedCallControlSignal>;
  hold(value: boolean): Promise<void>;
  mute(value: boolean): Promise<void>;
  ring(value: boolean): Promise<void>;
  offHook(value: boolean): Promise<void>;
  /** False while another program has it. */
  takeCallLock(): Promise<boolean>;
  releaseCallLock(): Promise<void>;
}

export interface WrappedCallControlSignal {
  /** Those below 65531 are usages of the USB standard for telephones. */
  readonly type: number;
  readonly value: boolean;
  /** A relative signal tells of a press, an absolute one how things stand. */
  readonly valueType: 'absolute' | 'relative';
}

export const WrappedSignalType = {
  HOOK_SWITCH: 32,
  PHONE_MUTE: 47,
  OFF_HOOK: 65531,
  REJECT_CALL: 65533,
} as const;

export interface WrappedConnection {
  /** Two devices at the same one belong together, such as a headset and its dongle. */
  readonly transportId: string;
  /** Whether the device is reached through the other one. */
  readonly isChild: boolean;
}
