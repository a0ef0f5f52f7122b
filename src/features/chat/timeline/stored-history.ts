import type { ChatMessage, ChatMessageUpdate } from '#api/messages/chat-messages';
import type { ChatMessageTodoState } from '#api/messages/chat-sending';
import type { TimelineQuickFilter } from '#features/timeline/contract/filter';
import { EqualityHelper } from '#foundation/contract/equality';
import type { ChatHistory, HistoryRequest } from '../contract/chat';
import { applyChatMessageUpdate } from '../contract/chat-message';

/** Which messages a timeline shows, apart from how many. */
export interface ChatHistoryFilter {
  readonly own: boolean;
  readonly groupChat: boolean;
  readonly searchTerm?: string;
  readonly jids: readonly string[];
  readonly historyDate: Date;
  readonly todoStates?: readonly ChatMessageTodoState[];
}

const maxSearchLength = 1000;
const taskKinds: ReadonlySet<string> = new Set(['Task', 'TaskRecent']);

export function conditionsOf(filter: TimelineQuickFilter): ChatHistoryFilter {
  const { own, groupChat, searchTerm, jid, historyDate, quickFilters } = filter;
  const onlyTasks = quickFilters.size > 0 && [...quickFilters].every((kind) => taskKinds.has(kind));
  return {
    own,
    groupChat,
    historyDate,
    searchTerm: searchTerm?.slice(0, maxSearchLength) || undefined,
    jids: jid && !own ? [jid] : [],
    todoStates: onlyTasks ? ['Open', 'Closed'] : undefined,
  };
}

const pageSize = 50;
const maxMessages = 1100;

/** The part of a conversation that the server has sent so far; grows backwards, page by page. */
export class StoredMessageHistory {
  messages: readonly ChatMessage[] = [];
  haveMore = false;
  loading = false;
  private conditions: ChatHistoryFilter | undefined;
  private wantedCount = 0;
  /** From here the server counts backwards. */
  private anchor = new Date();
  /** An answer to an older question is of no use. */
  private generation = 0;

  constructor(
    private readonly requestHistory: (request: HistoryRequest) => Promise<ChatHistory>,
    private readonly onChange: () => void,
    private readonly onError: (error: unknown) => void,
  ) {}

  get capacityLimitReached(): boolean {
    return this.messages.length >= maxMessages;
  }

  request(conditions: ChatHistoryFilter, count: number): void {
    if (!EqualityHelper.equals(conditions, this.conditions)) {
      this.conditions = conditions;
      this.anchor = conditions.historyDate;
      this.messages = [];
      this.haveMore = true;
      this.loading = false;
      this.generation++;
    }
    this.wantedCount = count;
    void this.load();
  }

  /** After a lost session: what has changed meanwhile is not known. */
  async reload(): Promise<void> {
    if (!this.conditions) return;
    const generation = ++this.generation;
    this.loading = true;
    this.anchor = new Date();
    try {
      const count = Math.max(pageSize, Math.min(this.messages.length, maxMessages));
      const { haveMore, messages } = await this.requestPage(0, count);
      if (generation !== this.generation) return;
      this.messages = messages;
      this.haveMore = haveMore;
    } catch (error) {
      this.onError(error);
    } finally {
      if (generation === this.generation) this.loading = false;
    }
    this.onChange();
  }

  private async load(): Promise<void> {
    const { generation } = this;
    if (
      this.loading ||
      !this.haveMore ||
      this.capacityLimitReached ||
      this.messages.length >= this.wantedCount
    )
      return;
    this.loading = true;
    try {
      const start = this.messages.length;
      const { haveMore, messages } = await this.requestPage(start, start + pageSize);
      if (generation !== this.generation) return;
      const known = new Set(this.messages.map(({ stableId }) => stableId));
      const older = messages.filter(({ stableId }) => !known.has(stableId));
      this.messages = [...older, ...this.messages];
      this.haveMore = haveMore && older.length > 0;
    } catch (error) {
      // Scrolling asks again.
      if (generation === this.generation) this.onError(error);
      return;
    } finally {
      if (generation === this.generation) this.loading = false;
    }
    this.onChange();
    void this.load();
  }

  private requestPage(startCount: number, endCount: number): Promise<ChatHistory> {
    const { jids, groupChat, searchTerm, todoStates } = this.conditions!;
    const range = { startCount, endCount, historyDate: this.anchor };
    return this.requestHistory({ jids, groupChat, searchTerm, todoStates, ...range });
  }

  update(update: ChatMessageUpdate): void {
    this.messages = this.messages.map((message) => applyChatMessageUpdate(message, update));
  }

  /** The server counts without them too. */
  remove(stableId: string | undefined): void {
    this.messages = this.messages.filter((message) => message.stableId !== stableId);
  }
}
