import { DestroyRef, inject } from '@angular/core';
import { EmbeddedInfo } from '../../foundation/contract/client';
import { IpcWrapper } from '../../foundation/contract/ipc';
import { getLogger } from '../../foundation/contract/logging';
import { createIpcClient } from '../../foundation/contract/messaging';
import { WindowHelper } from '../../foundation/contract/windows';
import { globalConfigurationFlag } from '../../foundation/platform/flags';
import { type HeadsetIntegrationService, headsetIntegrationDescription } from '../../host/contract/headsets';
import { HeadsetIntegrationImpl } from '../../host/headsets/shared/headset-integration';
import { CallControlSettingsService } from '../calls/contract/call-control-settings';
import type { SettingsStoreService } from '../settings/contract/settings-store';
import { allowedHeadsetDrivers } from './contract/allowed-drivers';

const log = getLogger('HeadsetIntegrationService');

/** The desktop application has drivers of its own; a browser runs those that it can. */
export function createHeadsetIntegration(): HeadsetIntegrationImpl {
  const headsets = new HeadsetIntegrationImpl();
  const { windowType } = WindowHelper;
  if (!globalConfigurationFlag('headsets', true) || EmbeddedInfo.embedded) headsets.reportNone();
  else if (windowType === 'Browser') {
    import('./browser-drivers').then(
      (file) => file.startBrowserDrivers(headsets),
      (error) => {
        log.reason('Load the headset drivers', error)();
        headsets.reportNone();
      },
    );
  } else {
    headsets.registerDriver(
      'HOST',
      createIpcClient('Host', inject(IpcWrapper), headsetIntegrationDescription),
    );
  }
  if (windowType === 'Browser' || windowType === 'Call') {
    inject(CallControlSettingsService).availableAudioDevices.on(
      ({ audioInputs, audioOutputs }) => void headsets.updateMediaDevices(audioInputs, audioOutputs),
    );
  }
  return headsets;
}

/** Tells the drivers of the desktop application which of them the user lets reach their devices. */
export function allowHeadsets(headsets: HeadsetIntegrationService, store: SettingsStoreService): void {
  const allowed = store.dataEvent(allowedHeadsetDrivers);
  inject(DestroyRef).onDestroy(() => allowed.destroy());
  allowed.on((drivers) => {
    if (drivers.length) log.i('Stored allowedHeadsetDrivers are', drivers)();
    for (const driver of drivers) void headsets.allowHeadsetConnection(driver);
  });
}
