import { systemClock } from '../../foundation/clock';
import { environment, PlatformInfo } from '../../foundation/contract/client';
import { getLogger } from '../../foundation/contract/logging';
import type { HeadsetIntegrationImpl } from '../../host/headsets/shared/headset-integration';
import { HeadsetDriverPolyImpl } from '../../host/headsets/shared/poly/driver';
import { getFromHub } from '../../host/headsets/shared/poly/hub';

/** Phones leave headsets to their system. */
export function startBrowserDrivers(headsets: HeadsetIntegrationImpl): void {
  if (PlatformInfo.isMobile()) {
    headsets.reportNone();
    return;
  }
  const pluginName = `${environment.appName} Browser`;
  const log = getLogger('HeadsetDriverPoly');
  headsets.registerDriver(
    'POLY',
    new HeadsetDriverPolyImpl({ pluginName, get: getFromHub, log, clock: systemClock }),
  );
}
