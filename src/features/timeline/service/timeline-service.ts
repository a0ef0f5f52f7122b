import type { HistoryCall } from '#api/messages/call-history';
import { VcardService } from '#features/people/contract/vcards';
import { getLogger } from '#foundation/contract/logging';
import type { SettingsStoreService, StoredSetting } from '#ui/frame/contract/settings-store';
import type { TimelineEntryService } from '../contract/sources';
import { TimelineService, type TimelineSubscription } from '../contract/timeline';
import type { TimelineQuickFilter } from '../filter/quick-filter';
import type { TimelineCacheService } from './cache';
import { CombinedTimelineSubscription } from './combined-subscription';
import { completeFromCache, isIncomplete, withCard } from './complete-filter';

const log = getLogger('TimelineService');

export interface TimelineSurroundings {
  /** Entries of the same time stand in the order of their sources. */
  readonly sources: readonly TimelineEntryService[];
  readonly cache: TimelineCacheService;
  readonly store: SettingsStoreService;
  readonly cards?: VcardService;
  readonly hasOpenNote?: (call: HistoryCall) => boolean;
}

export class TimelineServiceImpl extends TimelineService {
  readonly ownTimelineOwnCallsActive;
  readonly groupTimelineShowJoinLeaveMessagesActive;
  readonly shortCallParticipantsInTimeline;
  readonly alwaysShowTargetRouteInPersonalCallHistory;

  private readonly subscriptions = new Map<number, CombinedTimelineSubscription>();
  private lastId = 0;
  private readonly settings: StoredSetting<boolean>[] = [];

  constructor(private readonly surroundings: TimelineSurroundings) {
    super();
    const { store } = surroundings;
    const setting = (key: string, defaultValue = false) => {
      const stored = store.dataEvent<boolean>({ key, storeLocation: 'Server', defaultValue });
      this.settings.push(stored);
      return stored;
    };
    this.ownTimelineOwnCallsActive = setting('ownTimelineOwnCalls');
    this.groupTimelineShowJoinLeaveMessagesActive = setting('groupTimelineShowJoinLeaveMessages');
    this.shortCallParticipantsInTimeline = setting('shortCallParticipantsInTimeline', true);
    this.alwaysShowTargetRouteInPersonalCallHistory = setting('alwaysShowTargetRouteInPersonalCallHistory');
  }

  destroy(): void {
    for (const setting of this.settings) setting.destroy();
    for (const subscription of [...this.subscriptions.values()]) subscription.unsubscribe();
  }

  subscription(filter: TimelineQuickFilter): TimelineSubscription {
    const { sources, cache, cards, hasOpenNote } = this.surroundings;
    const id = ++this.lastId;
    const completed = completeFromCache(filter, cards);
    const end = () => this.subscriptions.delete(id);
    const subscription = new CombinedTimelineSubscription(id, completed, sources, cache, end, hasOpenNote);
    this.subscriptions.set(id, subscription);
    subscription.request(completed);
    void this.complete(subscription);
    return subscription;
  }

  updateSubscription(subscription: TimelineSubscription, filter: TimelineQuickFilter): void {
    (subscription as CombinedTimelineSubscription).request(
      completeFromCache(filter, this.surroundings.cards),
    );
  }

  private async complete(subscription: CombinedTimelineSubscription): Promise<void> {
    const { cards } = this.surroundings;
    const { filter } = subscription;
    if (!cards || !isIncomplete(filter)) return;
    try {
      const card = await cards.getVcard(VcardService.DEFAULT_TIMEOUT_MSECS, filter.personId, filter.jid);
      const completed = withCard(subscription.filter, card);
      if (!subscription.closed && completed !== subscription.filter) subscription.request(completed);
    } catch (error) {
      log.reason('No business card for a timeline', error)();
    }
  }
}
