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
  readonly todoStates?: readonly ChatMessageTodoState[];
}

const maxSearchLength = 1000;
const taskKinds: ReadonlySet<string> = new Set(['Task', 'TaskRecent']);

export function conditionsOf(filter: TimelineQuickFilter): ChatHistoryFilter {
  const { own, groupChat, searchTerm, jid, quickFilters } = filter;
  const onlyTasks = quickFilters.size > 0 && [...quickFilters].every((kind) => taskKinds.has(kind));
  return {
    own,
    groupChat,
    searchTerm: searchTerm?.slice(0, maxSearchLength) || undefined,
    jids: jid && !own ? [jid] : [],
    todoStates: onlyTasks ? ['Open', 'Closed'] : undefined,
  };
}

type Page = readonly [start: number, end: number];

const pageSize = 50;
const maxMessages = 1100;

/** The part of a conversation that the server has sent so far; grows backwards, page by page. */
export class StoredMessageHistory {
  messages: readonly ChatMessage[] = [];
  haveMore = false;
  loading = false;
  /** Something has come of the present question, if only a refusal. */
  answered = false;
  /** The last request was refused; the next one asks again. */
  failed = false;
  private conditions: ChatHistoryFilter | undefined;
  private wantedCount = 0;
  /** From the newest message of its first answer the server counts backwards. */
  private anchor: Date | undefined;
  /** So many of them the server has counted back; whatever is said meanwhile comes in front. */
  private counted = 0;
  /** A session was lost, and with it news of what was written, changed and deleted. */
  private outdated = false;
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
      this.anchor = undefined;
      this.messages = [];
      this.counted = 0;
      this.outdated = false;
      this.haveMore = true;
      this.loading = false;
      this.answered = false;
      this.failed = false;
      this.generation++;
    }
    this.wantedCount = count;
    void this.load();
  }

  /** In a new session: what is shown stays until the server has told how it is now. */
  async reload(shown: readonly ChatMessage[]): Promise<void> {
    if (!this.conditions) return;
    this.anchor = undefined;
    this.messages = shown;
    this.counted = 0;
    this.outdated = true;
    this.loading = false;
    this.generation++;
    await this.load();
  }

  private async load(): Promise<void> {
    if (this.loading) return;
    const { generation } = this;
    let page = this.nextPage();
    while (page && generation === this.generation) page = await this.read(page);
  }

  /** The newest messages come first and alone, as whoever opens a conversation waits for them. */
  private nextPage(): Page | undefined {
    const { counted, wantedCount } = this;
    const { length } = this.messages;
    const upTo = (count: number): Page => [
      counted,
      Math.max(counted + pageSize, Math.min(count, maxMessages)),
    ];
    if (this.outdated) return upTo(length);
    if (!this.haveMore || length >= wantedCount) return undefined;
    return upTo(counted && wantedCount);
  }

  /** Answers which page is to follow. What was known stays when nothing comes. */
  private async read([start, end]: Page): Promise<Page | undefined> {
    const { generation } = this;
    this.loading = true;
    this.failed = false;
    try {
      const { haveMore, messages } = await this.requestPage(start, end);
      if (generation !== this.generation) return undefined;
      const known = start ? this.messages : [];
      // Some servers keep finer times, or leave out what was said at the very moment that they are asked for.
      if (!start && messages.length)
        this.anchor = new Date(Math.max(...messages.map(({ date }) => date)) + 1);
      const ids = new Set(known.map(({ stableId }) => stableId));
      const older = messages.filter(({ stableId }) => !ids.has(stableId));
      this.messages = [...older, ...known];
      this.counted = start + messages.length;
      this.haveMore = haveMore && messages.length > 0 && !this.capacityLimitReached;
      this.outdated = false;
    } catch (error) {
      if (generation !== this.generation) return undefined;
      this.onError(error);
      this.failed = true;
    }
    const next = this.failed ? undefined : this.nextPage();
    this.loading = !!next;
    this.answered = true;
    this.onChange();
    return next;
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
    this.counted = Math.max(0, this.counted - 1);
  }
}
