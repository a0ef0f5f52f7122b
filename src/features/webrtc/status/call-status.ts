import { Observable, Subject } from 'rxjs';
import type { DataChannelMessage } from '#api/channel/messages';
import type {
  ActiveCallParticipantStatus,
  ParticipantStatusUpdate,
  RttMessageEntry,
} from '../contract/webrtc';
import { rttMessageEntry, updateMessageList } from '../records/rtt-messages';
import { mergeStatus, toldStatus } from './participant-status';

/** What this client tells about itself when a call's channel opens. */
export const ownCapabilities = (lendsPointer: boolean): readonly string[] => [
  'rtt',
  'attention',
  'emotion',
  ...(lendsPointer ? ['remoteControl'] : []),
];

/** More than any conference has; what names somebody else beyond them is made up, and would only take time. */
const mostParticipants = 500;

/** What is known about the participants of one call, beside their sound and pictures. */
export class CallStatus {
  /** What the far end understands. */
  capabilities: ReadonlySet<string> = new Set();
  private readonly statuses = new Map<number, ActiveCallParticipantStatus>();
  private readonly updates = new Subject<ParticipantStatusUpdate>();
  private texts: readonly RttMessageEntry[] = [];
  private readonly textNews = new Subject<RttMessageEntry>();

  /** The user's own. */
  get own(): Partial<ActiveCallParticipantStatus> {
    return this.statuses.get(0) ?? {};
  }

  /** The present state first. */
  readonly observe = (): Observable<ParticipantStatusUpdate> =>
    new Observable((subscriber) => {
      for (const [dcId, update] of this.statuses) subscriber.next({ dcId, update });
      return this.updates.subscribe(subscriber);
    });

  readonly observeTexts = (): Observable<RttMessageEntry> =>
    new Observable((subscriber) => {
      for (const entry of this.texts) subscriber.next(entry);
      return this.textNews.subscribe(subscriber);
    });

  /** The writer numbers the texts; one that grows keeps its number. */
  numberOfText(openedAt: number): number {
    const own = this.texts.filter(({ sender }) => sender === 0);
    return own.find(({ timestamp }) => timestamp === openedAt)?.messageId ?? own.length + 1;
  }

  updateParticipantStatus(dcId: number, news: Partial<ActiveCallParticipantStatus>, replace = false): void {
    if (!this.statuses.has(dcId) && this.statuses.size >= mostParticipants) return;
    const { status, update } = mergeStatus(this.statuses.get(dcId), news, replace);
    this.statuses.set(dcId, status);
    if (update) this.updates.next({ dcId, update });
  }

  /** Whoever sends a message calls itself 0 in it, and is `sender` for us. */
  take(message: DataChannelMessage, sender: number, now: number): void {
    for (const { dcId, status, replace } of toldStatus(message, sender, now))
      this.updateParticipantStatus(dcId, status, replace);
    if (message.type === 'Capabilities') this.capabilities = new Set(message.capabilities);
    if (message.type !== 'RttMessage') return;
    const { messageId, timestamp, finished, text } = message;
    const entry = rttMessageEntry({
      localTimestamp: now,
      sender: message.sender || sender,
      messageId,
      timestamp,
      finished,
      text,
    });
    this.texts = updateMessageList(entry, this.texts);
    this.textNews.next(entry);
  }

  end(): void {
    this.updates.complete();
    this.textNews.complete();
  }
}
