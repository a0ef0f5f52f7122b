import { DataEventDispatcher } from '#foundation/contract/events';

/** The one of several tabs that was used last tells over other programs, and with a sound, what happens; otherwise each would. */
export class LastUsedTab {
  readonly isThis = new DataEventDispatcher(!navigator.locks);
  private readonly ended = Promise.withResolvers<void>();
  private readonly use = () => this.isThis.value || this.request({ steal: true });
  private isWaiting = false;

  constructor(private readonly server: string | undefined) {
    if (!navigator.locks) return;
    if (document.hasFocus()) this.use();
    else this.waitForOthers();
    addEventListener('focus', this.use);
  }

  destroy(): void {
    removeEventListener('focus', this.use);
    this.ended.resolve();
  }

  /** Whoever closes the last one goes on without it. */
  private waitForOthers(): void {
    if (this.isWaiting) return;
    this.isWaiting = true;
    this.request({});
  }

  private request(options: LockOptions): void {
    const hold = () => {
      if (!options.steal) this.isWaiting = false;
      this.isThis.triggerIfChanged(true);
      return this.ended.promise;
    };
    navigator.locks.request(`last used ${this.server}`, options, hold).catch(({ name }: DOMException) => {
      const isTaken = name === 'AbortError';
      // Browsers that keep nothing refuse it.
      this.isThis.triggerIfChanged(!isTaken);
      if (isTaken) this.waitForOthers();
    });
  }
}
