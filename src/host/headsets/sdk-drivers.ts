import { createRequire } from 'node:module';
import edition from '#assets/branding/edition.json';
import { systemClock } from '#foundation/clock';
import type { Logger } from '#foundation/contract/logging';
import type { HeadsetDriverService } from './shared/headset-integration';
import type { JabraSdk } from './shared/jabra/sdk';
import { startJabraDriver } from './shared/jabra/start';
import { HeadsetDriverYealinkImpl } from './yealink/driver';
import type { YealinkSdk } from './yealink/sdk';

/**
 * These makers give their libraries only to partners, so no package list can name them. Whoever has one installs it
 * under the name that stands here: `npm install jabra-sdk@file:FOLDER`.
 */
const libraries = { JABRA: 'jabra-sdk', YEALINK: 'yealink-sdk' } as const;
export type SdkDriverName = keyof typeof libraries;

export interface SdkDriverStart {
  readonly name: SdkDriverName;
  readonly appName: string;
}

export function isLibraryInstalled(name: SdkDriverName): boolean {
  try {
    createRequire(import.meta.url).resolve(libraries[name]);
    return name !== 'JABRA' || !!edition.jabraPartnerKey;
  } catch {
    return false;
  }
}

/** In the host itself or in a worker of it. */
export async function createSdkDriver(
  { name, appName }: SdkDriverStart,
  log: Logger,
): Promise<HeadsetDriverService | undefined> {
  const loadSdk = () => import(libraries[name]);
  if (name === 'YEALINK') {
    return new HeadsetDriverYealinkImpl({
      loadSdk: loadSdk as () => Promise<YealinkSdk>,
      log,
      clock: systemClock,
    });
  }
  return startJabraDriver({
    loadSdk: loadSdk as () => Promise<JabraSdk>,
    partnerKey: edition.jabraPartnerKey,
    appId: 'apppravenor',
    appName,
    log,
    clock: systemClock,
  });
}
