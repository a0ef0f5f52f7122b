/** Lets several wait for one result, and a view see whether somebody still does. */
export class ProcessingPromise<T> {
  private waiting = 0;

  constructor(
    private readonly origPromise: Promise<T>,
    private readonly onFail?: (reason: unknown) => void,
  ) {}

  get processing(): boolean {
    return this.waiting > 0;
  }

  async promise(): Promise<T> {
    this.waiting++;
    try {
      return await this.origPromise.finally(() => this.waiting--);
    } catch (reason) {
      this.onFail?.(reason);
      throw reason;
    }
  }
}
