import { UrlHelper } from './url';

/** Set by the page that hosts the user interface, before it starts. */
declare global {
  var globalConfiguration: Readonly<Record<string, unknown>> | null | undefined;
}

/** Looks into the page's address, then into its configuration. */
export function globalConfigurationFlag<Default extends boolean | undefined>(
  name: string,
  defaultValue: Default,
  locationSearch = UrlHelper.currentQueryString,
): boolean | Default {
  const inAddress = UrlHelper.extractQueryStringParameter(locationSearch?.trim(), name);
  if (inAddress === 'true' || inAddress === 'false') return inAddress === 'true';
  const configured = globalThis.globalConfiguration?.[name];
  return configured === undefined || configured === null ? defaultValue : !!configured;
}

export interface Feature {
  readonly name: string;
  /** The page's address or configuration may switch it. */
  readonly cmdLine?: boolean;
  readonly production?: boolean;
  readonly dev?: boolean;
  /** On for users whose login domain contains one of these. */
  readonly domains?: readonly string[];
}

export function featureIsEnabled(
  feature: Feature | undefined,
  locationSearch: string | undefined,
  production: boolean,
  loggedInDomain?: string,
): boolean {
  if (!feature) return false;
  const switched = feature.cmdLine
    ? globalConfigurationFlag(feature.name, undefined, locationSearch)
    : undefined;
  if (switched !== undefined) return switched;
  if (production ? feature.production : feature.dev) return true;
  const domain = loggedInDomain?.toLowerCase();
  return !!domain && !!feature.domains?.some((part) => part && domain.includes(part.toLowerCase()));
}
