import { type Clock, systemClock } from '#foundation/clock';
import { type Query, Response } from '../contract/envelope';
import type { Answer } from './api-client-error';

const sampleMsecs = 30_000;
/** Together the last half hour. */
const sampleCount = 60;

interface Sample {
  readonly timestamp: number;
  responses: number;
  firstResponses: number;
  firstResponseMs: number;
  maxFirstResponseMs: number;
  openSubscriptions: number;
}

/** Follows one request. */
export interface RequestWatch {
  received(message: Answer): void;
  ended(): void;
}

/** What happened lately on each path of the server; its text goes into error reports. */
export class ApiMetrics {
  private readonly requests = new Map<string, ApiPathMetrics>();
  private readonly subscriptions = new Map<string, ApiPathMetrics>();

  constructor(private readonly clock: Clock = systemClock) {}

  watch({ path = '', subscribe }: Query): RequestWatch {
    const metrics = subscribe ? this.subscriptions : this.requests;
    const found = metrics.get(path) ?? new ApiPathMetrics(this.clock);
    metrics.set(path, found);
    return found.watch();
  }

  toString(): string {
    return [...describe('Requests', this.requests), ...describe('Subscriptions', this.subscriptions)].join(
      '\n',
    );
  }
}

const pathWidth = 44;
const columnWidth = 12;
const columns = ['per 30 s', 'responses', 'first ms', 'max ms', 'at', 'open'];

const row = (label: string, values: readonly (string | number)[]) =>
  label.padEnd(pathWidth) + values.map((value) => String(value).padStart(columnWidth)).join('');

function describe(title: string, paths: ReadonlyMap<string, ApiPathMetrics>): string[] {
  const sorted = [...paths].sort(([a], [b]) => (a < b ? -1 : 1));
  const rows = sorted.map(([path, metrics]) => row(path, metrics.summary()));
  const samples = sorted.flatMap(([path, metrics]) => [path, ...metrics.describeSamples()]);
  return [row(title, columns), ...rows, '', ...samples, ''];
}

class ApiPathMetrics {
  private readonly samples: Sample[] = [];
  private openSubscriptions = 0;

  constructor(private readonly clock: Clock) {}

  watch(): RequestWatch {
    const started = this.clock.now();
    let answered = false;
    let subscribed = false;
    const setSubscribed = (value: boolean) => {
      this.openSubscriptions += Number(value) - Number(subscribed);
      this.current.openSubscriptions = this.openSubscriptions;
      subscribed = value;
    };
    return {
      received: (message) => {
        if (!answered) this.addFirstResponse(this.clock.now() - started);
        answered = true;
        if (!(message instanceof Response)) return;
        this.current.responses++;
        setSubscribed(message.subscribed);
      },
      ended: () => setSubscribed(false),
    };
  }

  summary(): (string | number)[] {
    const sum = (figure: (sample: Sample) => number) =>
      this.samples.reduce((total, sample) => total + figure(sample), 0);
    const responses = sum((sample) => sample.responses);
    const firstResponses = sum((sample) => sample.firstResponses);
    const [slowest] = this.samples.toSorted((a, b) => b.maxFirstResponseMs - a.maxFirstResponseMs);
    return [
      (responses / (this.samples.length || 1)).toFixed(1),
      responses,
      Math.round(sum((sample) => sample.firstResponseMs) / (firstResponses || 1)),
      Math.round(slowest?.maxFirstResponseMs ?? 0),
      slowest ? timeOf(slowest.timestamp) : '',
      this.openSubscriptions,
    ];
  }

  /** One line for each figure, the newest sample first. */
  describeSamples(): string[] {
    const newest = this.samples.toReversed();
    const line = (label: string, figure: (sample: Sample) => string | number) =>
      label.padEnd(27) + newest.map((sample) => String(figure(sample) || '').padStart(8)).join(', ');
    return [
      line('', ({ timestamp }) => timeOf(timestamp)),
      line('Count', ({ responses }) => responses),
      line('Ms till first response', (sample) =>
        Math.round(sample.firstResponseMs / (sample.firstResponses || 1)),
      ),
      line('Max ms till first response', ({ maxFirstResponseMs }) => Math.round(maxFirstResponseMs)),
      line('Open subscriptions', ({ openSubscriptions }) => openSubscriptions),
    ];
  }

  private addFirstResponse(msecs: number): void {
    const sample = this.current;
    sample.firstResponses++;
    sample.firstResponseMs += msecs;
    sample.maxFirstResponseMs = Math.max(sample.maxFirstResponseMs, msecs);
  }

  private get current(): Sample {
    const timestamp = Math.floor(this.clock.now() / sampleMsecs) * sampleMsecs;
    const last = this.samples.at(-1);
    if (last?.timestamp === timestamp) return last;
    const { openSubscriptions } = this;
    const figures = { responses: 0, firstResponses: 0, firstResponseMs: 0, maxFirstResponseMs: 0 };
    const sample: Sample = { timestamp, ...figures, openSubscriptions };
    this.samples.push(sample);
    if (this.samples.length > sampleCount) this.samples.shift();
    return sample;
  }
}

const timeOf = (timestamp: number) => new Date(timestamp).toTimeString().slice(0, 8);
