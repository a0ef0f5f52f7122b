import { browserOf, deviceOf, type Navigator, systemOf } from './device';
import { environment } from './environment';
import { DesktopShellFlags, MobileNativeHelper } from './platform/shell';

export type EmbeddedType = 'None' | 'Teams' | 'Generic';

/** How another page shows ours, told by the address that it opened. */
export function embeddedTypeOf(address: string | undefined): EmbeddedType {
  const query = address?.split('?')[1]?.toLowerCase() ?? '';
  if (query.includes('embedded=teams') || address?.includes('/teams.html')) return 'Teams';
  return query.includes('embedded=') || address?.includes('/embedded.html') ? 'Generic' : 'None';
}

const embeddedType = embeddedTypeOf('document' in globalThis ? globalThis.location?.href : undefined);
const embedded = embeddedType !== 'None';

export const EmbeddedInfo = {
  embeddedType,
  embedded,
  /** The pages around ours are dark; alone, the user decides. */
  forceDarkMode: embedded || undefined,
};

export interface ClientFacts {
  readonly navigator: Navigator;
  /** The processor of a desktop computer that runs our host. */
  readonly hostArch?: string;
  readonly phoneShell?: 'Android' | 'iOS';
  readonly embeddedType?: EmbeddedType;
  readonly fromHomeScreen?: boolean;
}

/** The program, in the words that the server's statistics and error reports use. */
export function platformLabel(facts: ClientFacts): string {
  const { navigator, hostArch, phoneShell, embeddedType } = facts;
  const browser = browserOf(navigator);
  if (hostArch) return `App ${systemOf(navigator)} ${hostArch}`;
  if (phoneShell) return `App ${phoneShell}`;
  if (embeddedType === 'Generic') return `Embedded ${browser}`;
  if (embeddedType === 'Teams') return `Teams ${browser}`;
  const client = [deviceOf(navigator), browser].filter(Boolean).join(' ');
  return `${facts.fromHomeScreen ? 'Web Home' : 'Web'} ${client}`;
}

/** What the server and error reports get to know about this program. */
export function clientPlatformLabel(): string {
  const { nativeAndroid, mobileNative } = MobileNativeHelper;
  const { navigator, matchMedia } = globalThis as unknown as {
    readonly navigator: Navigator;
    matchMedia?(query: string): { readonly matches: boolean };
  };
  const platform = platformLabel({
    navigator,
    hostArch: DesktopShellFlags.arch,
    phoneShell: mobileNative ? (nativeAndroid ? 'Android' : 'iOS') : undefined,
    embeddedType,
    fromHomeScreen: matchMedia?.('(display-mode: standalone)').matches,
  });
  return `${platform} ${environment.version} ${environment.edition}`;
}
