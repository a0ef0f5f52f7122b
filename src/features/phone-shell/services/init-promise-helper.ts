/** Lets others wait for a beginning that can come more than once. */
export class InitPromiseHelper {
  private armed?: PromiseWithResolvers<void> = Promise.withResolvers<void>();

  async awaitInitialized(): Promise<void> {
    await this.armed?.promise;
  }

  resolveInitialized(): void {
    const { armed } = this;
    this.armed = undefined;
    armed?.resolve();
  }

  resetInitialized(): void {
    this.armed ??= Promise.withResolvers<void>();
  }
}
