import { systemClock } from '#foundation/clock';
import { getLogger } from '#foundation/contract/logging';
import { headsetIntegrationDescription } from '../contract/headsets';
import { startWorkerService } from '../service-worker';
import { createSdkDriver, isLibraryInstalled, type SdkDriverName } from './sdk-drivers';
import type { HeadsetDriverService, HeadsetIntegrationImpl } from './shared/headset-integration';
import { HeadsetDriverPolyImpl } from './shared/poly/driver';
import { getFromHub } from './shared/poly/hub';
import { HeadsetDriverUsbImpl, type UsbDriverName } from './usb/driver';
import { type HidAccess, loadHidAccess } from './usb/hid-access';

const log = getLogger('HeadsetDrivers');

/** Switches of the command line. */
export interface HeadsetFlags {
  readonly jabraHeadsetDriver: boolean;
  readonly jabraDriverThread: boolean;
  readonly polyHeadsetDriver: boolean;
  readonly yealinkHeadsetDriver: boolean;
  readonly yealinkDriverThread: boolean;
  readonly snomHeadsetDriver: boolean;
  readonly gigaSetHeadsetDriver: boolean;
}

/** Starts the drivers that are switched on; each joins when it is ready, and none waits for another. */
export function loadHeadsetDrivers(
  headsets: HeadsetIntegrationImpl,
  flags: HeadsetFlags,
  appName: string,
): void {
  const start = (name: string, create: () => Promise<void>) => {
    log.i(`Starting new ${name} driver for arch ${process.arch}`)();
    create().catch((error) => log.w(`cannot load ${name} driver`, error)());
  };
  const startSdkDriver = (name: SdkDriverName, inThread: boolean) =>
    start(name.toLowerCase(), async () => {
      if (!isLibraryInstalled(name)) log.i(`No library for ${name} headsets is installed`)();
      else if (inThread) startInThread(headsets, name, appName);
      else headsets.registerDriver(name, await createSdkDriver({ name, appName }, getLogger(`H-${name[0]}`)));
    });
  let access: HidAccess | undefined;
  const startUsbDriver = (name: UsbDriverName) =>
    start(name.toLowerCase(), async () => {
      access ??= loadHidAccess(systemClock);
      headsets.registerDriver(name, new HeadsetDriverUsbImpl(name, access, getLogger(`H-${name[0]}`)));
    });

  if (flags.jabraHeadsetDriver) startSdkDriver('JABRA', flags.jabraDriverThread);
  else log.i('Not loading jabra driver due to command line')();
  if (flags.polyHeadsetDriver) {
    start('poly', async () => {
      const surroundings = {
        pluginName: appName,
        get: getFromHub,
        log: getLogger('H-P'),
        clock: systemClock,
      };
      headsets.registerDriver('POLY', new HeadsetDriverPolyImpl(surroundings));
    });
  } else log.i('Not loading poly driver due to command line')();
  if (flags.yealinkHeadsetDriver) startSdkDriver('YEALINK', flags.yealinkDriverThread);
  // Linux keeps their devices to itself.
  if (process.platform === 'linux') return;
  if (flags.snomHeadsetDriver) startUsbDriver('SNOM');
  if (flags.gigaSetHeadsetDriver) startUsbDriver('GIGASET');
}

function startInThread(headsets: HeadsetIntegrationImpl, name: SdkDriverName, appName: string): void {
  const { service, ended, end } = startWorkerService(headsetIntegrationDescription, {
    file: 'headset-worker.js',
    name: `worker-${name.toLowerCase()}-driver`,
    logOrigin: `W${name[0]}D`,
    data: { name, appName },
  });
  const driver: HeadsetDriverService = Object.assign(service, { destroy: end });
  headsets.registerDriver(name, driver);
  void ended.then(() => headsets.removeDriver(name));
}
