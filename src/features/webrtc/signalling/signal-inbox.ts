import type { CallSignal } from '#api/messages/call-signals';

const mostSignals = 50;
const longestWait = 60_000;

/** Signals can overtake the one that makes their call known here. */
export class SignalInbox {
  private waiting: { readonly signal: CallSignal; readonly since: number }[] = [];

  keep(signal: CallSignal, now: number): void {
    this.waiting = this.waiting.filter(({ since }) => now - since < longestWait).slice(1 - mostSignals);
    this.waiting.push({ signal, since: now });
  }

  /** In the order of their arrival. */
  takeAll(): CallSignal[] {
    return this.waiting.splice(0).map(({ signal }) => signal);
  }

  take(dialogId: string): CallSignal[] {
    const { true: found = [], false: others = [] } = Object.groupBy(this.waiting, ({ signal }) =>
      String(signal.dialogId === dialogId),
    );
    this.waiting = others;
    return found.map(({ signal }) => signal);
  }
}
