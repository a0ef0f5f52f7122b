import type { Clock } from '#foundation/clock';
import { getLogger } from '#foundation/contract/logging';
import type { UserIndexedDb } from '#foundation/storage/indexed-db';
import type { EntryBundle, SourceContent } from '../contract/sources';
import type { EntryJson } from '../entries/entry';
import { entryFromJson } from '../entries/from-json';
import type { TimelineQuickFilter } from '../filter/quick-filter';
import { dateOf } from './merge-sources';

const log = getLogger('TimelineCacheService');

export type TimelineStore = Pick<UserIndexedDb, 'put' | 'get'>;

/** What all sources have told of a timeline, by their ids. */
export type TimelineContent = ReadonlyMap<string, SourceContent>;

/** Messages come in bursts, and each of them would write the whole timeline. */
const writeDelayMsecs = 2000;
/** Of each source; more than a window shows at first. */
const keptBundles = 100;

interface Stored {
  readonly sources: Readonly<
    Record<string, { readonly haveMore: boolean; readonly bundles: readonly (readonly EntryJson[])[] }>
  >;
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
  private readonly waiting = new Map<string, TimelineContent>();

  constructor(
    private readonly database: TimelineStore,
    private readonly clock: Clock,
  ) {}

  storeTimeline(filter: TimelineQuickFilter, content: TimelineContent): void {
    if (!isCacheable(filter)) return;
    const key = filterKey(filter);
    if (!this.waiting.has(key)) this.clock.after(writeDelayMsecs, () => this.write(key));
    this.waiting.set(key, content);
  }

  async fetchTimeline(filter: TimelineQuickFilter): Promise<TimelineContent | undefined> {
    if (!isCacheable(filter)) return undefined;
    const { sources } = ((await this.database.get(filterKey(filter))) ?? {}) as Partial<Stored>;
    if (!sources) return undefined;
    const read = (bundle: readonly EntryJson[]) => bundle.flatMap((json) => entryFromJson(json) ?? []);
    return new Map(
      Object.entries(sources).map(([id, { haveMore, bundles }]) => [
        id,
        { haveMore, bundles: bundles.map(read) },
      ]),
    );
  }

  private write(key: string): void {
    const content = [...(this.waiting.get(key) ?? [])];
    this.waiting.delete(key);
    const sources = content.map(([id, { haveMore, bundles }]) => {
      const newest = newestOf(bundles);
      const kept = newest.map((bundle) => bundle.map((entry) => entry.toJson()));
      return [id, { haveMore: haveMore || newest.length < bundles.length, bundles: kept }];
    });
    // Through its text, as the records of messages are no plain data.
    const text = JSON.stringify({ sources: Object.fromEntries(sources) }, withoutPasswords);
    const stored: Stored = JSON.parse(text);
    this.database.put(key, stored).catch((error) => log.reason('Cannot store timeline to cache', error)());
  }
}

const newestOf = (bundles: readonly EntryBundle[]) =>
  bundles.toSorted((a, b) => dateOf(b) - dateOf(a)).slice(0, keptBundles);

/** Invitations carry those of their rooms, which nobody should find on this device. */
const withoutPasswords = (name: string, value: unknown) => (name === 'password' ? undefined : value);
