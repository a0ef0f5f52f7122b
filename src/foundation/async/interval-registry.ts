import { getLogger } from '../log/log-factory';

export interface Interval {
  readonly id: ReturnType<typeof setInterval>;
  readonly name: string;
}

const log = getLogger('IntervalRegistry');
const activeIntervals = new Set<Interval>();

function stopInterval(interval: Interval | undefined): boolean {
  if (!interval) return false;
  const label = `${interval.name} (${interval.id})`;
  if (!activeIntervals.delete(interval)) {
    log.w(`Cannot stop interval [${label}]: it is not registered`)();
    return false;
  }
  log.d(`stopping interval ${label}`)();
  clearInterval(interval.id);
  return true;
}

const findIntervalById = (id: Interval['id']) => [...activeIntervals].find((interval) => interval.id === id);

/** Repeating timers with names, so that one can see in the log what runs, and stop it. */
export const IntervalRegistry = {
  activeIntervals: activeIntervals as ReadonlySet<Interval>,

  createInterval<A extends unknown[]>(
    name: string,
    callback: (extra: A) => void,
    periodMsecs: number,
    ...extra: A
  ): Interval {
    const interval = { id: setInterval(callback, periodMsecs, extra), name };
    activeIntervals.add(interval);
    log.d(`starting interval ${name} (${interval.id})`)();
    return interval;
  },

  stopInterval,
  findIntervalById,

  stopIntervalById(id: Interval['id']): boolean {
    const interval = findIntervalById(id);
    if (interval) return stopInterval(interval);
    log.w(`Cannot stop interval [${id}]: no currently registered interval has that ID`)();
    return false;
  },

  stopAll(): void {
    for (const interval of [...activeIntervals]) stopInterval(interval);
  },
};
