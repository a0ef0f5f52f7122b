import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import type { QuitHandler } from './integrations';

const log = getLogger('Shutdown');

/** Nobody waits longer for a quit, whatever a driver does. */
const stepMsecs = 5000;

/** Ends what runs beside the windows, once, in order; no step can stop the ones after it. */
export class Shutdown {
  shutdownCompleted = false;
  private preparation: Promise<void> | undefined;

  constructor(
    private readonly steps: () => readonly (readonly [name: string, end: QuitHandler | undefined])[],
  ) {}

  prepareApplicationShutdown(): Promise<void> {
    this.preparation ??= this.run();
    return this.preparation;
  }

  private async run(): Promise<void> {
    log.i('Application shutdown preparation started')();
    for (const [name, end] of this.steps()) {
      log.i(`Shutting down ${name}`)();
      try {
        await PromiseHelper.timeoutPromise(Promise.resolve(end?.()), stepMsecs);
      } catch (error) {
        log.reason(`Cannot shut down ${name}`, error, { logErrorAsWarn: true })();
      }
    }
    this.shutdownCompleted = true;
    log.i('Application shutdown preparation completed')();
  }
}
