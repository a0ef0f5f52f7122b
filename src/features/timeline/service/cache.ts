import type { Clock } from '#foundation/clock';
import type { Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { UserIndexedDb } from '#foundation/contract/storage';
import type { TimelineCacheResult, TimelineContainer } from '../contract/timeline';
import type { EntryJson } from '../entries/entry';
import { entryFromJson } from '../entries/from-json';
import type { TimelineQuickFilter } from '../filter/quick-filter';
import { createContainers } from './containers';

const log = getLogger('TimelineCacheService');

export type TimelineStore = Pick<UserIndexedDb, 'put' | 'get'>;

/** Messages come in bursts, and each of them would write the whole timeline. */
const writeDelayMsecs = 2000;
/** More than a window shows at first. */
const keptEntries = 100;

interface Stored {
  readonly haveMore: boolean;
  readonly entries: readonly EntryJson[];
}

/** Equal for all timelines that show the same, however much of it was loaded. */
export function filterKey(filter: TimelineQuickFilter): string {
  const { jid, historyDate: _date, historyCount: _count, ...rest } = filter.toJson();
  return JSON.stringify({ ...rest, jid: (jid as string | undefined)?.trim().toLowerCase() });
}

/** Searches and stretches of time are seldom wanted twice. */
function isCacheable({ searchTerm, callsFilter }: TimelineQuickFilter): boolean {
  const { callJournalReference, callJournalReferenceCategory } = callsFilter ?? {};
  return (
    !searchTerm?.trim() && !callJournalReference && !callJournalReferenceCategory && !callsFilter?.hasTime
  );
}

/** Keeps the newest part of each timeline as it was when it was last complete, so that it can be seen at once. */
export class TimelineCacheService {
  private readonly pending = new Map<string, { result: TimelineCacheResult; stop: Remover }>();

  constructor(
    private readonly database: TimelineStore,
    private readonly clock: Clock,
  ) {}

  storeTimeline(filter: TimelineQuickFilter, result: TimelineCacheResult): void {
    if (!isCacheable(filter)) return;
    const key = filterKey(filter);
    const waiting = this.pending.get(key);
    if (waiting) waiting.result = result;
    else this.pending.set(key, { result, stop: this.clock.after(writeDelayMsecs, () => this.write(key)) });
  }

  async fetchTimeline(filter: TimelineQuickFilter): Promise<TimelineCacheResult | undefined> {
    if (!isCacheable(filter)) return undefined;
    const stored = (await this.database.get(filterKey(filter))) as Stored | undefined;
    if (!stored) return undefined;
    return {
      cacheResult: true,
      loading: false,
      haveMore: stored.haveMore,
      waitingForFirstServerResponse: false,
      values: createContainers(stored.entries.flatMap((json) => entryFromJson(json) ?? [])),
      capacityLimitReached: new Set(),
    };
  }

  destroy(): void {
    for (const { stop } of this.pending.values()) stop();
  }

  private write(key: string): void {
    const { result } = this.pending.get(key)!;
    this.pending.delete(key);
    const entries = newestEntries(result.values);
    const haveMore = result.haveMore || entries.length === keptEntries;
    // Through its text, as the records of messages are no plain data.
    const stored: Stored = JSON.parse(
      JSON.stringify({ haveMore, entries: entries.map((it) => it.toJson()) }),
    );
    this.database.put(key, stored).catch((error) => log.reason('Cannot store timeline to cache', error)());
  }
}

function newestEntries(containers: readonly TimelineContainer[]) {
  const newest = containers.toReversed().flatMap(({ groups }) => groups.toReversed());
  const entries = newest.flatMap((group) => group.entries.toReversed());
  return entries.slice(0, keptEntries).reverse();
}
