import { createRequire } from 'node:module';
import type { Device } from 'node-hid';
import type { Clock } from '../../../foundation/clock';
import { getLogger } from '../../../foundation/contract/logging';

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
  return {
    watch(changed) {
      let stop = () => {};
      let ended = false;
      let known = '';
      const look = async () => {
        try {
          const devices = await hid.devicesAsync();
          const paths = devices.map(({ path }) => path).join('\n');
          if (!ended && (paths !== known || !known)) changed(devices);
          known = paths;
        } catch (error) {
          log.reason('Looking for USB devices', error, { errorAsWarn: true })();
        }
        if (!ended) stop = clock.after(lookMsecs, () => void look());
      };
      void look();
      return () => {
        ended = true;
        stop();
      };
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
