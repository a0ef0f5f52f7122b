import { DataEventDispatcher, type IDataEvent } from '#foundation/contract/events';

/**
 * The one of several tabs that was used last tells over other programs, and with a sound, what happens; otherwise each would.
 * Calls ring in all of them: a browser tells nobody which tab is muted.
 */
export class LastUsedTab {
  readonly isThis = new DataEventDispatcher(!navigator.locks);
  private readonly ended = new AbortController();
  private turn = new AbortController();

  constructor(
    private readonly server: string | undefined,
    isConnected: IDataEvent<boolean>,
  ) {
    if (!navigator.locks) return;
    const follow = () => {
      if (!isConnected.value) this.leaveToOthers();
      else if (!this.isThis.value) this.ask(document.hasFocus());
    };
    const { signal } = this.ended;
    addEventListener('focus', follow, { signal });
    document.addEventListener('freeze', () => this.leaveToOthers(), { signal });
    document.addEventListener('resume', follow, { signal });
    signal.addEventListener('abort', isConnected.on(follow));
  }

  destroy(): void {
    this.ended.abort();
    this.leaveToOthers();
  }

  /** A tab that is closed, frozen or has lost its line hears of nothing. */
  private leaveToOthers(): void {
    this.isThis.triggerIfChanged(false);
    this.turn.abort();
  }

  private ask(steal: boolean): void {
    this.turn.abort();
    this.turn = new AbortController();
    const { signal } = this.turn;
    const hold = () => {
      if (signal.aborted) return;
      this.isThis.triggerIfChanged(true);
      return new Promise((resolve) => signal.addEventListener('abort', resolve));
    };
    const options = steal ? { steal } : { signal };
    navigator.locks.request(`last used ${this.server}`, options, hold).catch(({ name }: DOMException) => {
      if (signal.aborted) return;
      const isTaken = name === 'AbortError';
      // Browsers that keep nothing refuse it.
      this.isThis.triggerIfChanged(!isTaken);
      if (isTaken) this.ask(false);
    });
  }
}
