import { ApiClientError } from '#api/contract/api-client-error';
import type { Clock } from '#foundation/clock';
import { DataEventDispatcher, type Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { ChatService, OutgoingMessage } from '../contract/chat';
import { ChatOutbox, type WaitingMessage } from '../contract/outbox';

/** Where messages outlive the window. */
export interface OutboxStore {
  /** Messages that no living window looks after; from now on this one does. */
  adopt(): Promise<readonly WaitingMessage[]>;
  put(message: WaitingMessage): Promise<void>;
  remove(id: string): Promise<void>;
}

const log = getLogger('ChatOutbox');
/** The server usually tells of a message before it confirms it. */
const copyMsecs = 5000;
const retryMsecs = 10_000;

export class ChatOutboxImpl extends ChatOutbox {
  readonly waiting = new DataEventDispatcher<readonly WaitingMessage[]>([]);
  private readonly removers: readonly Remover[];
  /** What was left from before goes out first. */
  private readonly resumed: Promise<void>;
  private ended = false;
  private lastCreated = 0;

  constructor(
    private readonly chat: Pick<ChatService, 'sendMessage' | 'onCopiedChatMessages' | 'onChatMessageUpdated'>,
    private readonly store: OutboxStore,
    private readonly clock: Clock,
    private readonly newId = () => crypto.randomUUID(),
  ) {
    super();
    this.removers = [
      chat.onCopiedChatMessages.on(({ senderId }) => {
        if (this.find(senderId)) this.forget(senderId!);
      }),
      chat.onChatMessageUpdated.on(({ stableId, plainText }) => {
        const edit = this.waiting.value?.find(
          ({ message }) => message.updateFor?.stableId === stableId && message.text === plainText,
        );
        if (stableId && edit) this.forget(edit.id);
      }),
    ];
    this.resumed = this.resume();
  }

  async add(message: OutgoingMessage): Promise<void> {
    const id = this.newId();
    // Two in the same millisecond still have an order.
    const createdAt = Math.max(this.clock.now(), this.lastCreated + 1);
    this.lastCreated = createdAt;
    await this.enter({ id, createdAt, message: { ...message, senderId: id }, state: 'Waiting' });
  }

  async sendAgain(id: string): Promise<void> {
    const failed = this.find(id);
    if (failed?.state !== 'Failed') return;
    await this.enter({ ...failed, createdAt: this.clock.now(), state: 'Waiting' });
  }

  async discard(id: string): Promise<void> {
    this.forget(id);
  }

  destroy(): void {
    this.ended = true;
    for (const remove of this.removers) remove();
  }

  private async resume(): Promise<void> {
    try {
      const found = await this.store.adopt();
      const ordered = found
        .filter(({ id }) => !this.find(id))
        .map((message) => ({ triedSince: message.createdAt, ...message }))
        .sort((a, b) => a.createdAt - b.createdAt);
      this.waiting.trigger([...ordered, ...(this.waiting.value ?? [])]);
      for (const message of ordered) if (message.state === 'Waiting') void this.send(message);
    } catch (error) {
      log.reason('Unsent messages cannot be read', error)();
    }
  }

  private async enter(message: WaitingMessage): Promise<void> {
    const others = (this.waiting.value ?? []).filter(({ id }) => id !== message.id);
    this.waiting.trigger([...others, message]);
    await this.keep(message);
    void this.resumed.then(() => this.send(message));
  }

  private async keep(message: WaitingMessage): Promise<void> {
    try {
      await this.store.put(message);
    } catch (error) {
      // It still goes out, only a restart before that would lose it.
      log.reason('An unsent message cannot be stored', error)();
    }
  }

  private async send(waiting: WaitingMessage): Promise<void> {
    const { id, message, triedSince } = waiting;
    if (this.ended || this.find(id) !== waiting) return;
    try {
      await this.chat.sendMessage({ ...message, triedSince });
      await this.store.remove(id).catch((error) => log.reason('A sent message stays stored', error)());
      this.clock.after(copyMsecs, () => this.forget(id));
    } catch (error) {
      if (this.ended || this.find(id) !== waiting) return;
      if (error instanceof ApiClientError && error.isConnectionFailure) {
        const again = this.replace(waiting, 'Waiting');
        this.clock.after(retryMsecs, () => void this.send(again));
        return;
      }
      await this.keep(this.replace(waiting, 'Failed'));
    }
  }

  private replace(tried: WaitingMessage, state: WaitingMessage['state']): WaitingMessage {
    const changed: WaitingMessage = { triedSince: tried.createdAt, ...tried, state };
    this.waiting.trigger((this.waiting.value ?? []).map((one) => (one === tried ? changed : one)));
    return changed;
  }

  private find(id: string | undefined): WaitingMessage | undefined {
    return this.waiting.value?.find((message) => message.id === id);
  }

  private forget(id: string): void {
    if (this.find(id)) this.waiting.trigger((this.waiting.value ?? []).filter((one) => one.id !== id));
    this.store.remove(id).catch((error) => log.reason('A message stays stored', error)());
  }
}
