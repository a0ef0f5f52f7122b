import { getLogger } from '#foundation/contract/logging';

const log = getLogger('CustomBranding');

/** What a server or one of its tenants changes about the look; an empty object changes nothing. */
export interface CustomBranding {
  readonly css?: string;
  readonly favicon?: readonly Favicon[];
  /** Texts in place of our own, by translation key. */
  readonly i18n?: { readonly [language: string]: Readonly<Record<string, string>> | undefined };
  readonly windowTitle?: { readonly browser?: string; readonly electron?: string };
  /** How to install the application here; its presence alone matters at the start. */
  readonly customInstallManual?: unknown;
}

export interface Favicon {
  readonly url: string;
  readonly urlDarkMode?: string;
  readonly size?: string;
}

/** A damaged file changes nothing; what looks like some other answer of a web server is none at all. */
export function readBranding(text: string): CustomBranding | undefined {
  let branding: CustomBranding | null;
  try {
    branding = JSON.parse(text);
  } catch (error) {
    log.reason('The custom branding is no JSON', error)();
    return {};
  }
  if (text.replace(/\s/g, '') === '{}') return {};
  const { css, favicon, i18n, windowTitle, customInstallManual } = branding ?? {};
  if (css || favicon?.length || i18n || windowTitle || customInstallManual) return branding ?? undefined;
  log.w('The custom branding looks like something else')();
  return undefined;
}

/** Changes nothing: a tenant with such a branding has that of its server. */
export const isEmpty = (branding: CustomBranding) => Object.keys(branding).length === 0;
