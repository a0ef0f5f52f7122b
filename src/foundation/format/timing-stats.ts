import { isPromiseLike } from '../async/promise-helper';
import { SimpleRingBuffer } from '../log/buffers';

interface Action {
  count: number;
  max: number;
  readonly durations: SimpleRingBuffer<number>;
}

/** How long the calls of one kind take, by the name of the call. */
export class StatsLoggingHelper {
  private readonly actions = new Map<string, Action>();

  constructor(
    private readonly type: string,
    private readonly warnAboveMsecs = Number.MAX_VALUE,
    private readonly warn?: (text: string) => void,
    private readonly now: () => number = Date.now,
  ) {}

  logAction(name: string, start: number): void {
    const duration = this.now() - start;
    const action = this.actions.get(name) ?? { count: 0, max: 0, durations: new SimpleRingBuffer(500) };
    this.actions.set(name, action);
    action.durations.add(duration);
    action.max = Math.max(action.max, duration);
    action.count++;
    if (duration > this.warnAboveMsecs) this.warn?.(`${name} registered long duration of ${duration}ms`);
  }

  wrapActionReturn<T>(name: string, action: () => T): T {
    const start = this.now();
    try {
      return action();
    } finally {
      this.logAction(name, start);
    }
  }

  async wrapPromise<T>(name: string, action: () => Promise<T>): Promise<T> {
    const start = this.now();
    try {
      const promise: unknown = action();
      // Some libraries of devices answer nothing at all when they are not ready.
      if (!isPromiseLike(promise)) throw new Error(`Jabra API did not return a promise for ${name}`);
      return (await promise) as T;
    } finally {
      this.logAction(name, start);
    }
  }

  report(): string {
    const names = [...this.actions.keys()].sort();
    const width = Math.max(0, ...names.map((name) => name.length));
    return [this.type, ...names.map((name) => this.reportLine(name, width))].join('\n');
  }

  countMap(): Map<string, number> {
    return new Map(Array.from(this.actions, ([name, { count }]) => [name, count]));
  }

  private reportLine(name: string, width: number): string {
    const { count, max, durations } = this.actions.get(name)!;
    const mean = (values: readonly number[]) =>
      Math.ceil(values.reduce((sum, value) => sum + value, 0) / Math.max(values.length, 1));
    const average = mean(durations.getAll());
    const deviation = mean(durations.getAll().map((duration) => Math.abs(duration - average)));
    const [avg, dev, most] = [average, deviation, max].map((value) => String(value).padStart(5));
    return `${name.padEnd(width, '.')} count: ${String(count).padStart(6)} max: ${most} avg: ${avg} dev: ${dev}`;
  }
}

export interface TickStats {
  readonly tickCount: number;
  readonly msPerTick: number;
  readonly timestamp: number;
}

/** How often the views were refreshed lately, and what the worst of it cost. */
export class TickStatsRing {
  private readonly samples = new SimpleRingBuffer<TickStats>(30);

  constructor(private readonly now: () => number = () => performance.now()) {}

  add(tickCount: number, msPerTick: number): void {
    this.samples.add({ tickCount, msPerTick, timestamp: this.now() });
  }

  get average(): TickStats {
    const samples = this.samples.getAll();
    const mean = (of: (sample: TickStats) => number) =>
      round(samples.reduce((sum, sample) => sum + of(sample), 0) / Math.max(samples.length, 1));
    return {
      tickCount: mean(({ tickCount }) => tickCount),
      msPerTick: mean(({ msPerTick }) => msPerTick),
      timestamp: this.now(),
    };
  }

  get max(): TickStats | undefined {
    const worst = this.samples
      .getAll()
      .reduce<TickStats | undefined>((a, b) => (a && a.msPerTick >= b.msPerTick ? a : b), undefined);
    return worst && { ...worst, tickCount: round(worst.tickCount), msPerTick: round(worst.msPerTick) };
  }
}

const round = (value: number) => Math.round(value * 100) / 100;
