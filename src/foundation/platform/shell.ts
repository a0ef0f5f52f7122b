import type { HostApi } from '../contract/windows';
import { type System, systemOf } from '../device';
import { UrlHelper } from './url';

// Which program shows the page. Read once, as it cannot change while the page lives.

declare global {
  /** Only on our own pages in the desktop host. */
  var hostApi: HostApi | undefined;
}

/** What the phone shells put on the page: Android its bridge, iOS the id of the installation. */
const phone = globalThis as { readonly nativeAndroid?: unknown; readonly clientUuid?: string };

const isNativeiOS = () => 'document' in globalThis && !!globalThis.location?.href.startsWith('native://');
const isNativeAndroid = () => 'document' in globalThis && !!phone.nativeAndroid;

const nativeIos = isNativeiOS();
const nativeAndroid = isNativeAndroid();

/** In place of "http" and "https", so that the iOS shell sees every request. */
const customScheme = 'tq';
const customSchemes = 'tqs';

function clientUuidOfShell(): string | undefined {
  if (nativeIos) return phone.clientUuid;
  return nativeAndroid ? UrlHelper.getCurrentQueryParameter('clientUuid') : undefined;
}

export const MobileNativeHelper = {
  customScheme,
  customSchemes,
  nativeIos,
  nativeAndroid,
  mobileNative: nativeIos || nativeAndroid,
  clientUuid: clientUuidOfShell(),
  noInsets: UrlHelper.isCurrentQueryParameterTrue('noInsets'),
  isNativeiOS,
  isNativeAndroid,

  /** For whatever leaves the shell, such as chat messages and shared links. */
  fixNativeUrls<T extends string | undefined>(text: T, inIosShell = nativeIos): T {
    if (!inIosShell) return text;
    return text
      ?.replaceAll(`${customSchemes}://`, 'https://')
      .replaceAll(`${customScheme}://`, 'http://') as T;
  },
  replaceNativeUrls<T extends string | undefined>(text: T, inIosShell = nativeIos): T {
    if (!inIosShell) return text;
    return text
      ?.replaceAll('https://', `${customSchemes}://`)
      .replaceAll('http://', `${customScheme}://`) as T;
  },
  isUsingWifiConnection(): boolean {
    const { connection } = navigator as { connection?: { type?: string } };
    return connection?.type === 'wifi';
  },
};

/** The last one wins, as the host adds its own arguments behind the user's. */
export function clientUuidFrom(args: readonly string[] | undefined): string | undefined {
  return args?.findLast((arg) => arg.startsWith('uuid='))?.slice('uuid='.length);
}

/** Tells a page that its program was built for another processor, which slows it down. */
export const translatedArgument = 'translated';

const desktop = globalThis.hostApi;
const runsOn = (system: System) => !!desktop && systemOf(globalThis.navigator) === system;

export const DesktopShellFlags = {
  desktopHost: !!desktop,
  arch: desktop?.process.arch,
  argv: desktop?.process.argv,
  desktopHostMacArm: runsOn('Mac') && !!desktop?.process.arch.includes('arm'),
  /** The build for Intel processors, on a newer Mac. */
  desktopHostMacTranslated: runsOn('Mac') && !!desktop?.process.argv.includes(translatedArgument),
  desktopHostWindows: runsOn('Win'),
  desktopHostLinux: runsOn('Linux'),
  clientUuid: clientUuidFrom(desktop?.process.argv),
};
