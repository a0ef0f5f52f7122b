import { ApiClientError } from '#api/contract/api-client-error';
import type { Clock } from '#foundation/clock';
import { DataEventDispatcher, type Remover } from '#foundation/contract/events';
import { JidHelper } from '#foundation/contract/jids';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import type { ChatService, OutgoingMessage } from '../contract/chat';
import type { ChatMessageData } from '../contract/chat-message';
import { ChatOutbox, deletes, type WaitingMessage } from '../contract/outbox';
import { taskPrefix } from '../service/special-text';
import { isSameReaction } from '../shared/reactions';
import { type Adoption, adoptFrom, type OutboxStore } from './outbox-store';

const log = getLogger('ChatOutbox');
/** The server usually tells of a message before it confirms it. */
const copyMsecs = 5000;
const retryMsecs = 1000;
/** Some browsers open a database and never say how it went, which must not hold a message back. */
const storeMsecs = 3000;
/** A message is looked for among those that were written within a second. */
const nearMsecs = 1000;
const mostNear = 100;

const isLineLost = (error: unknown) => error instanceof ApiClientError && error.isConnectionFailure;

/** A reaction counts as it was clicked last, and an edit goes on with the one that was refused. */
function isReplacedBy({ state, message }: WaitingMessage, { reaction, updateFor }: OutgoingMessage): boolean {
  const before = message.reaction;
  if (before && reaction)
    return before.message.stableId === reaction.message.stableId && isSameReaction(before, reaction);
  return state === 'Failed' && !!updateFor?.stableId && message.updateFor?.stableId === updateFor.stableId;
}

export class ChatOutboxImpl extends ChatOutbox {
  readonly waiting = new DataEventDispatcher<readonly WaitingMessage[]>([]);
  private readonly removers: readonly Remover[];
  /** What was left from before goes out first. */
  private readonly resumed: Promise<void>;
  /** Whoever reads them gets them in the order in which they were written. */
  private readonly queues = new Map<string, ReturnType<typeof PromiseHelper.serialize>>();
  private readonly adoption: Adoption;
  /** What the server calls those that it has taken; until the screen knows, they are edited under their first name. */
  private readonly stableIds = new Map<string | undefined, string>();
  private ended = false;
  private lastCreated = 0;

  constructor(
    private readonly chat: Pick<
      ChatService,
      | 'sendMessage'
      | 'updateAndSendMessageReactions'
      | 'requestHistory'
      | 'onSubscribed'
      | 'onCopiedChatMessages'
      | 'onChatMessageUpdated'
      | 'deletedMessages'
    >,
    private readonly store: OutboxStore,
    private readonly clock: Clock,
    private readonly onFailure: (message: OutgoingMessage) => void,
    private readonly newId = () => crypto.randomUUID(),
  ) {
    super();
    this.removers = [
      chat.onCopiedChatMessages.on(({ senderId, stableId }) => {
        if (!this.find(senderId)) return;
        if (stableId) this.rename(senderId!, stableId);
        this.forget(senderId!);
      }),
      chat.onChatMessageUpdated.on(({ stableId, plainText }) => {
        const edit = this.waiting.value?.find(
          ({ message }) => message.updateFor?.stableId === stableId && message.text === plainText,
        );
        if (stableId && edit) this.forget(edit.id);
      }),
    ];
    this.adoption = adoptFrom(store, clock, (found) => this.resume(found));
    this.resumed = this.inTime(this.adoption.first).catch(() => {});
  }

  async add(message: OutgoingMessage): Promise<void> {
    const refused = this.find(message.updateFor?.stableId);
    if (refused?.state === 'Failed') {
      const { mentions, text } = message;
      return this.enter({
        ...refused,
        createdAt: this.clock.now(),
        state: 'Waiting',
        message: { ...refused.message, mentions, text },
      });
    }
    for (const earlier of this.waiting.value ?? [])
      if (isReplacedBy(earlier, message)) this.forget(earlier.id);
    const id = this.newId();
    // Two in the same millisecond still have an order.
    const createdAt = Math.max(this.clock.now(), this.lastCreated + 1);
    this.lastCreated = createdAt;
    // By the time the edit arrives, the server has made a task of the message, and its text begins behind the prefix.
    const isTask = message.updateFor?.text?.startsWith(taskPrefix) && message.text.startsWith(taskPrefix);
    const text = isTask ? message.text.slice(taskPrefix.length) : message.text;
    await this.enter({ id, createdAt, message: { ...message, text, senderId: id }, state: 'Waiting' });
  }

  async sendAgain(id: string): Promise<void> {
    const failed = this.find(id);
    if (failed?.state !== 'Failed') return;
    await this.enter({ ...failed, createdAt: this.clock.now(), state: 'Waiting' });
  }

  async discard(id: string): Promise<void> {
    for (const { id: edit, message } of this.waiting.value ?? [])
      if (message.updateFor?.stableId === id) this.forget(edit);
    this.forget(id);
  }

  destroy(): void {
    this.ended = true;
    this.adoption.end();
    for (const remove of this.removers) remove();
  }

  private resume(found: readonly WaitingMessage[]): void {
    const ordered = found
      .filter(({ id }) => !this.find(id))
      .map((message) => ({ triedSince: message.createdAt, ...message }))
      .sort((a, b) => a.createdAt - b.createdAt);
    if (ordered.length) this.waiting.trigger([...ordered, ...(this.waiting.value ?? [])]);
    for (const message of ordered) if (message.state === 'Waiting') this.sendInTurn(message);
  }

  private async enter(message: WaitingMessage): Promise<void> {
    const others = (this.waiting.value ?? []).filter(({ id }) => id !== message.id);
    this.waiting.trigger([...others, message]);
    const kept = this.keep(message);
    void this.resumed.then(() => this.sendInTurn(message, kept));
    await kept;
  }

  private async keep(message: WaitingMessage): Promise<void> {
    try {
      await this.inTime(this.store.put({ ...message, message: this.withStableId(message.message) }));
    } catch (error) {
      // It still goes out, only a restart before that would lose it.
      log.reason('An unsent message cannot be stored', error, { logErrorAsWarn: true })();
    }
  }

  private inTime(done: Promise<void>): Promise<void> {
    return new Promise((resolve, reject) => {
      const stop = this.clock.after(storeMsecs, () => reject(new Error('The database does not answer')));
      done.then(resolve, reject).finally(stop);
    });
  }

  private sendInTurn(message: WaitingMessage, kept?: Promise<void>): void {
    const receiver = JidHelper.getBareJidLowerCase(message.message.receiverUri) ?? '';
    const queue = this.queues.get(receiver) ?? PromiseHelper.serialize();
    this.queues.set(receiver, queue);
    void queue.invoke(async () => {
      await kept;
      await this.send(message);
    });
  }

  private async send(waiting: WaitingMessage): Promise<void> {
    const { id, triedSince } = waiting;
    const { reaction } = waiting.message;
    // Until then the user may take it back, and nobody hears of it.
    if (reaction) await this.chat.onSubscribed.awaitValue(true);
    if (this.ended || this.find(id) !== waiting) return;
    const message = this.withStableId(waiting.message);
    try {
      const changed = reaction ? undefined : await this.findChange(message);
      // Meanwhile the user may have thrown it away.
      if (this.ended || this.find(id) !== waiting) return;
      if (changed) return await this.leaveToUser(waiting, { ...message, updateFor: changed });
      const stableId = reaction
        ? await this.chat.updateAndSendMessageReactions(reaction)
        : await this.chat.sendMessage({ ...message, triedSince });
      if (stableId) this.rename(id, stableId);
      this.store.remove(id).catch((error) => log.reason('A sent message stays stored', error)());
      this.clock.after(copyMsecs, () => this.forget(id));
    } catch (error) {
      if (this.ended || this.find(id) !== waiting) return;
      if (isLineLost(error)) {
        const again = this.replace(waiting, { state: 'Waiting' });
        await new Promise<void>((resolve) => this.clock.after(retryMsecs, resolve));
        return this.send(again);
      }
      if (reaction) {
        this.forget(id);
        return this.isGone(reaction.message, error) ? undefined : this.onFailure(message);
      }
      // What was to change a message that is gone can only become one of its own, and a deletion is done.
      if (deletes(message) && this.isGone(message.updateFor, error)) return this.forget(id);
      const left = this.isGone(message.updateFor, error) ? { ...message, updateFor: undefined } : message;
      await this.leaveToUser(waiting, left);
    }
  }

  private async leaveToUser(waiting: WaitingMessage, message: OutgoingMessage): Promise<void> {
    const edited = message.updateFor?.stableId;
    const isOutdated = ({ createdAt, message: { updateFor } }: WaitingMessage) =>
      !!edited && createdAt > waiting.createdAt && updateFor?.stableId === edited;
    if (this.waiting.value?.some(isOutdated)) return this.forget(waiting.id);
    await this.keep(this.replace(waiting, { state: 'Failed', message }));
    this.onFailure(message);
  }

  /** An edit may have waited for the line while its writer went on with another device: what is newer stays. */
  private async findChange(message: OutgoingMessage): Promise<ChatMessageData | undefined> {
    const { updateFor: known, text, receiverUri, groupChat } = message;
    if (!known?.date || deletes(message)) return undefined;
    const [afterDate, historyDate] = [-1, 1].map((side) => new Date(known.date + side * nearMsecs));
    const range = { afterDate, historyDate, startCount: 0, endCount: mostNear };
    const asked = this.chat.requestHistory({ jids: [receiverUri], groupChat, ...range });
    const { messages } = await asked.catch((error) => {
      if (isLineLost(error)) throw error;
      // Who isn't told what it says by now can still correct it.
      return { messages: [] };
    });
    const present = messages.find(({ stableId }) => stableId === known.stableId);
    const isNews = present?.lastEdit !== known.lastEdit && ![known.text, text].includes(present?.text);
    return isNews ? present : undefined;
  }

  /** Nobody else knows the first name, so that an edit which waits for its turn is kept with the new one. */
  private rename(id: string, stableId: string): void {
    if (this.stableIds.has(id)) return;
    this.stableIds.set(id, stableId);
    for (const edit of this.waiting.value ?? [])
      if (edit.message.updateFor?.stableId === id) void this.keep(edit);
  }

  private withStableId(message: OutgoingMessage): OutgoingMessage {
    const { updateFor } = message;
    const stableId = this.stableIds.get(updateFor?.stableId);
    return updateFor && stableId ? { ...message, updateFor: { ...updateFor, stableId } } : message;
  }

  private isGone(message: Pick<ChatMessageData, 'stableId'> | undefined, refusal: unknown): boolean {
    if (!message) return false;
    const isUnknown = refusal instanceof ApiClientError && refusal.errorMessage?.error === 'NOT_FOUND';
    return isUnknown || !!this.chat.deletedMessages.value?.has(message.stableId ?? '');
  }

  private replace(tried: WaitingMessage, news: Partial<WaitingMessage>): WaitingMessage {
    const changed: WaitingMessage = { triedSince: tried.createdAt, ...tried, ...news };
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
