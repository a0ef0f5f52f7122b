import { type Observable, Subscription } from 'rxjs';
import { askAgain } from '#api/contract/api-client';
import type { Message } from '#api/contract/messages';
import { getLogger } from '#foundation/contract/logging';
import type { EntryBundle, TimelineEntrySubscription, TimelineReceiver } from '../contract/sources';
import type { TimelineQuickFilter } from '../filter/quick-filter';

/** Nobody reads further back; from here on, a search finds more than scrolling. */
const maxHistoryCount = 1100;
const usualPage = 50;

export interface Page {
  readonly firstResult: number;
  readonly maxResults: number;
}

export interface HistoryAnswer<T> {
  readonly haveMore?: boolean;
  readonly full?: readonly T[];
  readonly updated?: readonly T[];
  readonly removed?: readonly (number | undefined)[];
}

/** The records to which the user is writing a note. */
export interface OpenNotes<T> {
  has(record: T): boolean;
  /** One was opened, saved or dropped. */
  readonly changes: Observable<unknown>;
}

/** What the histories of calls and of faxes don't have in common. */
export interface HistoryKind<T, Conditions extends Message> {
  readonly serviceId: string;
  isEnabled(filter: TimelineQuickFilter): boolean;
  /** Everything but the page; other conditions begin a new history. */
  conditionsOf(filter: TimelineQuickFilter): Conditions;
  /** Later pages leave out what is newer than `known`, or they would move on. */
  observe(conditions: Conditions, page: Page): Observable<HistoryAnswer<T>>;
  query(conditions: Conditions, page: Page, known: readonly T[]): Promise<HistoryAnswer<T>>;
  idOf(record: T): number;
  /** Pages are in this order, the latest first. */
  timeOf(record: T, conditions: Conditions): number;
  isVisible(record: T, filter: TimelineQuickFilter): boolean;
  toBundle(record: T, conditions: Conditions): EntryBundle;
  /** Where notes can be written. */
  readonly notes?: OpenNotes<T>;
  /** The record as it is now, wherever it belongs; nothing when it was deleted. */
  readAgain?(record: T, conditions: Conditions): Promise<T | undefined>;
}

const longestSearch = 1000;

export const searchQueryOf = ({ searchTerm }: TimelineQuickFilter): string | undefined =>
  searchTerm?.trim().slice(0, longestSearch) || undefined;

const log = getLogger('TimelineHistory');

/** Reads a history page by page. The first page stays subscribed and tells what is new, different or gone. */
export class PagedHistory<T extends object, Conditions extends Message> implements TimelineEntrySubscription {
  private conditions?: Conditions;
  private records: readonly T[] = [];
  /** What was known before the connection was lost; shown until as much has been read again. */
  private before?: readonly T[];
  /** Also what the server has taken out of the list while the user writes a note there: that goes on until its end. */
  private shown: readonly T[] = [];
  private readonly followed = new WeakSet<T>();
  private wanted = 0;
  /** How far the server was asked; deleted records leave fewer. */
  private asked = 0;
  private haveMore = false;
  private answered = false;
  private loading = false;
  private failed = false;
  private firstPage?: Subscription;
  private readonly notes = new Subscription();
  private bundles = new WeakMap<T, EntryBundle>();

  constructor(
    private readonly kind: HistoryKind<T, Conditions>,
    private readonly timeline: TimelineReceiver,
  ) {
    this.notes.add(kind.notes?.changes.subscribe(() => this.sendStatus()));
  }

  get capacityLimitReached(): boolean {
    return this.records.length >= maxHistoryCount;
  }

  private get wantsMore(): boolean {
    return this.haveMore && this.wanted > this.asked;
  }

  isEnabled(filter: TimelineQuickFilter): boolean {
    return this.kind.isEnabled(filter);
  }

  request(filter: TimelineQuickFilter): void {
    if (!this.isEnabled(filter)) return;
    const conditions = this.kind.conditionsOf(filter);
    this.wanted = filter.historyCount;
    const isMissing = this.failed && !this.records.length;
    if (this.conditions?.equals(conditions) && !isMissing) {
      // Other kinds may be shown of what is there.
      this.sendStatus();
      void this.loadMore();
    } else this.start(conditions);
  }

  onDestroy(): void {
    this.notes.unsubscribe();
    this.firstPage?.unsubscribe();
    this.conditions = undefined;
  }

  private start(conditions: Conditions): void {
    this.firstPage?.unsubscribe();
    this.conditions = conditions;
    this.records = [];
    this.shown = [];
    this.before = undefined;
    this.bundles = new WeakMap();
    this.haveMore = false;
    this.answered = false;
    this.asked = this.wanted || usualPage;
    this.begin();
    const page = { firstResult: 0, maxResults: this.asked };
    this.firstPage = this.kind
      .observe(conditions, page)
      // With calls on the screen, it is enough that news come again in a while.
      .pipe(askAgain((error) => this.fail(error, !this.records.length)))
      .subscribe((answer) => this.takeFirstPage(answer, page));
  }

  private takeFirstPage(answer: HistoryAnswer<T>, { maxResults }: Page): void {
    if (answer.updated?.length || answer.removed?.length) {
      this.store(answer, answer.updated?.filter(this.isWithinPages));
      this.sendStatus();
      return;
    }
    // After a lost connection, nobody knows what was deleted meanwhile: the history begins anew.
    this.before = this.records;
    this.records = [];
    this.asked = maxResults;
    this.finish(answer);
  }

  private async loadMore(): Promise<void> {
    const { conditions } = this;
    if (!conditions || this.loading || !this.wantsMore) return;
    const page = { firstResult: this.records.length, maxResults: this.wanted - this.asked };
    this.asked = this.wanted;
    this.begin();
    try {
      const answer = await this.kind.query(conditions, page, this.records);
      if (this.conditions === conditions) this.finish(answer);
    } catch (error) {
      if (this.conditions !== conditions) return;
      this.asked -= page.maxResults;
      this.fail(error);
    }
  }

  /** Older ones come with their page; counted among those that are there, they would take the place of others. */
  private readonly isWithinPages = (record: T): boolean => {
    const { conditions, kind, records } = this;
    if (!conditions || !this.haveMore || records.some((known) => kind.idOf(known) === kind.idOf(record)))
      return true;
    const oldest = Math.min(...records.map((known) => kind.timeOf(known, conditions)));
    return kind.timeOf(record, conditions) >= oldest;
  };

  private begin(): void {
    this.loading = true;
    this.failed = false;
    this.sendStatus();
  }

  private finish(answer: HistoryAnswer<T>): void {
    this.store(answer, answer.full);
    this.haveMore = !!answer.haveMore && !this.capacityLimitReached;
    this.loading = false;
    this.failed = false;
    this.answered = true;
    if (this.wantsMore) {
      void this.loadMore();
      return;
    }
    this.before = undefined;
    this.sendStatus();
  }

  /** What was known stays on the screen; the next scroll asks again. */
  private fail(error: unknown, failed = true): void {
    log.reason(`Reading the history of ${this.kind.serviceId}`, error)();
    this.before = undefined;
    this.loading = false;
    this.failed = failed;
    this.answered = true;
    this.sendStatus();
  }

  private store({ removed = [] }: HistoryAnswer<T>, changed: readonly T[] = []): void {
    const gone = new Set([...removed, ...changed.map(this.kind.idOf)]);
    this.records = [...changed, ...this.records.filter((record) => !gone.has(this.kind.idOf(record)))];
  }

  private sendStatus(): void {
    const { conditions, kind, records, before = records } = this;
    if (!conditions) return;
    const known = new Set(before.map(kind.idOf));
    const left = this.shown.filter((record) => !known.has(kind.idOf(record)) && kind.notes?.has(record));
    this.shown = [...before, ...left];
    for (const record of left) void this.follow(record, conditions);
    const { filter } = this.timeline;
    this.timeline.data(kind.serviceId, {
      loading: this.loading,
      haveMore: this.haveMore,
      waitingForFirstServerResponse: !this.answered,
      failed: this.failed,
      bundles: this.shown.filter((record) => kind.isVisible(record, filter)).map((it) => this.bundleOf(it)),
    });
  }

  /** Whoever writes there learns what has become of it. */
  private async follow(record: T, conditions: Conditions): Promise<void> {
    if (this.followed.has(record)) return;
    this.followed.add(record);
    try {
      const latest = await this.kind.readAgain?.(record, conditions);
      if (latest) this.followed.add(latest);
      this.shown = this.shown.flatMap((one) => (one === record ? (latest ?? []) : one));
      this.sendStatus();
    } catch (error) {
      log.reason('Reading a record again', error)();
    }
  }

  private bundleOf(record: T): EntryBundle {
    const known = this.bundles.get(record);
    if (known) return known;
    const bundle = this.kind.toBundle(record, this.conditions!);
    this.bundles.set(record, bundle);
    return bundle;
  }
}
