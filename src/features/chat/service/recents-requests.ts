import { ChatRequestRecentsContent, ChatRequestRecentsResponseContent } from '#api/messages/chat-sending';
import { JidHelper } from '#foundation/contract/jids';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import type { ChatHistory, HistoryRequest } from '../contract/chat';
import type { ChatContext } from './context';

const log = getLogger('RecentsRequests');
const unreadHistoryCount = 50;
/** Nobody counts any further. */
const mostCounted = 100;
const retryMsecs = 15_000;

/** Asks for the last message of conversations, and then for everything that is unread in them. */
export class RecentsRequests {
  private running = 0;
  /** The subscription brings them first. */
  private awaited = false;
  private readonly rooms = new Set<string>();
  private readonly oneByOne = PromiseHelper.serialize();
  private readonly unreadRequested = new Set<string>();

  constructor(
    private readonly context: ChatContext,
    private readonly requestHistory: (request: HistoryRequest) => Promise<ChatHistory>,
  ) {}

  /** In a new session: messages may have been missed. */
  awaitFirst(): void {
    this.awaited = true;
    this.unreadRequested.clear();
    this.updateLoading();
  }

  received(recents: ChatRequestRecentsResponseContent): void {
    const { receivedMessages = [], sentMessages = [], roomMessages = [], last } = recents;
    this.context.remember([...receivedMessages, ...sentMessages, ...roomMessages]);
    if (last) this.awaited = false;
    this.updateLoading();
    this.requestUnreadMessagesIfNecessary();
  }

  /** For rooms that the user has entered; many at once, and never two requests at a time. */
  requestRoomRecents(jids: readonly string[]): void {
    for (const jid of jids) {
      this.rooms.add(jid);
      this.unreadRequested.delete(JidHelper.getBareJidLowerCase(jid));
    }
    void this.oneByOne.invoke(async () => {
      const requestJids = [...this.rooms];
      this.rooms.clear();
      if (requestJids.length) await this.performRecentQuery(requestJids);
    });
  }

  async performRecentQuery(requestJids: string[]): Promise<void> {
    this.running++;
    this.updateLoading();
    try {
      const [recents] = await this.context.queue.performQuery(ChatRequestRecentsContent.of({ requestJids }));
      if (recents instanceof ChatRequestRecentsResponseContent) this.received(recents);
      else log.w('Invalid response to requestRecents received')();
    } catch (error) {
      this.context.around.notifications.publishError(error, { key: 'chat.recents.failed' });
    } finally {
      this.running--;
      this.updateLoading();
    }
  }

  /** The last message alone doesn't tell how many there are. */
  requestUnreadMessagesIfNecessary(): void {
    const { unread, recents } = this.context;
    if (this.awaited || !unread.positionsKnown) return;
    const { room = [], receivedByJid = [] } = recents.onRecentMessages.value ?? {};
    for (const last of [room, receivedByJid]) {
      const isNews = (jid: string, date: number) =>
        date > unread.readUpTo(jid) && !this.unreadRequested.has(jid);
      const jids = [...last].flatMap(([jid, { date }]) => (isNews(jid, date) ? jid : []));
      if (jids.length) void this.requestUnread(jids, last === room);
    }
  }

  private async requestUnread(jids: readonly string[], groupChat: boolean): Promise<void> {
    const { unread, around } = this.context;
    for (const jid of jids) this.unreadRequested.add(jid);
    const ask = (jids: readonly string[], endCount: number) => {
      const afterDate = new Date(Math.min(...jids.map((jid) => unread.readUpTo(jid))));
      return this.requestHistory({ jids, groupChat, startCount: 0, endCount, afterDate });
    };
    try {
      const { haveMore } = await ask(jids, unreadHistoryCount);
      // A busy conversation has left no room for the others.
      if (haveMore) for (const jid of jids) await ask([jid], mostCounted);
    } catch (error) {
      log.reason('Unread messages', error)();
      for (const jid of jids) this.unreadRequested.delete(jid);
      around.clock.after(retryMsecs, () => this.requestUnreadMessagesIfNecessary());
    }
  }

  private updateLoading(): void {
    this.context.recents.setLoading(this.awaited || this.running > 0);
  }
}
