import type { Clock } from '#foundation/clock';

/** Nobody holds the headset up for longer than this. */
const listenMsecs = 30_000;
/** Cards that open together count as one. */
const togetherMsecs = 1000;

/** The numbers that the user is about to dial, in the order in which they came. */
export class DialTriggers {
  private readonly numbers = new Map<string, string>();
  private openedAt = Number.NEGATIVE_INFINITY;
  private closedAt = Number.NEGATIVE_INFINITY;
  private stopWaiting = () => {};

  /** `changed` runs whenever the answer of `shouldListenForOffhook` may have become another. */
  constructor(
    private readonly clock: Clock,
    private readonly changed: () => void,
  ) {}

  get shouldListenForOffhook(): boolean {
    const isRecent = (time: number) => this.clock.now() - time < listenMsecs;
    return (this.numbers.size > 0 && isRecent(this.openedAt)) || isRecent(this.closedAt);
  }

  get latestNumber(): string | undefined {
    return [...this.numbers.values()].at(-1);
  }

  register(id: string, number: string): void {
    if (this.numbers.has(id)) return;
    this.numbers.set(id, number);
    const now = this.clock.now();
    if (now - this.openedAt < togetherMsecs) return;
    this.openedAt = now;
    this.updateListenForOffhook();
  }

  unregister(id: string): void {
    if (!this.numbers.delete(id)) return;
    this.closedAt = this.clock.now();
    this.updateListenForOffhook();
  }

  destroy(): void {
    this.stopWaiting();
  }

  private updateListenForOffhook(): void {
    this.stopWaiting();
    this.stopWaiting = this.clock.after(listenMsecs, this.changed);
    this.changed();
  }
}
