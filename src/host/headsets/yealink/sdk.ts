/** The part of the maker's library that we call, in the library's own words. It is not public; who has it installs it. */
export interface YealinkSdk {
  initSdk(appId: string): Promise<YealinkApi>;
}

export interface YealinkApi {
  getSDKVersionAsync(): Promise<string>;
  firseScanForDeviceDoneAsync(): Promise<unknown>;
  RegEvent(name: YealinkEvent, handler: (device: YealinkDevice) => void): void;
  UnregEvent(name: YealinkEvent, handler: (device: YealinkDevice) => void): void;
  disposeAsync(): Promise<void>;
}

export type YealinkEvent = 'firstScanDone' | 'attach' | 'detach';

export interface YealinkDevice {
  readonly deviceId: string;
  readonly deviceName: string;
  setHoldAsync(hold: boolean): Promise<void>;
  setMuteAsync(mute: boolean): Promise<void>;
  setRingAsync(ring: boolean): Promise<void>;
  setOffHookAsync(offHook: boolean): Promise<void>;
  /** Called when the user presses one of its buttons, with the state in which that leaves the device. */
  onButton?: (button: 'hook' | 'mute', on: boolean) => void;
}
