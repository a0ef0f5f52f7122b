import { TickStatsRing } from '#foundation/contract/formats';

/** Whether this window keeps up with its user: how often it was busy for too long lately, and at worst. */
export class Responsiveness {
  private count = 0;

  constructor(private readonly lately = new TickStatsRing()) {}

  add(durations: readonly number[]): void {
    this.count += durations.length;
    const total = durations.reduce((sum, duration) => sum + duration, 0);
    this.lately.add(durations.length, total / durations.length);
  }

  toString(): string {
    const { average, max } = this.lately;
    if (!max) return 'Never busy for long';
    const [worst, at] = [Math.round(max.msPerTick), Math.round(max.timestamp / 1000)];
    return `Busy for long ${this.count} times, lately ${Math.round(average.msPerTick)} ms, at worst ${worst} ms after ${at} s`;
  }
}

export const responsiveness = new Responsiveness();

let observer: PerformanceObserver | undefined;

/** For as long as the page lives, also when several people log in one after the other. */
export function watchResponsiveness(): void {
  const type = 'long-animation-frame';
  // Browsers that cannot tell are never busy.
  if (observer || !globalThis.PerformanceObserver?.supportedEntryTypes.includes(type)) return;
  observer = new PerformanceObserver((list) =>
    responsiveness.add(list.getEntries().map(({ duration }) => duration)),
  );
  observer.observe({ type, buffered: true });
}
