import { ChatRequestRecentsContent, ChatRequestRecentsResponseContent } from '#api/messages/chat-sending';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import type { ChatHistory, HistoryRequest } from '../contract/chat';
import type { ChatContext } from './context';

const log = getLogger('RecentsRequests');
const unreadHistoryCount = 50;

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

  /** Many at once, and never two requests at a time. */
  requestRoomRecents(jids: readonly string[]): void {
    for (const jid of jids) this.rooms.add(jid);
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
      this.context.around.notifications.publishError(error);
    } finally {
      this.running--;
      this.updateLoading();
    }
  }

  /** The last message alone doesn't tell how many there are. */
  requestUnreadMessagesIfNecessary(): void {
    const { unread } = this.context;
    if (this.awaited || !unread.positionsKnown) return;
    const news = unread.conversations().filter(({ jid }) => !this.unreadRequested.has(jid));
    for (const { jid } of news) this.unreadRequested.add(jid);
    for (const groupChat of [true, false]) {
      const some = news.filter((conversation) => conversation.groupChat === groupChat);
      if (!some.length) continue;
      const request = {
        jids: some.map(({ jid }) => jid),
        groupChat,
        historyDate: new Date(this.context.around.clock.now()),
        startCount: 0,
        endCount: unreadHistoryCount,
        afterDate: new Date(Math.min(...some.map(({ readUpTo }) => readUpTo))),
      };
      this.requestHistory(request).catch((error) => log.reason('Unread messages', error)());
    }
  }

  private updateLoading(): void {
    this.context.recents.setLoading(this.awaited || this.running > 0);
  }
}
