import { ReplaySubject } from 'rxjs';
import { getLogger } from '#foundation/contract/logging';
import type {
  SourceState,
  TimelineEntryService,
  TimelineEntrySubscription,
  TimelineReceiver,
} from '../contract/sources';
import type { TimelineCacheResult, TimelineSubscription } from '../contract/timeline';
import type { TimelineQuickFilter } from '../filter/quick-filter';
import type { TimelineCacheService } from './cache';
import { createContainers } from './containers';
import { loadContentSorted } from './merge-sources';
import { mergeSimilarCalls } from './similar-calls';

const log = getLogger('TimelineService');

const nothingYet: SourceState = {
  loading: false,
  haveMore: false,
  waitingForFirstServerResponse: true,
  bundles: [],
};

interface Source {
  readonly service: TimelineEntryService;
  subscription?: TimelineEntrySubscription;
  state: SourceState;
}

/** One timeline: made of what several sources tell, and of what the cache knows until they have told it. */
export class CombinedTimelineSubscription implements TimelineSubscription, TimelineReceiver {
  closed = false;
  readonly results = new ReplaySubject<TimelineCacheResult>(1);
  private readonly sources: readonly Source[];
  private values: TimelineCacheResult['values'] = [];
  private current: TimelineQuickFilter;
  private fromServer = false;
  private fromCache = false;
  /** The sources are asked one after the other; what they answer becomes one change. */
  private updating = false;

  constructor(
    readonly subscriptionId: number,
    filter: TimelineQuickFilter,
    services: readonly TimelineEntryService[],
    private readonly cache: TimelineCacheService,
    private readonly onEnd: () => void,
  ) {
    this.current = filter;
    this.sources = services.map((service) => ({ service, state: nothingYet }));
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

  /** Asks the sources for what the filter wants. */
  request(filter: TimelineQuickFilter): void {
    if (!this.current.similar(filter)) {
      this.fromServer = false;
      this.fromCache = false;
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
    source.state = state;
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
    const states = enabled.map(({ state }) => state);
    const loading = states.some((state) => state.loading);
    const waiting = !states.length || states.some((state) => state.waitingForFirstServerResponse);
    if (!loading && !waiting) this.values = this.createTimeline(states);
    const full = this.sources.filter(({ subscription }) => subscription?.capacityLimitReached);
    this.triggerNext({
      cacheResult: false,
      loading,
      haveMore: states.some(({ haveMore }) => haveMore),
      waitingForFirstServerResponse: waiting,
      values: this.values,
      capacityLimitReached: new Set(full.map(({ service }) => service.serviceId)),
    });
  }

  private createTimeline(states: readonly SourceState[]) {
    // A source may tell more than its part, such as the text that a file was sent with.
    const entries = loadContentSorted(states).filter((entry) => this.current.visibleByType(entry));
    return createContainers(this.current.mergeSimilarCalls ? mergeSimilarCalls(entries) : entries);
  }

  private triggerNext(result: TimelineCacheResult): void {
    if (!result.loading && !result.waitingForFirstServerResponse) {
      this.fromServer = true;
      this.cache.storeTimeline(this.current, result);
    }
    // Until the server has told everything, what was known stays on the screen.
    else if (this.fromCache && !this.fromServer) return;
    this.results.next(result);
  }

  private async fetchCache(): Promise<void> {
    if (this.fromServer) return;
    const filter = this.current;
    try {
      const cached = await this.cache.fetchTimeline(filter);
      if (!cached || this.fromServer || this.closed || filter !== this.current) return;
      this.fromCache = true;
      this.results.next({
        ...cached,
        cacheResult: true,
        loading: false,
        waitingForFirstServerResponse: false,
      });
    } catch (error) {
      log.reason('Cannot load from cache', error)();
    }
  }
}

function isSame(a: SourceState, b: SourceState): boolean {
  return (
    a.loading === b.loading &&
    a.haveMore === b.haveMore &&
    a.waitingForFirstServerResponse === b.waitingForFirstServerResponse &&
    a.bundles.length === b.bundles.length &&
    a.bundles.every((bundle, index) => bundle === b.bundles[index])
  );
}
