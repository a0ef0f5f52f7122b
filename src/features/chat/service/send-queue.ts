import { ChatSendQueryContent } from '#api/messages/chat-sending';
import type { Content } from '#api/messages/envelope';
import type { Clock } from '#foundation/clock';
import { DataEventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';

/** What to send, or what finds it out when its turn has come; asked again at every attempt, counted from 0. */
export type ChatQuery =
  | ChatSendQueryContent
  | ((attempt: number) => ChatSendQueryContent | undefined | Promise<ChatSendQueryContent | undefined>);

interface ChatSendQueueEntry {
  readonly query: ChatQuery;
  /** Somebody sits before a form until there is an answer. */
  readonly awaited: boolean;
  readonly resolve: (answer: readonly Content[]) => void;
  readonly reject: (error: unknown) => void;
  errorCount: number;
}

const log = getLogger('ChatSendQueue');
const maxErrors = 3;
/** Failures that come as one, such as those of a lost connection, count once. */
const sameErrorMsecs = 500;
const retryMsecs = 100;
const silenceMsecs = 20_000;

/** Sends one thing after the other, so that the server gets everything in the order in which it was done. */
export class ChatSendQueue {
  private readonly entries: ChatSendQueueEntry[] = [];
  private sending = false;
  private callOffRetry: (() => void) | undefined;
  private errors = { count: 0, last: 0 };
  private readonly loginId = new DataEventDispatcher<string | undefined>();
  /** Why there is no chat session, if the server has said so. */
  private refusal: unknown;

  constructor(
    private readonly clock: Clock,
    private readonly send: (content: ChatSendQueryContent) => Promise<readonly Content[]>,
  ) {}

  /** Without a chat session everything waits. */
  setLogin(loginId: string | undefined): void {
    if (loginId) this.refusal = undefined;
    this.loginId.trigger(loginId);
    this.trySendQueue();
  }

  /** The server lets nobody in, for how long cannot be known; messages wait for it, and people do not. */
  refuse(reason: unknown): void {
    this.refusal = reason;
    const waiting = this.entries.splice(0);
    this.entries.push(...waiting.filter(({ awaited }) => !awaited));
    for (const { awaited, reject } of waiting) if (awaited) reject(reason);
  }

  performQuery(query: ChatQuery, awaited = false): Promise<readonly Content[]> {
    return new Promise((resolve, reject) => {
      if (awaited && this.refusal) return reject(this.refusal);
      this.entries.push({ query, awaited, resolve, reject, errorCount: 0 });
      this.trySendQueue();
    });
  }

  /** For what somebody has asked for, and waits for. */
  ask(query: ChatQuery): Promise<readonly Content[]> {
    return this.performQuery(query, true);
  }

  private trySendQueue(delayMsecs = 0): void {
    if (this.sending || this.callOffRetry || !this.entries.length || !this.loginId.value) return;
    if (!delayMsecs) {
      void this.sendOne();
      return;
    }
    this.callOffRetry = this.clock.after(delayMsecs, () => {
      this.callOffRetry = undefined;
      this.trySendQueue();
    });
  }

  private async sendOne(): Promise<void> {
    const entry = this.entries.shift();
    if (!entry) return;
    this.sending = true;
    const startedAt = this.clock.now();
    try {
      const { query } = entry;
      const content = query instanceof ChatSendQueryContent ? query : await query(entry.errorCount);
      const answer = content ? await this.sendNow(content) : [];
      this.sending = false;
      if (content) this.errors = { count: 0, last: 0 };
      entry.resolve(answer);
      this.trySendQueue();
    } catch (error) {
      this.sending = false;
      this.handleFailure(entry, error, startedAt);
      this.trySendQueue(retryMsecs);
    }
  }

  private handleFailure(entry: ChatSendQueueEntry, error: unknown, startedAt: number): void {
    const now = this.clock.now();
    if (now - this.errors.last > sameErrorMsecs) this.errors = { count: this.errors.count + 1, last: now };
    entry.errorCount++;
    if (this.errors.count <= maxErrors && entry.errorCount <= maxErrors) {
      log.w(`Re-adding message at ${startedAt} UTC to send queue after ${now - startedAt}ms`)();
      this.entries.unshift(entry);
    } else {
      this.errors = { count: 0, last: 0 };
      entry.reject(error);
    }
  }

  /** Passes by what waits: for what an entry has to find out when its turn has come. */
  async sendNow(content: ChatSendQueryContent): Promise<readonly Content[]> {
    // The session may have ended since the entry's turn began.
    while (!this.loginId.value) await this.loginId.awaitDefined();
    const loginId = this.loginId.value;
    content.loginId = loginId;
    const name = content.getClassName();
    log.d(() => `Query ${name} login ${secureLoginId(loginId)}: Sending...`)();
    const stopWatching = log.debugEnabled
      ? this.clock.after(silenceMsecs, () => log.w(`${name} did not produce a response`)())
      : undefined;
    try {
      return await this.send(content);
    } finally {
      stopWatching?.();
    }
  }
}

/** Enough to tell sessions apart in a log, and too little to use one. */
const secureLoginId = (loginId = '') => `…${loginId.slice(-4)}`;
