import { ReplaySubject } from 'rxjs';
import type { HistoryCall } from '#api/messages/call-history';
import { EqualityHelper } from '#foundation/contract/equality';
import { getLogger } from '#foundation/contract/logging';
import type {
  EntryBundle,
  SourceContent,
  SourceState,
  TimelineEntryService,
  TimelineEntrySubscription,
  TimelineReceiver,
} from '../contract/sources';
import type { TimelineCacheResult, TimelineContainer, TimelineSubscription } from '../contract/timeline';
import { lastingKey } from '../entries/chat-entries';
import type { TimelineQuickFilter } from '../filter/quick-filter';
import type { TimelineCacheService, TimelineContent } from './cache';
import { createContainers } from './containers';
import { loadContentSorted } from './merge-sources';
import { mergeSimilarCalls } from './similar-calls';

const { primitiveArrayEquals } = EqualityHelper;
const log = getLogger('TimelineService');

const nothingYet: SourceState = {
  loading: false,
  haveMore: false,
  waitingForFirstServerResponse: true,
  failed: false,
  bundles: [],
};

interface Source {
  readonly service: TimelineEntryService;
  subscription?: TimelineEntrySubscription;
  state: SourceState;
  /** It has told its part of the present timeline. */
  answered: boolean;
}

/**
 * One timeline: made of what several sources tell. None of them waits for another one; until a source has answered, what
 * the cache knows of it stands in for it.
 */
export class CombinedTimelineSubscription implements TimelineSubscription, TimelineReceiver {
  closed = false;
  readonly results = new ReplaySubject<TimelineCacheResult>(1);
  private readonly sources: readonly Source[];
  private values: readonly TimelineContainer[] = [];
  /** What the values were made of; it often stays the same while sources load. */
  private madeOf: readonly unknown[] = [];
  private current: TimelineQuickFilter;
  private outdated = false;
  private cached?: TimelineContent;
  /** The sources are asked one after the other; what they answer becomes one change. */
  private updating = false;

  constructor(
    readonly subscriptionId: number,
    filter: TimelineQuickFilter,
    services: readonly TimelineEntryService[],
    private readonly cache: TimelineCacheService,
    private readonly onEnd: () => void,
    private readonly hasOpenNote?: (call: HistoryCall) => boolean,
  ) {
    this.current = filter;
    this.sources = services.map((service) => ({ service, state: nothingYet, answered: false }));
  }

  get filter(): TimelineQuickFilter {
    return this.current;
  }

  unsubscribe(): void {
    if (this.closed) return;
    this.closed = true;
    for (const { subscription } of this.sources) subscription?.onDestroy();
    this.onEnd();
    this.results.complete();
  }

  /** Asks the sources for what the filter wants, also those that have failed before. */
  request(filter: TimelineQuickFilter): void {
    if (!this.current.similar(filter)) {
      this.outdated = true;
      this.cached = undefined;
      // What a source knows belongs to the timeline before, until it says otherwise.
      for (const source of this.sources) {
        Object.assign(source, { answered: false, state: { ...source.state, loading: true, bundles: [] } });
      }
    }
    this.current = filter;
    void this.fetchCache();
    this.updating = true;
    for (const source of this.sources) this.start(source)?.request(filter);
    this.updating = false;
    this.refreshSubscription();
  }

  data(serviceId: string, state: SourceState): void {
    const source = this.sources.find(({ service }) => service.serviceId === serviceId);
    if (!source || isSame(source.state, state)) return;
    const { bundles } = source.state;
    source.state = primitiveArrayEquals(bundles, state.bundles) ? { ...state, bundles } : state;
    this.refreshSubscription();
  }

  private start(source: Source): TimelineEntrySubscription | undefined {
    if (this.closed || !source.service.relevantFor(this.current)) return undefined;
    source.subscription ??= source.service.subscribe(this);
    return source.subscription;
  }

  private refreshSubscription(): void {
    if (this.updating || this.closed) return;
    const enabled = this.sources.filter(({ subscription }) => subscription?.isEnabled(this.current));
    const isSettled = ({ state }: Source) => !state.loading && !state.waitingForFirstServerResponse;
    for (const source of enabled) source.answered ||= isSettled(source) && !source.state.failed;
    const states = enabled.map(({ state }) => state);
    const contents = enabled.map((source) => this.contentOf(source));
    const isTold = enabled.some((source) => source.answered || isSettled(source));
    const cacheResult = !!this.cached && !isTold;
    // What was on the screen stays there until something is known of the new timeline.
    if (!this.outdated || this.cached || isTold || !enabled.length) this.createTimeline(contents);
    const full = this.sources.filter(({ subscription }) => subscription?.capacityLimitReached);
    const isWaiting = !states.length || states.some((state) => state.waitingForFirstServerResponse);
    this.results.next({
      cacheResult,
      loading: !cacheResult && states.some(({ loading }) => loading),
      haveMore: (cacheResult ? contents : states).some(({ haveMore }) => haveMore),
      waitingForFirstServerResponse: !cacheResult && isWaiting,
      values: this.values,
      outdated: this.outdated,
      capacityLimitReached: new Set(full.map(({ service }) => service.serviceId)),
      sources: new Map(enabled.map(({ service, state }) => [service.serviceId, state])),
    });
    if (enabled.length && enabled.every((source) => source.answered && isSettled(source))) {
      const ids = enabled.map(({ service }) => service.serviceId);
      this.cache.storeTimeline(this.current, new Map(ids.map((id, index) => [id, contents[index]!])));
    }
  }

  /** What happens meanwhile, such as a message that has just been sent, is never held back. */
  private contentOf({ service, state, answered }: Source): SourceContent {
    // One that can't read on hides nothing of what the others know.
    if (answered) return { haveMore: state.haveMore && !state.failed, bundles: state.bundles };
    const { haveMore, bundles } = this.cached?.get(service.serviceId) ?? { haveMore: false, bundles: [] };
    const told = new Set(state.bundles.map(idOf));
    return { haveMore, bundles: [...bundles.filter((bundle) => !told.has(idOf(bundle))), ...state.bundles] };
  }

  private createTimeline(contents: readonly SourceContent[]): void {
    const madeOf = contents.flatMap(({ haveMore, bundles }) => [haveMore, bundles]);
    if (!this.outdated && primitiveArrayEquals(madeOf, this.madeOf)) return;
    this.outdated = false;
    this.madeOf = madeOf;
    // A source may tell more than its part, such as the text that a file was sent with.
    const entries = loadContentSorted(contents).filter((entry) => this.current.visibleByType(entry));
    this.values = createContainers(
      this.current.mergeSimilarCalls ? mergeSimilarCalls(entries, this.hasOpenNote) : entries,
    );
  }

  private async fetchCache(): Promise<void> {
    if (this.cached || this.sources.some(({ answered }) => answered)) return;
    const filter = this.current;
    try {
      const cached = await this.cache.fetchTimeline(filter);
      if (!cached || this.closed || !filter.similar(this.current)) return;
      this.cached = cached;
      this.refreshSubscription();
    } catch (error) {
      log.reason('Cannot load from cache', error)();
    }
  }
}

const idOf = ([first]: EntryBundle) => first && lastingKey(first);

const isSame = (a: SourceState, b: SourceState): boolean =>
  a.loading === b.loading &&
  a.haveMore === b.haveMore &&
  a.waitingForFirstServerResponse === b.waitingForFirstServerResponse &&
  a.failed === b.failed &&
  primitiveArrayEquals(a.bundles, b.bundles);
