import { DestroyRef, inject } from '@angular/core';
import { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import { EmbeddedInfo } from '#foundation/contract/client';
import { IpcWrapper } from '#foundation/contract/ipc';
import { getLogger } from '#foundation/contract/logging';
import { createIpcClient } from '#foundation/contract/messaging';
import { WindowHelper } from '#foundation/contract/windows';
import { globalConfigurationFlag } from '#foundation/platform/flags';
import { type HeadsetIntegrationService, headsetIntegrationDescription } from '#host/contract/headsets';
import { HeadsetIntegrationImpl } from '#host/headsets/shared/headset-integration';
import { SettingsStoreService, type StoredSettingInfo } from '#ui/frame/contract/settings-store';
import { allowedHeadsetDrivers, metHeadsetMakers } from './contract/allowed-drivers';

const log = getLogger('HeadsetIntegrationService');

/** The desktop application has drivers of its own; a browser runs those that it can. */
export function createHeadsetIntegration(): HeadsetIntegrationImpl {
  const headsets = new HeadsetIntegrationImpl();
  const { windowType } = WindowHelper;
  if (!globalConfigurationFlag('headsets', true) || EmbeddedInfo.embedded) headsets.reportNone();
  else if (windowType === 'Browser') runInBrowser(headsets);
  else {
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

function runInBrowser(headsets: HeadsetIntegrationImpl): void {
  const [store, destroyRef] = [inject(SettingsStoreService), inject(DestroyRef)];
  const { availableAudioDevices } = inject(CallControlSettingsService);
  const open = <T>(info: StoredSettingInfo<T>) => {
    const setting = store.dataEvent(info);
    destroyRef.onDestroy(() => setting.destroy());
    return setting;
  };
  const [allowed, met] = [open(allowedHeadsetDrivers), open(metHeadsetMakers)];
  import('./browser-drivers').then(
    (file) => {
      file.startBrowserDrivers(headsets, allowed);
      availableAudioDevices.on(({ audioInputs }) =>
        log.reason('Allow a headset', file.allowPluggedIn(audioInputs, allowed, met))(),
      );
    },
    (error) => {
      log.reason('Load the headset drivers', error)();
      headsets.reportNone();
    },
  );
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
