import { RejectionReason } from '#foundation/contract/errors';
import type { ISettableDataEvent } from '#foundation/contract/events';
import type { AccessCheckerService } from '#ui/frame/contract/access-checker';
import type { RightsService } from '#ui/frame/contract/rights';
import type { SettingsStoreService, StoredSetting } from '#ui/frame/contract/settings-store';
import type { TimelineQuickFilter } from './quick-filter';
import { type CallConditions, TimelineFilter } from './timeline-filter';
import { usualCallsOf } from './usual-calls';

/** Conditions on calls that the user wants to have at hand, with the words to search for. */
export interface NamedCallsFilter {
  readonly name: string;
  /** At any time: no stretch of time is wanted for ever. */
  readonly filter: TimelineFilter;
  readonly searchTerm: string;
}

interface StoredFilter {
  readonly name: string;
  readonly filter: CallConditions;
  readonly searchTerm: string;
}

const info = {
  key: 'timeline-calls-filter',
  storeLocation: 'Server',
  defaultValue: [],
  toJson: (filters: readonly NamedCallsFilter[]) =>
    filters.map(
      ({ name, filter, searchTerm }): StoredFilter => ({ name, filter: filter.toJson(), searchTerm }),
    ),
  fromJson: (json: unknown): readonly NamedCallsFilter[] =>
    (json as readonly StoredFilter[]).map(({ name, filter, searchTerm }) => ({
      name,
      searchTerm,
      filter: TimelineFilter.fromJson(filter),
    })),
} as const;

/** The user's named filters, the last saved at the end. Servers without this function offer none. */
export class TimelineCallsFilterService {
  private readonly stored?: StoredSetting<readonly NamedCallsFilter[]>;

  constructor(store: SettingsStoreService, features: AccessCheckerService) {
    if (features.isEnabled('NamedTimelineFilter'))
      this.stored = store.dataEvent<readonly NamedCallsFilter[]>(info);
  }

  get onFilters(): ISettableDataEvent<readonly NamedCallsFilter[]> | undefined {
    return this.stored;
  }

  get filters(): readonly NamedCallsFilter[] {
    return this.stored?.value ?? [];
  }

  destroy(): void {
    this.stored?.destroy();
  }

  /** With the old name, it replaces that filter; without one, it makes another. */
  async save(
    newName: string,
    oldName: string | undefined,
    filter: TimelineFilter,
    searchTerm = '',
  ): Promise<void> {
    const name = newName.trim();
    const term = searchTerm.trim();
    if (!name) throw new Error('Name is mandatory');
    const old = oldName === undefined ? undefined : this.filters.find((known) => known.name === oldName);
    if (old?.name === newName && old.searchTerm === term && filter.equalsExceptTime(old.filter)) return;
    await this.change((filters) => {
      const others = filters.filter((known) => known.name !== old?.name);
      if (others.some((known) => known.name === name)) {
        const reason = new Error(`Filter name ${name} already present`);
        throw RejectionReason.from(reason, { titleKey: 'timeline.menu.nameTaken', hideReason: true });
      }
      return [...others, { name, filter: filter.cloneWithoutTime(), searchTerm: term }];
    });
  }

  async delete(nameToDelete: string): Promise<void> {
    const name = nameToDelete.trim();
    if (!name) throw new Error('Name is mandatory');
    await this.change((filters) => {
      const others = filters.filter((known) => known.name !== name);
      if (others.length === filters.length) throw RejectionReason.internal(`Filter name ${name} not present`);
      return others;
    });
  }

  private async change(
    change: (filters: readonly NamedCallsFilter[]) => readonly NamedCallsFilter[],
  ): Promise<void> {
    if (!this.stored) throw new Error('This server keeps no named filters');
    await this.stored.update(change);
  }
}

/** The user has changed something since the filter was chosen, if there is one. */
export function isEdited(
  { callsFilter = new TimelineFilter(), searchTerm = '' }: TimelineQuickFilter,
  chosen: NamedCallsFilter | undefined,
): boolean {
  if (!chosen) return false;
  return searchTerm.trim() !== chosen.searchTerm || !callsFilter.equalsExceptTime(chosen.filter);
}

/** The same timeline under the conditions of a named filter, or again under the usual ones; the time stays. */
export function withNamedFilter(
  filter: TimelineQuickFilter,
  chosen: NamedCallsFilter | undefined,
  rights: Pick<RightsService, 'hasRight'>,
): TimelineQuickFilter {
  const { startTimeStart, startTimeEnd } = filter.callsFilter ?? {};
  const callsFilter = (chosen?.filter ?? usualCallsOf(filter, rights)).with({ startTimeStart, startTimeEnd });
  return filter.with({ callsFilter, searchTerm: chosen?.searchTerm || undefined });
}
