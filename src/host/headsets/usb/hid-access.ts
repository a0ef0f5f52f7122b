import { createRequire } from 'node:module';
import type { Device } from 'node-hid';
import type { Clock } from '#foundation/clock';
import { EqualityHelper } from '#foundation/contract/equality';
import { getLogger } from '#foundation/contract/logging';

export type HidDeviceInfo = Device;

export interface OpenHidDevice {
  onData(listener: (report: readonly number[]) => void): void;
  /** As a rule, it was unplugged. */
  onError(listener: (error: unknown) => void): void;
  write(report: readonly number[]): Promise<void>;
  close(): Promise<void>;
}

/** The USB devices of this computer, as far as they have buttons or lights. */
export interface HidAccess {
  /** Tells of them at once and after each change; the result ends it. */
  watch(changed: (devices: readonly HidDeviceInfo[]) => void): () => void;
  open(path: string): Promise<OpenHidDevice>;
}

const log = getLogger('HidAccess');
/** The system's list has to be asked for, which costs a few milliseconds. */
const lookMsecs = 3000;

export function loadHidAccess(clock: Clock): HidAccess {
  const hid = createRequire(import.meta.url)('node-hid') as typeof import('node-hid');
  const listeners = new Set<(devices: readonly HidDeviceInfo[]) => void>();
  let known: readonly HidDeviceInfo[] | undefined;
  const look = async () => {
    if (!listeners.size) return;
    try {
      const devices = await hid.devicesAsync();
      const isNew = !EqualityHelper.equals(devices, known);
      known = devices;
      if (isNew) for (const changed of listeners) changed(devices);
    } catch (error) {
      log.reason('Looking for USB devices', error, { logErrorAsWarn: true })();
    }
    clock.after(lookMsecs, () => void look());
  };
  return {
    watch(changed) {
      listeners.add(changed);
      if (listeners.size === 1) void look();
      else if (known) changed(known);
      return () => void listeners.delete(changed);
    },
    async open(path) {
      const device = await hid.HIDAsync.open(path);
      return {
        onData: (listener) => void device.on('data', (report: Buffer) => listener([...report])),
        onError: (listener) => void device.on('error', listener),
        write: async (report) => void (await device.write([...report])),
        close: () => device.close(),
      };
    },
  };
}
