import edition from '../../assets/branding/edition.json';
import { systemClock } from '../../foundation/clock';
import { environment, PlatformInfo } from '../../foundation/contract/client';
import { getLogger } from '../../foundation/contract/logging';
import { globalConfigurationFlag } from '../../foundation/platform/flags';
import type { HeadsetIntegrationImpl } from '../../host/headsets/shared/headset-integration';
import { HeadsetDriverPolyImpl } from '../../host/headsets/shared/poly/driver';
import { getFromHub } from '../../host/headsets/shared/poly/hub';

const appName = `${environment.appName} Browser`;

/** Phones leave headsets to their system. */
export function startBrowserDrivers(headsets: HeadsetIntegrationImpl): void {
  if (PlatformInfo.isMobile()) {
    headsets.reportNone();
    return;
  }
  const log = getLogger('HeadsetDriverPoly');
  const surroundings = { pluginName: appName, get: getFromHub, log, clock: systemClock };
  headsets.registerDriver('POLY', new HeadsetDriverPolyImpl(surroundings));
  if (edition.jabraPartnerKey && globalConfigurationFlag('jabra', true)) void startJabra(headsets);
}

async function startJabra(headsets: HeadsetIntegrationImpl): Promise<void> {
  const log = getLogger('HeadsetDriverJabra');
  if (!('hid' in navigator)) {
    log.w('Only Chrome and Edge can reach these headsets')();
    return;
  }
  // Not public either: an edition with a partner key puts the maker's library beside its branding.
  const library = new URL('assets/branding/jabra-sdk.js', document.baseURI).href;
  try {
    const { startJabraDriver } = await import('../../host/headsets/shared/jabra/start');
    const driver = await startJabraDriver({
      loadSdk: () => import(/* @vite-ignore */ library),
      partnerKey: edition.jabraPartnerKey,
      appId: 'OrvaneJabraBrowser',
      appName,
      webHid: true,
      log,
      clock: systemClock,
    });
    headsets.registerDriver('JABRA', driver);
  } catch (error) {
    log.w('cannot load jabra driver', error)();
  }
}
