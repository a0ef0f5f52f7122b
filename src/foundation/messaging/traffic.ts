import { getLogger } from '../contract/logging';
import type { Target } from '../contract/windows';

const maxDepth = 10;
const maxChannels = 2500;

/** Roughly how many characters a value takes; exact enough to find what is too large. */
export function estimateSize(value: unknown, level = 1): number {
  if (level > maxDepth) return 1000;
  const sum = (sizes: number[]) => sizes.reduce((total, size) => total + size, 2);
  switch (typeof value) {
    case 'string':
      return value.length;
    case 'number':
    case 'boolean':
      return 5;
    case 'bigint':
      return 20;
    case 'symbol':
      return String(value).length;
    case 'function':
      return 0;
    case 'undefined':
      return 4;
  }
  if (value === null) return 4;
  if (Array.isArray(value)) return sum(value.map((item) => 2 + estimateSize(item, level + 1)));
  return sum(
    Object.entries(value as object).map(([key, item]) => key.length + 2 + estimateSize(item, level + 1)),
  );
}

/** Says at every thousandth message on a channel that it is a busy one. */
export class ChannelCounter {
  private readonly log = getLogger('ChannelCounter');
  private readonly counts = new Map<string, number>();

  count(channel: string): void {
    const count = (this.counts.get(channel) ?? 0) + 1;
    this.counts.set(channel, count);
    if (count % 1000 === 0) this.log.i(`Received ${count} messages on channel ${channel}`)();
    if (this.counts.size <= maxChannels) return;
    this.counts.clear();
    this.log.i('Cleared the message counts, as there were too many channels')();
  }
}

/** While messages are being debugged: reports every few seconds which channels carry the most. */
export class IpcDebug {
  private readonly log = getLogger('IpcDebug');
  private entries = new Map<string, { count: number; size: number }>();
  private since = Date.now();

  constructor(
    private readonly name: string,
    /** Measuring takes time, too. */
    private readonly withSizes: boolean,
  ) {
    setInterval(() => this.checkPrintStats(), withSizes ? 2000 : 5000);
  }

  debug(channel: string, sender: Target | undefined, target: Target, data: unknown): void {
    const key = `${channel} (${sender}->${target})`;
    const entry = this.entries.get(key) ?? { count: 0, size: 0 };
    this.entries.set(key, entry);
    entry.count++;
    if (this.withSizes) entry.size += estimateSize(data);
  }

  checkPrintStats(): void {
    const order = this.withSizes ? 'size' : 'count';
    const top = [...this.entries].sort(([, a], [, b]) => b[order] - a[order]).slice(0, 10);
    const interval = Math.max(1, Date.now() - this.since);
    this.entries = new Map();
    this.since = Date.now();
    if (!top.length) return;

    const rate = (total: number) => `${total} (${((total * 1000) / interval).toFixed(2)}/s)`;
    const width = Math.max(...top.map(([key]) => key.length)) + 1;
    const lines = top.map(([key, { count, size }]) => {
      const counted = `: count ${rate(count)}`;
      return `\n    ${key.padEnd(width)}${this.withSizes ? `${counted.padEnd(22)} size ${rate(size)}` : counted}`;
    });
    this.log.i(`Top ipc ${this.name} message ${order} in the last ${interval}ms:${lines.join('')}`)();
  }
}
