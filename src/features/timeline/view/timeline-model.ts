import { computed, DestroyRef, effect, Injectable, inject, signal, untracked } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { TranslateService } from '#foundation/contract/texts';
import { AppRef } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';
import { injectSetting } from '#ui/frame/contract/settings-store';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import type { TimelineSettings } from '../contract/open';
import { myCallsTimelineNewTopOldBottom } from '../contract/reading-direction';
import type { SourceProgress } from '../contract/sources';
import { type TimelineCacheResult, TimelineService, type TimelineSubscription } from '../contract/timeline';
import { QUICK_FILTER_CALLS, type TimelineQuickFilter } from '../filter/quick-filter';
import { hidesSomething, usualCallsOf } from '../filter/usual-calls';
import { createTimelineSettings, filterOf } from '../service/timeline-settings';
import { createExample } from './example';

const pageSize = 50;

/** What one timeline shows: its filter, and what the service has found for it. */
@Injectable()
export class TimelineModel {
  private readonly app = inject<AppRef<TimelineSettings>>(AppRef);
  private readonly service = inject(TimelineService);
  private readonly user = dataEventToSignal(inject(LoginService).user);
  private readonly rightsService = inject(RightsService);
  private readonly rights = dataEventToSignal(this.rightsService.onRights);
  private readonly newestCallsFirst = dataEventToSignal(injectSetting(myCallsTimelineNewTopOldBottom));

  readonly settings = this.app.appSettings.asReadonly();
  /** Its search term lives in the search field of the app, and nowhere else. */
  private readonly current = signal(filterOf(untracked(this.settings)));
  private readonly searchTerm = computed(() => this.app.searchTerm().trim() || undefined);
  readonly filter = computed(() => this.current().with({ searchTerm: this.searchTerm() }));
  readonly result = signal<TimelineCacheResult | undefined>(undefined);

  readonly type = computed(() => this.settings().timelineType);
  readonly mayChat = computed(() => !!this.user()?.userChatId && !!this.rights()?.has('XmppSend'));
  /** Whoever can't write has no chat, and reads from the top like everywhere else. */
  readonly newestFirst = computed(
    () =>
      this.type() === 'Calls' ||
      !this.mayChat() ||
      (this.newestCallsFirst() && this.filter().showsOnly(QUICK_FILTER_CALLS)),
  );
  readonly hidesSomething = computed(() => hidesSomething(this.filter(), this.type() === 'Calls'));
  readonly loading = computed(() => this.result()?.loading ?? true);
  readonly waiting = computed(() => this.result()?.waitingForFirstServerResponse ?? true);
  readonly haveMore = computed(() => !!this.result()?.haveMore);
  private readonly sources = computed(() => [...(this.result()?.sources ?? [])]);
  /** The sources whose part of the timeline is missing, at least for now. */
  readonly failed = this.sourcesThat(({ failed }) => failed);
  readonly late = this.sourcesThat((source) => source.waitingForFirstServerResponse);
  /** Nobody waits for a source that has not said anything yet, nor asks one over and over that refuses. */
  readonly canLoadMore = computed(() => {
    const states = this.sources().map(([, state]) => state);
    const isReading = states.some((state) => state.loading && !state.waitingForFirstServerResponse);
    return !isReading && states.some(({ haveMore, loading, failed }) => haveMore && !loading && !failed);
  });

  constructor() {
    const { searchTerm } = untracked(this.current);
    if (searchTerm) this.search(searchTerm);
    if (this.app.appId.startsWith('tour')) {
      this.result.set(createExample(inject(TranslateService)));
      return;
    }
    let subscription: TimelineSubscription | undefined;
    inject(DestroyRef).onDestroy(() => subscription?.unsubscribe());
    effect(() => {
      const filter = this.filter();
      untracked(() => {
        if (subscription) return this.service.updateSubscription(subscription, filter);
        subscription = this.service.subscription(filter);
        subscription.results.subscribe((result) => this.result.set(result));
      });
    });
    effect(() => {
      const { filter } = createTimelineSettings(this.type(), this.filter());
      untracked(() => {
        if (JSON.stringify(filter) === JSON.stringify(this.settings().filter)) return;
        this.app.appSettings.update((settings) => ({ ...settings, filter }));
      });
    });
  }

  private sourcesThat(match: (source: SourceProgress) => boolean) {
    const matching = () => this.sources().flatMap(([id, source]) => (match(source) ? [id] : []));
    return computed(matching, { equal: (a, b) => a.join() === b.join() });
  }

  setFilter(filter: TimelineQuickFilter): void {
    this.current.set(filter);
    if (filter.searchTerm !== this.searchTerm()) this.search(filter.searchTerm);
  }

  /** Fills the search field, so that nothing is hidden without a sign. */
  private search(term = ''): void {
    this.app.searchTerm.set(term);
    this.app.searchActive.set(!!term);
  }

  /** All kinds of entries and the usual calls, among which a search goes on. */
  showEverything(): void {
    const filter = this.filter();
    const allKinds = this.type() === 'Calls' ? filter : filter.activateAll();
    this.setFilter(allKinds.with({ callsFilter: usualCallsOf(filter, this.rightsService) }));
    this.rememberName(undefined);
  }

  /** Whoever writes below found entries or calls sees what they have written. */
  showMessages(): void {
    this.search();
    if (!this.filter().chatMessages) this.setFilter(this.filter().activateAll());
  }

  /** Asks those again that have refused. */
  retry(): void {
    this.current.update((filter) => filter.with({}));
  }

  rememberName(namedFilterName: string | undefined): void {
    this.app.appSettings.update((settings) => ({ ...settings, namedFilterName }));
  }

  rememberRoomLeft(chatRoomLeft: boolean, deletedRoom?: string): void {
    const known = untracked(this.settings);
    if (!!known.chatRoomLeft === chatRoomLeft && known.deletedRoom === deletedRoom) return;
    this.app.appSettings.update((settings) => ({ ...settings, chatRoomLeft, deletedRoom }));
  }

  loadMore(): void {
    if (!this.canLoadMore()) return;
    this.current.update((filter) => filter.with({ historyCount: filter.historyCount + pageSize }));
  }

  /** False when there will not be more than there is. */
  loadAtLeast(count: number): boolean {
    if (this.loading()) return true;
    if (!this.haveMore() || !(count > this.filter().historyCount)) return false;
    this.current.update((filter) => filter.with({ historyCount: count }));
    return true;
  }
}
