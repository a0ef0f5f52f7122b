import type { ConnectionSettings, TransportMethod } from '#api/contract/connection';
import { defaultConnectionSettings } from '#api/transport/settings';
import { clientPlatformLabel, EmbeddedInfo, environment } from '#foundation/contract/client';
import { globalConfigurationFlag } from '#foundation/platform/flags';
import { DesktopShellFlags, MobileNativeHelper } from '#foundation/platform/shell';

/** The transports that the page's address leaves over; binary frames only on request, as nobody can read them. */
export function getApiTransportSettings(query: string, production: boolean): Partial<ConnectionSettings> {
  const isOn = (name: string, byDefault: boolean) => globalConfigurationFlag(name, byDefault, query);
  const binary = isOn('protobuf', false);
  const transportMethods: TransportMethod[] = isOn('webSocket', true) ? ['websocket'] : [];
  if (binary && transportMethods.length) transportMethods.unshift('websocketprotobuf');
  return {
    transportMethods,
    protobufMinimumServerVersion: binary ? '0.0.0' : undefined,
    // Small numbers begin anew often, so that developers meet whatever goes wrong then.
    serverMaxSequenceNumber: production ? 10_000 : 150,
  };
}

/** What every connection of this window starts from. */
export function connectionSettings(): ConnectionSettings {
  const { search } = location;
  const { desktopHost, desktopHostWindows } = DesktopShellFlags;
  // Our page and the server then belong to different sites, and browsers keep their cookies apart.
  const foreignSite = EmbeddedInfo.embedded || desktopHost || MobileNativeHelper.mobileNative;
  return {
    ...defaultConnectionSettings,
    ...getApiTransportSettings(search, environment.production),
    // Right after the computer's start, Windows lets no program into the network for a while.
    ...(desktopHostWindows && { startupInitTimeoutMsecs: 30_000 }),
    allowAnonymous: false,
    apiVersion: environment.version,
    minServerApiVersion: environment.minServerApiVersion,
    dev: !environment.production,
    clientInfo: clientPlatformLabel(),
    hostName: (desktopHost && new URLSearchParams(search).get('hostName')) || undefined,
    locale: navigator.language,
    timezone: Intl.DateTimeFormat().resolvedOptions().timeZone,
    loginCookieSameSite: foreignSite ? 'None' : undefined,
    loginCookiePartitioned: EmbeddedInfo.embedded || undefined,
  };
}
