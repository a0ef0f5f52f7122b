import type { Clock } from '../../../foundation/clock';
import type { ISettableDataEvent, Remover } from '../../../foundation/contract/events';
import { JidHelper } from '../../../foundation/contract/jids';
import { getLogger } from '../../../foundation/contract/logging';
import type { ChatService } from '../../chat/contract/chat';
import type { ChatMessageData } from '../../chat/contract/chat-message';

import { defaultVcardTimeout, type VcardService } from '../../people/contract/vcards';
import type { SettingsStoreService, StoredSetting } from '../../settings/contract/settings-store';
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
  readonly clock: Clock;
  readonly cards?: VcardService;
  readonly chat?: ChatService;
}

export class TimelineServiceImpl extends TimelineService {
  readonly ownTimelineOwnCallsActive: ISettableDataEvent<boolean>;
  readonly groupTimelineShowJoinLeaveMessagesActive: ISettableDataEvent<boolean>;

  private readonly subscriptions = new Map<number, CombinedTimelineSubscription>();
  private lastId = 0;
  private changed = new Set<ChatMessageData>();
  private allChanged = false;
  private stopUpdate?: Remover;
  private readonly settings: readonly StoredSetting<boolean>[];
  private readonly removers: readonly Remover[];

  constructor(private readonly surroundings: TimelineSurroundings) {
    super();
    const { store, chat } = surroundings;
    const setting = (key: string) =>
      store.dataEvent<boolean>({ key, storeLocation: 'Server', defaultValue: false });
    const ownCalls = setting('ownTimelineOwnCalls');
    const joinLeave = setting('groupTimelineShowJoinLeaveMessages');
    this.ownTimelineOwnCallsActive = ownCalls;
    this.groupTimelineShowJoinLeaveMessagesActive = joinLeave;
    this.settings = [ownCalls, joinLeave];
    this.removers = chat
      ? [
          chat.onNewChatMessages.on(({ message }) => this.triggerMsgUpdate(message)),
          chat.onCopiedChatMessages.on((message) => this.triggerMsgUpdate(message)),
          chat.onChatMessageUpdated.on(() => this.triggerUpdateAll()),
          chat.onDeletedChatMessage.on(() => this.triggerUpdateAll()),
          chat.incomingInvites.on(() => this.triggerUpdateAll()),
        ]
      : [];
  }

  destroy(): void {
    for (const remove of this.removers) remove();
    for (const setting of this.settings) setting.destroy();
    for (const subscription of [...this.subscriptions.values()]) subscription.unsubscribe();
    this.stopUpdate?.();
  }

  subscription(filter: TimelineQuickFilter): TimelineSubscription {
    const { sources, cache, cards } = this.surroundings;
    const id = ++this.lastId;
    const completed = completeFromCache(filter, cards);
    const end = () => this.subscriptions.delete(id);
    const subscription = new CombinedTimelineSubscription(id, completed, sources, cache, end);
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

  triggerMsgUpdate(message: ChatMessageData): void {
    this.changed.add(message);
    this.scheduleUpdate();
  }

  triggerUpdateAll(): void {
    this.allChanged = true;
    this.scheduleUpdate();
  }

  private async complete(subscription: CombinedTimelineSubscription): Promise<void> {
    const { cards } = this.surroundings;
    const { filter } = subscription;
    if (!cards || !isIncomplete(filter)) return;
    try {
      const card = await cards.getVcard(defaultVcardTimeout, filter.personId, filter.jid);
      const completed = withCard(subscription.filter, card);
      if (!subscription.closed && completed !== subscription.filter) subscription.request(completed);
    } catch (error) {
      log.reason('No business card for a timeline', error)();
    }
  }

  /** What changes in one turn becomes one update. */
  private scheduleUpdate(): void {
    this.stopUpdate ??= this.surroundings.clock.after(1, () => {
      const { changed, allChanged } = this;
      this.stopUpdate = undefined;
      this.changed = new Set();
      this.allChanged = false;
      for (const subscription of this.subscriptions.values()) {
        const concerned =
          allChanged || [...changed].some((message) => concerns(message, subscription.filter));
        if (concerned) void subscription.triggerUpdateSubscription();
      }
    });
  }
}

function concerns(
  { groupChat, sourceJid, targetJid }: ChatMessageData,
  { own, jid, groupChat: room }: TimelineQuickFilter,
): boolean {
  if (own) return true;
  return (
    groupChat === room && (JidHelper.bareJidEquals(jid, targetJid) || JidHelper.bareJidEquals(jid, sourceJid))
  );
}
