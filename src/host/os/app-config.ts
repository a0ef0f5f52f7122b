import { readFile } from 'node:fs/promises';
import { getLogger } from '#foundation/contract/logging';
import { callNotificationOptions, type ExternalAppConfig } from '../contract/external-app-config';
import type { Registry, RegistryRoot } from './registry';

export type ConfigFailure = 'appConfigLoadError' | 'appConfigParseError';

const log = getLogger('AppConfig');

type Read = (text: string) => unknown;

const yes = ['true', 'yes', 'ja', '1', 't'];
const no = ['false', 'no', 'nein', '0', 'f'];

/** What can't be read as its kind counts as not set. */
const parseRegistryBoolean: Read = (text) => {
  const word = text.trim().toLowerCase();
  if (yes.includes(word)) return true;
  if (no.includes(word)) return false;
  return /^\d+$/.test(word) ? true : undefined;
};
const parseRegistryInteger: Read = (text) => {
  const [number] = /^[+-]?(?:0x[\da-f]+|\d+)/i.exec(text.trim()) ?? [];
  return number && Number.isSafeInteger(Number(number)) ? Number(number) : undefined;
};
const parseRegistryString: Read = (text) => text.trim() || undefined;
/** Anything else leaves the choice to the user. */
const calls: Read = (text) => callNotificationOptions.find((option) => option === text.trim());
const parseRegistryStringArray: Read = (text) => {
  const items = text.split(',').flatMap((item) => item.trim() || []);
  return items.length ? items : undefined;
};

type Mapping = { readonly [Name in string]?: Read | Mapping };

const command: Mapping = { executable: parseRegistryString, args: parseRegistryStringArray };

const appConfigRegistryMapping = {
  osIdleTimeoutMsecs: parseRegistryInteger,
  osExtendedIdleTimeoutMsecs: parseRegistryInteger,
  executeFileOnIncomingOwnCalls: command,
  executeFileOnIncomingAllCalls: command,
  executeFileOnOwnCallsAccepted: command,
  executeFileOnOwnCallsEnded: command,
  stayInBackground: parseRegistryBoolean,
  callNotification: calls,
  autoAnswerAllowed: parseRegistryBoolean,
  autoUpdateAsInfo: parseRegistryBoolean,
  defaultUrl: parseRegistryString,
  ringToneSoftPhone: parseRegistryBoolean,
  ringToneDeskPhone: parseRegistryBoolean,
  localAddressbookDrivers: {
    Outlook: parseRegistryBoolean,
    MacContacts: parseRegistryBoolean,
    MsGraph: parseRegistryBoolean,
  },
  msGraph: {
    clientId: parseRegistryString,
    tenantId: parseRegistryString,
    orgContacts: parseRegistryBoolean,
  },
} satisfies { readonly [K in keyof ExternalAppConfig]: Read | Mapping };

/** From the user's own key, or else from the one of the whole machine. */
export function loadAppConfigJsonFromRegistry(
  registry: Registry,
  appName: string,
  failed: (failure: ConfigFailure) => void,
): ExternalAppConfig | undefined {
  const path = `Software\\${appName}`;
  for (const root of ['HKCU', 'HKLM'] as const) {
    const json = registry.get(root, path, 'appConfig');
    if (json?.trim()) {
      const parsed = parseConfig(json);
      if (parsed) return parsed;
      failed('appConfigParseError');
    }
    if (registry.hasKey(root, `${path}\\appConfig`))
      return readKey(registry, root, `${path}\\appConfig`, appConfigRegistryMapping);
  }
  return undefined;
}

function readKey(registry: Registry, root: RegistryRoot, path: string, fields: Mapping): ExternalAppConfig {
  const found = Object.entries(fields).flatMap(([name, read]) => {
    if (typeof read === 'object') {
      const inner = `${path}\\${name}`;
      return registry.hasKey(root, inner) ? [[name, readKey(registry, root, inner, read)]] : [];
    }
    const text = registry.get(root, path, name);
    const value = text === undefined ? undefined : read?.(text);
    return value === undefined ? [] : [[name, value]];
  });
  return Object.fromEntries(found);
}

/** A missing file is the usual case. */
export async function loadAppConfigJsonFromFile(
  path: string,
  failed: (failure: ConfigFailure) => void,
): Promise<ExternalAppConfig | undefined> {
  let text: string;
  try {
    text = await readFile(path, 'utf8');
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT') {
      log.reason(`Read ${path}`, error)();
      failed('appConfigLoadError');
    }
    return undefined;
  }
  const config = parseConfig(text);
  if (!config) failed('appConfigParseError');
  return config;
}

function parseConfig(text: string): ExternalAppConfig | undefined {
  try {
    const config: unknown = JSON.parse(text.replace(/^\uFEFF/, '')); // some editors of Windows begin with this mark
    return config && typeof config === 'object' ? (config as ExternalAppConfig) : undefined;
  } catch (error) {
    log.reason('The configuration has mistakes', error)();
    return undefined;
  }
}

/** What the user's own configuration sets wins over that of the machine. */
export const mergeExternalAppConfig = (
  ...configs: readonly (ExternalAppConfig | undefined)[]
): ExternalAppConfig => Object.assign({}, ...configs.toReversed());
