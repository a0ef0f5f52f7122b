import type { Logger } from '#foundation/contract/logging';
import type { DriverName, HeadsetFeatures, HeadsetState } from '../../contract/headsets';
import { type DescribedHeadset, HeadsetDriver, initialState } from '../shared/base-driver';
import type { HidAccess, HidDeviceInfo, OpenHidDevice } from './hid-access';
import { getWrappedDeviceState, lightsReport, readButton } from './reports';

/** The part of the USB standard that is about telephones. */
const telephonyPage = 0x0b;

interface HeadsetDeviceCapabilities extends HeadsetFeatures {
  /** Whether its lights wait for us after a press of its own buttons. */
  readonly notifyDeviceStateOnChange: boolean;
}

const common = {
  busyLightSupported: false,
  ringerSupported: true,
  muteSupported: true,
  batterySupported: false,
  onlineSupported: false,
  offHookSupported: true,
  uploadRingToneSupported: false,
  uploadImageSupported: false,
};

const capabilities = {
  SNOM: { ...common, holdSupported: false, notifyDeviceStateOnChange: true },
  GIGASET: { ...common, holdSupported: true, notifyDeviceStateOnChange: false },
} as const satisfies Partial<Record<DriverName, HeadsetDeviceCapabilities>>;

export type UsbDriverName = keyof typeof capabilities;

interface UsbHeadset {
  readonly info: HidDeviceInfo;
  readonly device: OpenHidDevice;
}

/** Speaks with headsets over USB directly, as their makers have no library for it. */
export class HeadsetDriverUsbImpl extends HeadsetDriver<UsbHeadset> {
  protected override readonly sharesAudioDevices = true;

  private readonly can: HeadsetDeviceCapabilities;
  private readonly stopWatching: () => void;
  /** Those that are open, or just being opened. */
  private readonly taken = new Set<string>();

  constructor(
    name: UsbDriverName,
    private readonly access: HidAccess,
    log: Logger,
  ) {
    super(name, log);
    this.can = capabilities[name];
    this.stopWatching = access.watch((devices) => void this.takeDevices(devices));
  }

  async destroy(): Promise<void> {
    this.stopWatching();
    await Promise.allSettled([...this.headsets.values()].map(({ device }) => device.close()));
  }

  async callOpen(open: boolean): Promise<boolean> {
    this.isCallOpen = open;
    return this.change(this.activeHeadsetId, { offhook: open, ring: false });
  }

  async ringing(ring: boolean): Promise<boolean> {
    const others = [...this.headsets.keys()].filter((headsetId) => {
      const state = this.stateOf(headsetId);
      return state.ring !== ring && !state.offhook;
    });
    const changed = await Promise.all(others.map((headsetId) => this.change(headsetId, { ring })));
    return changed.includes(true);
  }

  async setMute(mute: boolean): Promise<boolean> {
    const { activeHeadsetId: id } = this;
    if (id !== undefined && this.headsets.has(id) && this.stateOf(id).mute === mute) return true;
    return this.change(id, { mute });
  }

  async setLocalHold(localHold: boolean): Promise<boolean> {
    const { activeHeadsetId: id } = this;
    const headset = id === undefined ? undefined : this.headsets.get(id);
    if (id === undefined || !headset) return false;
    if (!this.can.holdSupported) {
      this.log.w(`Device ${headset.info.product} not support hold status`)();
      return false;
    }
    const state = this.stateOf(id);
    const lifts = this.isCallOpen && !state.offhook;
    if (!lifts && state.localHold === localHold) return true;
    return this.change(id, { localHold, ...(lifts && { offhook: true }) });
  }

  async setActiveHeadsetId(headsetId: string | undefined): Promise<void> {
    const previous = this.activeHeadsetId;
    this.activeHeadsetId = headsetId;
    if (!this.isCallOpen || previous === undefined || previous === headsetId) return;
    await this.change(previous, initialState(previous));
  }

  protected describeHeadsets(): readonly DescribedHeadset[] {
    const { notifyDeviceStateOnChange: _, ...features } = this.can;
    const all = [...this.headsets];
    return all.map(([headsetId, { info }]) => {
      const { vendorId, productId, serialNumber = '', product = '' } = info;
      const isTwin = all.some(
        ([id, other]) =>
          id !== headsetId && other.info.vendorId === vendorId && other.info.productId === productId,
      );
      return {
        headsetId,
        features,
        deviceId: serialNumber,
        label: product,
        audioNames: [product],
        warnings: isTwin ? ['headset.warning.multipleDevicesOfSameType'] : [],
      };
    });
  }

  private async takeDevices(devices: readonly HidDeviceInfo[]): Promise<void> {
    const present = new Map(
      devices.filter((info) => this.isSupported(info)).map((info) => [this.idOf(info), info]),
    );
    for (const headsetId of [...this.taken]) if (!present.has(headsetId)) this.lose(headsetId);
    const added = [...present].filter(([headsetId]) => !this.taken.has(headsetId));
    await Promise.all(added.map(([headsetId, info]) => this.open(headsetId, info)));
    this.triggerFirstScanDone();
  }

  private isSupported({ usagePage, manufacturer = '', product = '' }: HidDeviceInfo): boolean {
    return usagePage === telephonyPage && `${manufacturer} ${product}`.toUpperCase().includes(this.name);
  }

  private idOf({ vendorId, productId, serialNumber, path }: HidDeviceInfo): string {
    return [this.name, vendorId, productId, serialNumber || path].join('-');
  }

  private async open(headsetId: string, info: HidDeviceInfo): Promise<void> {
    this.taken.add(headsetId);
    try {
      const device = await this.access.open(info.path ?? '');
      if (!this.taken.has(headsetId)) {
        await device.close();
        return;
      }
      device.onData((report) => void this.hear(headsetId, report));
      device.onError((error) => {
        this.log.w(`${info.product} is gone`, error)();
        this.lose(headsetId);
      });
      this.attach(headsetId, { info, device });
      await this.change(headsetId, {});
    } catch (error) {
      // Some systems allow it only a moment later, so the next change of the list tries again.
      this.taken.delete(headsetId);
      this.log.w(`${info.product} can not be opened`, error)();
    }
  }

  private lose(headsetId: string): void {
    const device = this.headsets.get(headsetId)?.device;
    this.taken.delete(headsetId);
    this.detach(headsetId);
    device?.close().catch(() => {}); // unplugged, as a rule
  }

  /** A headset whose lights wait for us has to take the change first, or it would show another state than the call. */
  private async hear(headsetId: string, report: readonly number[]): Promise<void> {
    if (!this.headsets.has(headsetId)) return;
    const state = getWrappedDeviceState(this.stateOf(headsetId), this.isCallOpen, this.listensForOffhook);
    const pressed = readButton(state, report);
    this.log.d(`Report ${report.slice(0, 4)} while ${state}: ${pressed?.action}`)();
    if (!pressed) return;
    if (!this.can.notifyDeviceStateOnChange) this.updateState(headsetId, pressed.change);
    else if (!(await this.change(headsetId, pressed.change))) return;
    this.press(headsetId, pressed.action);
  }

  /** False when it is none of ours or does not take it. */
  private async change(headsetId: string | undefined, change: Partial<HeadsetState>): Promise<boolean> {
    const headset = headsetId === undefined ? undefined : this.headsets.get(headsetId);
    if (headsetId === undefined || !headset) return false;
    try {
      await headset.device.write(lightsReport({ ...this.stateOf(headsetId), ...change }));
    } catch (error) {
      this.log.w('Failed to send/update status of device!', error)();
      return false;
    }
    this.updateState(headsetId, change);
    return true;
  }
}
