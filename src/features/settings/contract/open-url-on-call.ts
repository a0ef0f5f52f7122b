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

type Placeholder = (typeof urlPlaceholders)[number];

/** The caller's own words must not become a part of the address, so they are encoded; a name may also have lost half of its last character. */
const fill = (url: string, textFor: (placeholder: Placeholder) => string): string =>
  urlPlaceholders.reduce(
    // A function, as "$&" in a name would mean something to `replace`.
    (address, placeholder) =>
      address.replace(placeholder.term, () => encodeURIComponent(textFor(placeholder).toWellFormed())),
    url,
  );

export const urlForCall = (url: string, { caller }: Pick<Call, 'caller'>): string =>
  fill(url, ({ read }) => read(caller) ?? '');

/** Only pages, as an address could also run a program or a script; and no caller may choose whose. */
export function isWebAddress(url: string): boolean {
  const [address, other] = ['', '1'].map((text) => URL.parse(fill(url, () => text)));
  const isPage = !!address && ['http:', 'https:'].includes(address.protocol);
  return isPage && address.origin === other?.origin;
}
