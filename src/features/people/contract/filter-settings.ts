import type { StoredSettingInfo } from '#ui/frame/contract/settings-store';
import { groupNameOf } from './groups';
import type {
  PresenceOnlineFilter,
  PresenceSearch,
  RouteOnlineFilter,
  RoutePresenceFilter,
} from './presence';

export type PresenceViewMode = 'Cards' | 'Small' | 'Details' | 'Table';

/** Whom a presence list shows, and how. */
export interface PresenceFilterSettings {
  readonly viewMode?: PresenceViewMode;
  readonly presenceOnlineFilter: PresenceOnlineFilter;
  readonly routePresenceFilter: RoutePresenceFilter;
  readonly routeOnlineFilter: RouteOnlineFilter;
  readonly groupFilter?: string;
  readonly showOwnPresence: boolean;
  readonly showRecents: boolean;
}

export type PresenceFilterSettingsType = 'Sidebar' | 'Center' | 'Window';

const usual: PresenceFilterSettings = {
  presenceOnlineFilter: 'All',
  routePresenceFilter: 'Own',
  routeOnlineFilter: 'OnlineDnd',
  showOwnPresence: false,
  showRecents: true,
};

const stored = (key: string, viewMode?: PresenceViewMode): StoredSettingInfo<PresenceFilterSettings> => ({
  key,
  storeLocation: 'Server',
  defaultValue: { ...usual, viewMode },
  fromJson: (json) => {
    const filter = json as PresenceFilterSettings;
    return { ...filter, groupFilter: filter.groupFilter && groupNameOf(filter.groupFilter) };
  },
});

/** Each list has a filter of its own, which follows the user to every device. */
export const presenceFilters = {
  Sidebar: stored('app.presence'),
  Center: stored('app.presence.standalone', 'Cards'),
  Window: stored('window.presence', 'Small'),
} as const satisfies Record<PresenceFilterSettingsType, StoredSettingInfo<PresenceFilterSettings>>;

/** Some of the user's contacts may be missing from the list. */
export const hidesPersons = (filter: PresenceFilterSettings | undefined): boolean =>
  !!filter && (filter.presenceOnlineFilter !== 'All' || !!filter.groupFilter);

/** The user has chosen to see fewer lines than usual. */
export const hidesLines = (filter: PresenceFilterSettings | undefined): boolean =>
  filter?.routePresenceFilter === 'None' || filter?.routeOnlineFilter === 'Online' || !!filter?.groupFilter;

/** What a list without a search term asks for. */
export const searchOf = (filter: PresenceFilterSettings | undefined): PresenceSearch => ({
  onlineFilter: filter?.presenceOnlineFilter,
  routeOnlineFilter: filter?.routeOnlineFilter,
  routeFilter: filter?.routePresenceFilter,
  groupFilter: filter?.groupFilter,
});
