import edition from '#assets/branding/edition.json';
import { systemClock } from '#foundation/clock';
import { environment, PlatformInfo } from '#foundation/contract/client';
import type { IDataEvent } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { globalConfigurationFlag } from '#foundation/platform/flags';
import type { DriverName, MediaDevice } from '#host/contract/headsets';
import type { HeadsetIntegrationImpl } from '#host/headsets/shared/headset-integration';
import { HeadsetDriverPolyImpl } from '#host/headsets/shared/poly/driver';
import { getFromHub } from '#host/headsets/shared/poly/hub';
import type { StoredSetting } from '#ui/frame/contract/settings-store';

const appName = `${environment.appName} Browser`;

/** Those that the user can switch on where the application runs in a browser. */
export function browserDrivers(): readonly DriverName[] {
  if (PlatformInfo.isMobile()) return [];
  const hasJabra = edition.jabraPartnerKey && 'hid' in navigator && globalConfigurationFlag('jabra', true);
  return hasJabra ? ['POLY', 'JABRA'] : ['POLY'];
}

/**
 * Phones leave headsets to their system. Elsewhere, the program of a headset's maker is asked only when the user wants
 * it: the browser reports whatever does not answer, and may want a permission for the question alone.
 */
export function startBrowserDrivers(
  headsets: HeadsetIntegrationImpl,
  allowed: IDataEvent<readonly DriverName[]>,
): void {
  const startsJabra = browserDrivers().includes('JABRA');
  if (startsJabra) void startJabra(headsets);
  let poly: HeadsetDriverPolyImpl | undefined;
  allowed.on((drivers) => {
    const isWanted = drivers.includes('POLY') && browserDrivers().includes('POLY');
    if (isWanted && !poly) {
      const log = getLogger('HeadsetDriverPoly');
      poly = new HeadsetDriverPolyImpl({ pluginName: appName, get: getFromHub, log, clock: systemClock });
      headsets.registerDriver('POLY', poly);
    }
    if (isWanted) return;
    if (poly) headsets.removeDriver('POLY');
    else if (!startsJabra) headsets.reportNone();
    void poly?.destroy();
    poly = undefined;
  });
}

const polyDevice = /\b(poly|plantronics)\b/i;

/** Who plugs in such a headset wants its buttons, and need not look for the switch. */
export async function allowPluggedIn(
  microphones: readonly Pick<MediaDevice, 'label'>[],
  allowed: StoredSetting<readonly DriverName[]>,
  met: StoredSetting<readonly DriverName[]>,
): Promise<void> {
  if (!microphones.some(({ label }) => polyDevice.test(label))) return;
  let isNew = false;
  await met.update((makers) => {
    isNew = !makers.includes('POLY');
    return isNew ? [...makers, 'POLY'] : makers;
  });
  if (isNew) await allowed.update((drivers) => [...new Set([...drivers, 'POLY' as const])]);
}

async function startJabra(headsets: HeadsetIntegrationImpl): Promise<void> {
  const log = getLogger('HeadsetDriverJabra');
  // Not public either: an edition with a partner key puts the maker's library beside its branding.
  const library = new URL('assets/branding/jabra-sdk.js', document.baseURI).href;
  try {
    const { startJabraDriver } = await import('#host/headsets/shared/jabra/start');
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
    headsets.reportNone();
  }
}
