import type { SendResult, WireMessage } from '../contract/connection';
import { frameLimit, frameSize } from './frames';
import { sequenceWindow } from './receive-queue';

interface Entry {
  /** 0 until it is written for the first time: what was given up before leaves no hole in the numbers. */
  sequence: number;
  message: WireMessage;
  readonly queued: number;
  /** Without a positive one the entry waits for ever. */
  readonly timeoutMsecs: number;
  readonly done: (result: SendResult) => void;
}

/** Keeps each message until the server has acknowledged it, and writes it again on a new socket. */
export class SendQueue {
  private lastSequence = 0;
  private waiting: Entry[] = [];
  private unacknowledged: Entry[] = [];

  constructor(private readonly maxSequence = Number.MAX_SAFE_INTEGER) {}

  /** Somebody has to hear when it takes too long. */
  get hasWaiting(): boolean {
    return this.waiting.length > 0 || this.unacknowledged.some(({ message }) => message.otherwise);
  }

  scheduleSend(message: WireMessage, timeoutMsecs: number, now: number, done: Entry['done']): void {
    this.waiting.push({ sequence: 0, message, queued: now, timeoutMsecs, done });
  }

  /**
   * The next message to write; none while the server has too many to acknowledge. Time-outs count from `graceStart`
   * at the earliest, when the machine woke.
   */
  getOneToSend(now: number, graceStart: number): Readonly<Entry> | undefined {
    while (this.waiting.length && this.unacknowledged.length < sequenceWindow) {
      const entry = this.waiting.shift()!;
      if (isExpired(entry, now, graceStart) && giveUp(entry, 'Timeout')) continue;
      const sequence = entry.sequence || this.nextSequence();
      if (frameSize(sequence, entry.message) > frameLimit) entry.done('TooLarge');
      else {
        if (!entry.sequence) this.lastSequence = sequence;
        entry.sequence = sequence;
        this.unacknowledged.push(entry);
        return entry;
      }
    }
    return undefined;
  }

  /** Ends what waited too long, and tells whether there was anything that had time. */
  dropExpired(now: number, graceStart: number): boolean {
    const expired = [...this.waiting, ...this.unacknowledged].filter(
      (entry) => isExpired(entry, now, graceStart) && giveUp(entry, 'Timeout'),
    );
    if (expired.length) this.waiting = this.waiting.filter((entry) => !expired.includes(entry));
    return expired.some(({ message }) => !message.otherwise);
  }

  /** The server can't be reached, and some things are worth nothing later. */
  dropUrgent(): void {
    this.waiting = this.waiting.filter(
      (entry) => !entry.message.otherwise || !giveUp(entry, 'ConnectionError'),
    );
  }

  /** The server has everything up to this number. */
  serverAcked(sequence: number): void {
    const index = this.unacknowledged.findIndex((entry) => entry.sequence === sequence);
    for (const entry of this.unacknowledged.splice(0, index + 1)) entry.done('Acknowledged');
  }

  /** Puts everything unacknowledged in front again, for the next socket. */
  unack(): void {
    this.waiting = [...this.unacknowledged, ...this.waiting];
    this.unacknowledged = [];
  }

  /** The server refused a message for its size without saying which: it can only be the largest. */
  failLargest(): void {
    const size = ({ message }: Entry) => message.protobuf?.length ?? message.json?.length ?? 0;
    const largest = this.unacknowledged.toSorted((a, b) => size(b) - size(a))[0];
    this.unacknowledged = this.unacknowledged.filter((entry) => entry !== largest);
    largest?.done('TooLarge');
  }

  /** Begins with the numbers of a new session, in which nothing of the former one is sent. */
  reset(): void {
    const entries = [...this.unacknowledged, ...this.waiting];
    this.lastSequence = 0;
    this.waiting = [];
    this.unacknowledged = [];
    for (const entry of entries) entry.done('ConnectionError');
  }

  /** For tests: a number that no message ever carries. */
  skipSequence(): void {
    this.lastSequence = this.nextSequence();
  }

  private nextSequence(): number {
    return this.lastSequence >= this.maxSequence ? 1 : this.lastSequence + 1;
  }
}

const isExpired = ({ message, timeoutMsecs, queued }: Entry, now: number, graceStart: number) =>
  timeoutMsecs > 0 && (message.otherwise ? queued : Math.max(queued, graceStart)) + timeoutMsecs < now;

/** What was written once may have arrived: its number stays, and only what is worth nothing later is given up. */
function giveUp(entry: Entry, result: SendResult): boolean {
  const { sequence, message } = entry;
  if (!sequence || message.otherwise) entry.done(result);
  if (sequence && message.otherwise) entry.message = message.otherwise;
  return !sequence;
}
