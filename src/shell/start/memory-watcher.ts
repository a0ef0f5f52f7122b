import type { Clock } from '#foundation/clock';
import { getLogger } from '#foundation/contract/logging';
import type { PageProcess } from '#foundation/contract/windows';

const checkEveryMsecs = 10_000;
const snapshotEveryMsecs = 600_000;
/** 3.5 GiB, shortly before a browser gives up the page. */
const limitKilobytes = 3.5 * 1024 * 1024;

const log = getLogger('MemoryWatcherService');

/** Keeps a picture of what fills the memory, for whoever has to find out why. */
export class MemoryWatcherService {
  private lastSnapshotTimestamp = Number.NEGATIVE_INFINITY;
  private stop: () => void;

  constructor(
    private readonly process: Pick<PageProcess, 'memoryUsage'>,
    private readonly takeSnapshot: () => Promise<void>,
    private readonly clock: Clock,
  ) {
    this.stop = this.checkLater();
  }

  destroy(): void {
    this.stop();
  }

  private checkLater(): () => void {
    return this.clock.after(checkEveryMsecs, () => {
      this.stop = this.checkLater();
      this.check().catch((error) => log.reason('Memory check', error)());
    });
  }

  private async check(): Promise<void> {
    const usage = await this.process.memoryUsage();
    const megabytes = (kilobytes: number) => `${Math.trunc(kilobytes / 1024)}MB`;
    log.d(`private: ${megabytes(usage.private)}. Shared: ${megabytes(usage.shared)}`)();
    if (usage.private + usage.shared <= limitKilobytes) return;
    const now = this.clock.now();
    if (now - this.lastSnapshotTimestamp <= snapshotEveryMsecs) return;
    this.lastSnapshotTimestamp = now;
    log.w('Memory usage is high, triggering heap snapshot now')();
    await this.takeSnapshot();
  }
}
