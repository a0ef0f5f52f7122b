import type { Clock } from '#foundation/clock';
import { MemoryStorage } from '#foundation/storage/page';
import { type Format, Session } from '#practice-server/session/session';
import type { ConnectionSettings, ConnectionStatusReport, ReceivedMessage } from '../contract/connection';
import { ServerConnection } from './connection';
import { PendingLogouts } from './pending-logouts';
import type { Frame, Socket, SocketHandlers, TransportPlatform } from './platform';
import { defaultConnectionSettings } from './settings';

interface Timer {
  readonly at: number;
  readonly run: () => void;
}

/** Time that passes only when a test lets it, and then as fast as the machine can. */
export class SimulatedClock implements Clock {
  private time = 1_000_000;
  private timers: Timer[] = [];

  now(): number {
    return this.time;
  }

  after(msecs: number, run: () => void): () => void {
    const timer = { at: this.time + Math.max(0, msecs), run };
    const later = this.timers.findLastIndex((other) => other.at <= timer.at);
    this.timers.splice(later + 1, 0, timer);
    return () => {
      const index = this.timers.indexOf(timer);
      if (index >= 0) this.timers.splice(index, 1);
    };
  }

  async pass(msecs: number): Promise<void> {
    const end = this.time + msecs;
    await settle();
    while (this.timers[0] && this.timers[0].at <= end) {
      const { at, run } = this.timers.shift()!;
      this.time = Math.max(this.time, at);
      run();
      await settle();
    }
    this.time = end;
  }

  /** The machine sleeps: time goes on, but nothing runs. */
  sleep(msecs: number): void {
    this.time += msecs;
  }
}

/** Lets promises run that wait for nothing but each other. */
async function settle(): Promise<void> {
  for (let i = 0; i < 20; i++) await undefined;
}

/** The same numbers for the same seed. */
export function seededRandom(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}

/** A socket's way through the network: frames keep their order and arrive later, or never. */
class Line {
  broken = false;
  private readonly lastArrival = { toServer: 0, toClient: 0 };

  constructor(private readonly server: TestServer) {}

  carry(direction: 'toServer' | 'toClient', deliver: () => void): void {
    const { clock } = this.server;
    const arrival = Math.max(this.lastArrival[direction], clock.now() + this.server.latency());
    this.lastArrival[direction] = arrival;
    clock.after(arrival - clock.now(), () => this.broken || deliver());
  }
}

const binary: Format<string> = {
  read: (body) => new TextDecoder().decode(body as Uint8Array),
  write: (message) => new TextEncoder().encode(message),
};

/** What all pages of a browser see; they hear of a change when the test says so. */
class SharedLogouts extends PendingLogouts {
  private readonly pages = new Set<() => void>();
  private last: Promise<unknown> = Promise.resolve();

  override inTurn<T>(_server: string, run: () => Promise<T>): Promise<T> {
    const mine = this.last.then(run);
    this.last = mine;
    return mine;
  }

  override watch(_server: string, run: () => void): () => void {
    this.pages.add(run);
    return () => this.pages.delete(run);
  }

  tellPages(): void {
    for (const run of this.pages) run();
  }
}

/** The practice server's sessions behind a network that a test can disturb. */
export class TestServer {
  readonly clock = new SimulatedClock();
  /** What came, with the time: "init", "auth", "socket", … */
  readonly requests: { readonly what: string; readonly at: number; readonly url: URL }[] = [];
  readonly sessions = new Map<string, Session<string>>();
  /** What clients sent, in the order in which sessions took it. */
  readonly taken: string[] = [];

  latency = () => 1;
  random = () => 0.5;
  /** Nothing gets through, in neither direction. */
  reachable = true;
  transports: unknown = ['websocket'];
  /** Who is logged in, as the initialisation tells; nobody when it is absent. */
  user?: Record<string, unknown> = { userName: 'anna' };
  /** Answers instead of the usual ones, by address; they may take their time. */
  answers: Record<string, () => unknown> = {};
  refuses: (socket: URL) => boolean = () => false;
  readonly logouts = new SharedLogouts(new MemoryStorage());
  /** The operating system says that there is a network again. */
  networkBack = () => {};
  loses: (frame: Frame) => boolean = () => false;

  private readonly lines = new Map<Line, () => void>();
  private lastSession = 0;

  readonly platform: TransportPlatform = {
    clock: this.clock,
    random: () => this.random(),
    fetch: async (input, options) => {
      const url = new URL(String(input));
      const what = url.pathname.split('/')[3] ?? '';
      this.requests.push({ what, at: this.clock.now(), url });
      if (!this.reachable) throw new TypeError('fetch failed');
      const aborted = new Promise<never>((_, reject) => {
        options?.signal?.addEventListener('abort', () => reject(options.signal?.reason));
      });
      const answer = this.answers[what] ?? (() => this.answer(what));
      const reply = await Promise.race([answer(), aborted]);
      return reply instanceof Response ? reply : Response.json(reply);
    },
    openSocket: (address, _protocol, handlers) => this.openSocket(new URL(address), handlers),
    onNetworkBack: (run) => {
      this.networkBack = run;
      return () => {
        this.networkBack = () => {};
      };
    },
    logouts: this.logouts,
  };

  get session(): Session<string> {
    return [...this.sessions.values()].at(-1)!;
  }

  /** Cuts every open socket; both sides notice sooner or later. One that never opened would look refused. */
  cut(noticed: () => number = () => 0): void {
    for (const [line, closed] of this.lines) {
      line.broken = true;
      this.clock.after(noticed(), closed);
    }
    this.lines.clear();
  }

  /** What the server says when nothing is wrong. */
  answer(what: string): unknown {
    if (what !== 'init') return { success: true };
    if (!this.user) return { loginRequired: true };
    const uuid = `session-${++this.lastSession}`;
    const session = new Session<string>({
      clock: this.clock,
      maximum: 150,
      onMessage: (message) => this.taken.push(message),
      onEnd: () => this.sessions.delete(uuid),
    });
    this.sessions.set(uuid, session);
    return { uuid, transports: this.transports, serverApiVersion: '1.0.0', ...this.user };
  }

  private openSocket(url: URL, handlers: SocketHandlers): Socket {
    this.requests.push({ what: 'socket', at: this.clock.now(), url });
    const line = new Line(this);
    const session =
      this.reachable && !this.refuses(url) && this.sessions.get(url.pathname.split('/')[4] ?? '');
    if (!session) {
      this.clock.after(this.latency(), () => line.broken || handlers.closed(1006, ''));
      return { send() {}, close: () => (line.broken = true) };
    }

    let link: ReturnType<typeof session.attach> | undefined;
    line.carry('toServer', () => {
      line.carry('toClient', () => {
        this.lines.set(line, () => {
          link?.closed();
          handlers.closed(1006, '');
        });
        handlers.opened();
      });
      link = session.attach(
        {
          send: (frame) => this.loses(frame) || line.carry('toClient', () => handlers.received(frame)),
          close: (code = 1006, reason = '') => line.carry('toClient', () => handlers.closed(code, reason)),
        },
        url.pathname.includes('protobuf') ? binary : { read: String, write: (message) => message },
      );
    });
    return {
      send: (frame) => this.loses(frame) || line.carry('toServer', () => link?.receive(frame)),
      close: () => {
        this.lines.delete(line);
        line.carry('toServer', () => link?.closed());
      },
    };
  }
}

/** A connection to the test server, and everything that it tells. */
export function connectTo(server: TestServer, settings: Partial<ConnectionSettings> = {}) {
  const told = {
    received: [] as ReceivedMessage[],
    statuses: [] as ConnectionStatusReport[],
    loginsRequired: [] as (string | undefined)[],
    logouts: 0,
  };
  const connection = new ServerConnection(
    { ...defaultConnectionSettings, allowAnonymous: false, baseUrl: 'http://server.test/', ...settings },
    {
      onmessage: (message) => told.received.push(message),
      onstatus: (status) => told.statuses.push(status),
      onloginrequired: (userName) => told.loginsRequired.push(userName),
      onlogoutdone: () => told.logouts++,
    },
    { clientUuid: 'installation' },
    server.platform,
  );
  return { connection, ...told, told, status: () => told.statuses.at(-1) };
}
