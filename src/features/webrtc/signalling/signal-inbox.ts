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

  /** The dialogs that somebody wants to begin. */
  invitations(): string[] {
    return this.waiting.flatMap(({ signal }) =>
      signal.signalType === 'Invite' ? (signal.dialogId ?? []) : [],
    );
  }

  /** In the order of their arrival. */
  take(dialogId: string): CallSignal[] {
    const { true: found = [], false: others = [] } = Object.groupBy(this.waiting, ({ signal }) =>
      String(signal.dialogId === dialogId),
    );
    this.waiting = others;
    return found.map(({ signal }) => signal);
  }
}
