import type { ReceivedMessage } from '../contract/connection';

/** How many messages a sender has on the way at most; a larger step means that its numbering began again. */
export const sequenceWindow = 50;

/** No sender begins again before it. */
const smallestMaximum = 100;
const gapLimitMsecs = 5000;

/** Whether `next` comes right after `last`; the server keeps its highest number to itself. */
export const follows = (last: number, next: number) =>
  last === -1 || next === last + 1 || (next === 1 && last > smallestMaximum);

/** Tells a new number from one that was delivered before. */
export function isNewSequence(last: number, incoming: number): boolean {
  if (!last || last === -1) return true;
  if (!incoming || incoming === -1 || incoming === last) return false;
  if (last > 0 && incoming > 0) {
    return incoming < last ? last - incoming >= sequenceWindow : incoming - last <= sequenceWindow;
  }
  if (last < 0) return incoming < 0 || incoming <= sequenceWindow;
  return last > -incoming / 2;
}

interface Pending {
  readonly sequence: number;
  readonly messages: readonly ReceivedMessage[];
  readonly arrived: number;
}

/** Delivers the server's messages once and in order, whatever sockets they came through. */
export class ReceiveQueue {
  /** For tests: drops everything. */
  ignoring = false;

  private session?: string;
  private lastDelivered = -1;
  private pending: Pending[] = [];

  constructor(
    private readonly deliver: (message: ReceivedMessage) => void,
    private readonly log?: (text: string) => void,
  ) {}

  messageReceived(
    session: string,
    sequence: number,
    messages: readonly ReceivedMessage[],
    now: number,
  ): void {
    if (session !== this.session || this.ignoring) return;
    if (
      !isNewSequence(this.lastDelivered, sequence) ||
      this.pending.some((entry) => entry.sequence === sequence)
    ) {
      this.log?.(`[RQ] Received sequence ${sequence} duplicate, last incoming ${this.lastDelivered}`);
      return;
    }
    this.pending.push({ sequence, messages, arrived: now });
    this.deliverPending();
  }

  /** What the server may forget. */
  getLastReceivedSequence(): number {
    return this.lastDelivered;
  }

  shouldAckImmediately(lastAcknowledged: number): boolean {
    const unacknowledged = this.lastDelivered - lastAcknowledged;
    return this.lastDelivered < 0 || lastAcknowledged < 0 || unacknowledged < 0 || unacknowledged > 10;
  }

  /** Whether a message is missing for so long that it will never come. */
  checkTimeouts(now: number, graceStart: number): boolean {
    const first = this.pending[0];
    return first !== undefined && now - Math.max(first.arrived, graceStart) > gapLimitMsecs;
  }

  /** Begins with the numbers of a new session. */
  reset(session?: string): void {
    this.session = session;
    this.lastDelivered = -1;
    this.pending = [];
  }

  private deliverPending(): void {
    for (;;) {
      const index = this.pending.findIndex((entry) => follows(this.lastDelivered, entry.sequence));
      const [next] = index < 0 ? [] : this.pending.splice(index, 1);
      if (!next) break;
      this.lastDelivered = next.sequence;
      for (const message of next.messages) this.deliver(message);
    }
    if (this.pending.length) {
      const waiting = this.pending.map((entry) => entry.sequence).join(', ');
      this.log?.(`[RQ] Expected the message after ${this.lastDelivered}, waiting with ${waiting}`);
    }
  }
}
