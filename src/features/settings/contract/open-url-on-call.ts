import type { Call, ParticipantDisplay } from '#features/calls/contract/call-model';
import type { StoredSettingInfo } from '#ui/frame/contract/settings-store';

/** A page that opens on calls, such as the caller's record in another program. */
export interface OpenUrlOnCall {
  readonly url: string;
  readonly trigger: 'ringing' | 'accept';
  readonly onlyExternal: boolean;
  readonly onlyGroupRoutes: boolean;
}

export const openUrlOnCall: StoredSettingInfo<OpenUrlOnCall> = {
  key: 'openUrlOnCall',
  storeLocation: 'Server',
  defaultValue: { url: '', trigger: 'ringing', onlyExternal: true, onlyGroupRoutes: true },
};

/** What stands in the address for the caller. */
export const urlPlaceholders = [
  { term: '%sourceNumber%', name: 'sourceNumber', read: (caller) => caller?.externalNumber },
  { term: '%sourceDisplayname%', name: 'sourceDisplayname', read: (caller) => caller?.displayName },
] as const satisfies readonly {
  readonly term: string;
  readonly name: string;
  read(caller: ParticipantDisplay | undefined): string | undefined;
}[];

/** The caller's own words must not become a part of the address, so they are encoded. */
export function urlForCall(url: string, { caller }: Pick<Call, 'caller'>): string {
  return urlPlaceholders.reduce(
    // A function, as "$&" in a name would mean something to `replace`.
    (address, { term, read }) => address.replace(term, () => encodeURIComponent(read(caller) ?? '')),
    url,
  );
}

/** Only pages: an address could also run a program or a script. */
export function isWebAddress(url: string): boolean {
  const address = URL.parse(urlForCall(url, {}));
  return !!address && ['http:', 'https:'].includes(address.protocol);
}
