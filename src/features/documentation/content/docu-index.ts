import { PlatformInfo } from '#foundation/contract/client';
import { getLogger } from '#foundation/contract/logging';
import type { Language } from '#foundation/contract/texts';
import { MobileNativeHelper } from '#foundation/platform/shell';
import type { DocuEntry } from '../contract/documentation-service';

const log = getLogger('Documentation');

type Name = Readonly<Partial<Record<Language, string>>>;

/** One line of the handbook's table of contents: what there is, and for whom. */
export interface DocuIndexEntry {
  readonly file?: string;
  readonly name?: Name;
  /** Still being written, in all languages or in some. */
  readonly dev?: boolean | Readonly<Partial<Record<Language, boolean>>>;
  readonly facelift?: boolean;
  /** The rights without which the topic is of no use, separated by commas. */
  readonly permissions?: string;
  /** What the reader needs besides: `callCenterDashboardAccessAllowed` or `chat`. */
  readonly customPermission?: string;
  readonly isFaq?: boolean;
  readonly iOSOnly?: boolean;
  readonly iPadOnly?: boolean;
  readonly androidOnly?: boolean;
  readonly mobileNativeOnly?: boolean;
  readonly nativeAndroidOnly?: boolean;
  readonly nativeIosOnly?: boolean;
  readonly callCenterDashboardAccessAllowed?: boolean;
}

export interface DocuIndex {
  /** By the file of the topic before which they stand. */
  readonly headings?: Readonly<Record<string, Name>>;
  readonly entries?: readonly DocuIndexEntry[];
}

const allowedProperties: Readonly<Record<keyof DocuIndexEntry, true>> = {
  file: true,
  name: true,
  dev: true,
  facelift: true,
  permissions: true,
  customPermission: true,
  isFaq: true,
  iOSOnly: true,
  iPadOnly: true,
  androidOnly: true,
  mobileNativeOnly: true,
  nativeAndroidOnly: true,
  nativeIosOnly: true,
  callCenterDashboardAccessAllowed: true,
};

/** Who reads, and with what. */
export interface Reader {
  readonly language: Language;
  /** A finished build hides what is unfinished, and what is about other devices. */
  readonly production: boolean;
  /** Writers see unfinished topics there too. */
  readonly dev: boolean;
  readonly hasRights: (names: string) => boolean;
  readonly mayOpenDashboard: boolean;
  readonly mayChat: boolean;
  readonly device: ReaderDevice;
}

export interface ReaderDevice {
  readonly iPhone?: boolean;
  readonly iPad?: boolean;
  readonly android?: boolean;
  readonly nativeIos?: boolean;
  readonly nativeAndroid?: boolean;
}

export function ownDevice(): ReaderDevice {
  const { nativeIos, nativeAndroid } = MobileNativeHelper;
  const iPhone = /iPhone|iPod/.test(navigator.userAgent);
  return {
    iPhone,
    iPad: PlatformInfo.isIos() && !iPhone,
    android: PlatformInfo.isAndroid(),
    nativeIos,
    nativeAndroid,
  };
}

export interface DocuLists {
  readonly entries: readonly DocuEntry[];
  readonly questions: readonly DocuEntry[];
}

/** What of the handbook this reader gets, in its order. */
export function parseDocuIndex(index: DocuIndex | undefined, reader: Reader): DocuLists {
  const entries: DocuEntry[] = [];
  const questions: DocuEntry[] = [];
  if (!index) log.w("Can't parse docu index: undefined/null")();
  else if (!index.entries) log.w("Can't parse docu index: no entries found")();
  let heading: string | undefined;
  for (const [number, entry] of index?.entries?.entries() ?? []) {
    heading = index?.headings?.[entry.file ?? '']?.[reader.language] ?? heading;
    const refused = faultOf(entry, number);
    if (refused) {
      const line = refused.invalidProperties && !reader.production ? log.e : log.w;
      line(refused.text)();
      continue;
    }
    if (!isForReader(entry, reader)) continue;
    const name = entry.name?.[reader.language];
    if (!name?.trim()) {
      log.w(`Can't parse docu index entry ${number}: Name is not specified`)();
      continue;
    }
    if (entry.isFaq === true) questions.push({ file: entry.file ?? '', name });
    else entries.push({ file: entry.file ?? '', name, ...(heading && { heading }) });
  }
  return { entries, questions };
}

function faultOf(
  entry: DocuIndexEntry,
  number: number,
): { text: string; invalidProperties?: true } | undefined {
  if (!entry.file?.trim() && !entry.isFaq) {
    return { text: `Can't parse docu index entry ${number}: File is not specified` };
  }
  const invalid = Object.keys(entry).filter((name) => !Object.hasOwn(allowedProperties, name));
  if (!invalid.length) return undefined;
  const allowed = Object.keys(allowedProperties).join(', ');
  return {
    text:
      `Docu index entry ${number} (${entry.file}) has invalid properties: ${invalid.join(', ')}. ` +
      `Make sure that you only use allowed properties in index.json! Allowed properties are: ${allowed}`,
    invalidProperties: true,
  };
}

function isForReader(entry: DocuIndexEntry, reader: Reader): boolean {
  if (entry.permissions !== undefined && !reader.hasRights(entry.permissions)) return false;
  if ('facelift' in entry && entry.facelift !== true) return false;
  const needsDashboard =
    entry.callCenterDashboardAccessAllowed || entry.customPermission === 'callCenterDashboardAccessAllowed';
  if (needsDashboard && !reader.mayOpenDashboard) return false;
  if (entry.customPermission === 'chat' && !reader.mayChat) return false;
  if (!reader.production) return true;
  return (
    (reader.dev || enabledForProduction(entry.dev, reader.language)) && isForDevice(entry, reader.device)
  );
}

function enabledForProduction(dev: DocuIndexEntry['dev'], language: Language): boolean {
  return !(typeof dev === 'object' ? dev[language] : dev);
}

function isForDevice(entry: DocuIndexEntry, device: ReaderDevice): boolean {
  const { file = '' } = entry;
  const native = device.nativeIos || device.nativeAndroid;
  return (
    (device.iPhone || !(file.startsWith('ios/') || entry.iOSOnly)) &&
    (device.iPad || !(file.startsWith('ipad/') || entry.iPadOnly)) &&
    (device.android || !(file.startsWith('android/') || entry.androidOnly)) &&
    (native || !entry.mobileNativeOnly) &&
    (device.nativeAndroid || !entry.nativeAndroidOnly) &&
    (device.nativeIos || !entry.nativeIosOnly)
  );
}
