import type { Clock } from '#foundation/clock';
import type { Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { PageProcess } from '#foundation/contract/windows';
import type { MemoryLevel } from '../layout/persistence/old-tabs';

const checkEveryMsecs = 60_000;
const kilobytesPerGibibyte = 1024 * 1024;

const log = getLogger('TidyTabs');

/** Keeps a window that stays open for weeks from growing with every tab that somebody once looked at. */
export function tidyTabs(
  layout: { closeOldTabs(level: MemoryLevel): void },
  clock: Clock,
  process?: Pick<PageProcess, 'memoryUsage'>,
): Remover {
  const check = async () => {
    const usage = await process?.memoryUsage();
    layout.closeOldTabs(usage ? levelOf(usage.private + usage.shared) : 'ok');
  };
  const checkLater = (): Remover =>
    clock.after(checkEveryMsecs, () => {
      stop = checkLater();
      check().catch((error) => log.reason('Close old tabs', error)());
    });
  let stop = checkLater();
  return () => stop();
}

/** A page ends at about four. */
function levelOf(kilobytes: number): MemoryLevel {
  const gibibytes = kilobytes / kilobytesPerGibibyte;
  if (gibibytes > 3) return 'critical';
  if (gibibytes > 2.5) return 'low';
  return gibibytes > 2 ? 'medium' : 'ok';
}
