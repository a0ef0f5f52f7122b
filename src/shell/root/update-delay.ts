import type { Clock } from '#foundation/clock';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import type { AutoUpdateService } from '#host/contract/auto-update';
import type { ExternalAppConfig } from '#host/contract/external-app-config';

const patienceMsecs = 30_000;

const log = getLogger('UpdateDelay');

export interface UpdateAdvice {
  readonly updateAllowed?: boolean;
  readonly checkAgainAfterMs?: number;
}

export interface UpdateDelaySurroundings {
  readonly config: () => Promise<ExternalAppConfig>;
  /** What the server says to this version; nothing from servers that have no opinion. */
  readonly askServer: () => Promise<UpdateAdvice | undefined>;
  readonly updates: Pick<AutoUpdateService, 'declineDownload' | 'checkForAutoUpdates'>;
  readonly clock: Clock;
}

/**
 * Where administrators install the updates, users are told of one only when the server has released it for them. Whatever
 * goes wrong here must not hide an update.
 */
export class UpdateDelay {
  private cancel = () => {};

  constructor(private readonly around: UpdateDelaySurroundings) {}

  destroy(): void {
    this.cancel();
  }

  async publishAutoUpdateNotificationNow(): Promise<boolean> {
    const { config, askServer, updates, clock } = this.around;
    try {
      const { autoUpdateAsInfo } = await PromiseHelper.timeoutPromise(config(), patienceMsecs);
      if (!autoUpdateAsInfo) return true;
      const advice = await PromiseHelper.timeoutPromise(askServer(), patienceMsecs);
      if (!advice || advice.updateAllowed || !advice.checkAgainAfterMs) return true;
      updates.declineDownload('suspendcycliccheck');
      this.cancel();
      this.cancel = clock.after(advice.checkAgainAfterMs, () => updates.checkForAutoUpdates());
      return false;
    } catch (error) {
      log.reason('Ask the server about an update', error)();
      return true;
    }
  }
}
