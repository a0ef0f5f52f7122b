import type { Clock } from '#foundation/clock';

const tone = 160;
const gap = 70;

/** Sends digits one batch after the other, as a new batch would cut off the one before. */
export class DtmfQueue {
  private waiting: string[] = [];
  private busy = false;

  constructor(
    private readonly clock: Clock,
    private readonly sender: () => RTCDTMFSender | null | undefined,
  ) {}

  send(digits: string): void {
    this.waiting.push(digits);
    if (!this.busy) this.next();
  }

  private next(): void {
    const digits = this.waiting.shift();
    this.busy = digits !== undefined;
    if (digits === undefined) return;
    // On hold in the meantime, or over.
    const sender = this.sender();
    if (sender) sender.insertDTMF(digits, tone, gap);
    this.clock.after(sender ? digits.length * (tone + gap) : 0, () => this.next());
  }
}
