import edition from '#assets/branding/edition.json';
import type { Clock } from '#foundation/clock';
import type { Logger } from '#foundation/contract/logging';
import type { DescribedHeadset } from '../shared/base-driver';
import { CommandedDriver, commandedFeatures, type HeadsetRequest } from '../shared/commanded-driver';
import type { YealinkApi, YealinkDevice, YealinkSdk } from './sdk';

const firstScanMsecs = 6000;

const setters = {
  ring: 'setRingAsync',
  mute: 'setMuteAsync',
  hold: 'setHoldAsync',
  offHook: 'setOffHookAsync',
} as const satisfies Record<HeadsetRequest, keyof YealinkDevice>;

export interface YealinkSurroundings {
  readonly loadSdk: () => Promise<YealinkSdk>;
  readonly log: Logger;
  readonly clock: Clock;
}

/** Without the maker's library it is there all the same, and finds nothing. */
export class HeadsetDriverYealinkImpl extends CommandedDriver<YealinkDevice> {
  static readonly yealinkAppId = edition.id;

  private readonly ids = new Map<string, string>();
  private readonly stopScan: () => void;
  private api?: YealinkApi;
  private ended = false;

  constructor(private readonly around: YealinkSurroundings) {
    super('YEALINK', around.log, around.clock);
    this.stopScan = around.clock.after(firstScanMsecs, this.finishScan);
    void this.initSDK();
  }

  async destroy(): Promise<void> {
    this.ended = true;
    this.stopScan();
    const { api } = this;
    if (!api) return;
    api.UnregEvent('attach', this.take);
    api.UnregEvent('detach', this.release);
    api.UnregEvent('firstScanDone', this.finishScan);
    await api.disposeAsync();
  }

  protected async send(headsetId: string, request: HeadsetRequest, value: boolean): Promise<void> {
    await this.headsets.get(headsetId)?.[setters[request]](value);
  }

  protected describeHeadsets(): readonly DescribedHeadset[] {
    return [...this.headsets]
      .sort(([, a], [, b]) =>
        String(a.deviceId).localeCompare(String(b.deviceId), undefined, { numeric: true }),
      )
      .map(([headsetId, { deviceId, deviceName }]) => ({
        headsetId,
        features: commandedFeatures,
        warnings: [],
        deviceId: String(deviceId),
        label: deviceName,
        audioNames: [deviceName],
      }));
  }

  private async initSDK(): Promise<void> {
    const { loadSdk, log } = this.around;
    let sdk: YealinkSdk;
    try {
      sdk = await loadSdk();
    } catch (error) {
      // The maker has none for Linux.
      if (process.platform !== 'linux') log.w('The headset library cannot be loaded', error)();
      this.finishScan();
      return;
    }
    try {
      const api = await sdk.initSdk(HeadsetDriverYealinkImpl.yealinkAppId);
      if (this.ended) return api.disposeAsync();
      this.api = api;
      log.reason('Asking for the version', this.logVersion(api), { logErrorAsWarn: true })();
      api.firseScanForDeviceDoneAsync().then(this.finishScan, this.finishScan);
      api.RegEvent('firstScanDone', this.finishScan);
      api.RegEvent('attach', this.take);
      api.RegEvent('detach', this.release);
    } catch (error) {
      log.w('Yealink Driver could not be initialized', error)();
      this.finishScan();
    }
  }

  private async logVersion(api: YealinkApi): Promise<void> {
    this.log.i(`SDK version ${await api.getSDKVersionAsync()}`)();
  }

  // The library tells its listeners apart by identity.

  private readonly finishScan = () => {
    this.stopScan();
    this.triggerFirstScanDone();
  };

  private readonly take = (device: YealinkDevice) => {
    const deviceId = String(device.deviceId);
    const headsetId = this.ids.get(deviceId) ?? `YEALINK${this.ids.size + 1}`;
    this.ids.set(deviceId, headsetId);
    device.onButton = (button, on) => {
      if (this.headsets.get(headsetId) !== device) return;
      if (button === 'hook') this.pressHook(headsetId, on);
      else this.pressMute(headsetId, on);
    };
    this.attach(headsetId, device);
    void this.joinCalls(headsetId);
  };

  private readonly release = ({ deviceId }: YealinkDevice) => {
    const headsetId = this.ids.get(String(deviceId));
    if (headsetId !== undefined) this.detach(headsetId);
  };
}
