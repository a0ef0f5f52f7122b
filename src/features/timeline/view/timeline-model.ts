import { computed, DestroyRef, effect, Injectable, inject, signal, untracked } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { TranslateService } from '#foundation/contract/texts';
import { AppRef } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';
import { SettingsStoreService } from '#ui/frame/contract/settings-store';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import type { TimelineSettings } from '../contract/open';
import { myCallsTimelineNewTopOldBottom } from '../contract/reading-direction';
import { type TimelineCacheResult, TimelineService, type TimelineSubscription } from '../contract/timeline';
import { QUICK_FILTER_CALLS, type TimelineQuickFilter } from '../filter/quick-filter';
import { createTimelineSettings, filterOf } from '../service/timeline-settings';
import { createExample } from './example';

const pageSize = 50;

/** What one timeline shows: its filter, and what the service has found for it. */
@Injectable()
export class TimelineModel {
  private readonly app = inject<AppRef<TimelineSettings>>(AppRef);
  private readonly service = inject(TimelineService);
  private readonly user = dataEventToSignal(inject(LoginService).user);
  private readonly rights = dataEventToSignal(inject(RightsService).onRights);
  private readonly direction = inject(SettingsStoreService, { optional: true })?.dataEvent(
    myCallsTimelineNewTopOldBottom,
  );
  private readonly newestCallsFirst = this.direction && dataEventToSignal(this.direction);

  readonly settings = this.app.appSettings.asReadonly();
  private readonly current = signal(filterOf(untracked(this.settings)));
  readonly filter = this.current.asReadonly();
  readonly result = signal<TimelineCacheResult | undefined>(undefined);

  readonly type = computed(() => this.settings().timelineType);
  readonly mayChat = computed(() => !!this.user()?.userChatId && !!this.rights()?.has('XmppSend'));
  /** Whoever can't write has no chat, and reads from the top like everywhere else. */
  readonly newestFirst = computed(
    () =>
      this.type() === 'Calls' ||
      !this.mayChat() ||
      (!!this.newestCallsFirst?.() && this.filter().showsOnly(QUICK_FILTER_CALLS)),
  );
  readonly loading = computed(() => this.result()?.loading ?? true);
  readonly waiting = computed(() => this.result()?.waitingForFirstServerResponse ?? true);
  readonly haveMore = computed(() => !!this.result()?.haveMore);

  constructor() {
    if (this.app.appId.startsWith('tour')) {
      this.result.set(createExample(inject(TranslateService)));
      return;
    }
    let subscription: TimelineSubscription | undefined;
    const ends = inject(DestroyRef);
    ends.onDestroy(() => subscription?.unsubscribe());
    ends.onDestroy(() => this.direction?.destroy());
    effect(() => {
      const filter = this.filter();
      untracked(() => {
        if (subscription) return this.service.updateSubscription(subscription, filter);
        subscription = this.service.subscription(filter);
        subscription.results.subscribe((result) => this.result.set(result));
      });
    });
    effect(() => {
      const searchTerm = this.app.searchTerm().trim() || undefined;
      if (searchTerm !== untracked(this.filter).searchTerm) {
        untracked(() => this.setFilter(this.filter().with({ searchTerm })));
      }
    });
  }

  setFilter(filter: TimelineQuickFilter): void {
    this.current.set(filter);
    this.app.appSettings.update((settings) => ({
      ...settings,
      ...createTimelineSettings(settings.timelineType, filter.with({ searchTerm: undefined })),
    }));
  }

  /** Whoever writes below found entries or calls sees what they have written. */
  showMessages(): void {
    this.app.searchTerm.set('');
    this.app.searchActive.set(false);
    if (!this.filter().chatMessages) this.setFilter(this.filter().activateAll());
  }

  rememberName(namedFilterName: string | undefined): void {
    this.app.appSettings.update((settings) => ({ ...settings, namedFilterName }));
  }

  rememberRoomLeft(chatRoomLeft: boolean): void {
    if (!!untracked(this.settings).chatRoomLeft === chatRoomLeft) return;
    this.app.appSettings.update((settings) => ({ ...settings, chatRoomLeft }));
  }

  loadMore(): void {
    if (this.loading() || !this.haveMore()) return;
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
