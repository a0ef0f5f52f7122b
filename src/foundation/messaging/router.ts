import { errorToJson } from '../contract/errors';
import { getLogger } from '../contract/logging';
import type { Target, TargetWindow, WindowId, WindowType } from '../contract/windows';
import { StatsLoggingHelper } from '../format/timing-stats';
import { Messenger } from './messenger';
import type { IpcDebug } from './traffic';
import { failureInstead, type Message, Outbox } from './wire';

/** What the router needs of a page's port, in the form that Electron gives it. */
export interface PagePort {
  on(event: 'message', listener: (event: { data: unknown }) => void): unknown;
  on(event: 'close', listener: () => void): unknown;
  postMessage(messages: unknown): void;
  start(): void;
  close(): void;
}

/** How many messages may wait for a page that perhaps never comes. */
const maxWaiting = 5000;

/** A window, or a role that one window after the other plays. */
class Peer {
  /** Absent while nobody plays the role. */
  id?: Target;
  /** Absent while the window has no page. */
  port?: PagePort;
  outbox?: Pick<Outbox, 'add'>;
  waiting: Message[] = [];
  /** Who answers what this page asked. */
  readonly asked = new Map<number, Question>();
}

interface Question {
  readonly answerer: Peer;
  readonly channel: string;
}

type Role = Extract<WindowType, TargetWindow>;

/** Leads every message to its window, and knows both ends of every open question. */
export class Router {
  /** How long the windows take to answer the host. */
  readonly durations = new StatsLoggingHelper('IPC-Host');
  /** The host's own end. */
  readonly host = new Messenger('Host', (message) => this.take(this.hostPeer, message), this.durations);

  private readonly log = getLogger('Router');
  private readonly hostPeer = new Peer();
  private readonly roles: Readonly<Record<Role, Peer>> = {
    Api: new Peer(),
    Call: new Peer(),
    Presence: new Peer(),
    CcDashboard: new Peer(),
  };
  private readonly windows = new Map<WindowId, Peer>();
  /** Ports of windows that are not registered yet. */
  private readonly earlyPorts = new Map<WindowId, PagePort>();

  /** `openTqWindow` finds or opens a main window; there is none while a login is needed. */
  constructor(
    private readonly openTqWindow: () => WindowId | undefined,
    private readonly traffic?: IpcDebug,
  ) {
    this.hostPeer.id = 'Host';
    this.hostPeer.outbox = { add: (message) => this.host.receive(message) };
    this.host.receive({ kind: 'ready' });
  }

  registerWindow(type: WindowType, id: WindowId): void {
    const peer = type in this.roles ? this.roles[type as Role] : new Peer();
    if (typeof peer.id === 'number') this.removeWindow(peer.id);
    peer.id = id;
    this.windows.set(id, peer);

    const port = this.earlyPorts.get(id);
    this.earlyPorts.delete(id);
    if (port) this.connect(id, port);
  }

  removeWindow(id: WindowId): void {
    this.earlyPorts.delete(id);
    const peer = this.windows.get(id);
    if (!peer) return;
    this.endPage(peer);
    this.windows.delete(id);
    peer.id = undefined;

    const isRole = Object.values(this.roles).includes(peer);
    const waiting = peer.waiting;
    // The next window in this role gets what was meant for the role.
    peer.waiting = waiting.filter((message) => isRole && 'target' in message && message.target !== id);
    for (const message of waiting) if (!peer.waiting.includes(message)) this.refuse(message);
  }

  /** Takes the port of a window's page; the page that it replaces has ended. */
  connect(id: WindowId, port: PagePort): void {
    const peer = this.windows.get(id);
    if (!peer) {
      this.earlyPorts.set(id, port);
      return;
    }
    this.endPage(peer);
    peer.port = port;
    peer.outbox = new Outbox(
      (batch) => port.postMessage(batch),
      (message, error) => this.refusedBy(peer, message, error),
    );
    port.on('message', ({ data }) => {
      if (peer.port === port && Array.isArray(data)) for (const message of data) this.take(peer, message);
    });
    port.on('close', () => {
      if (peer.port === port) this.endPage(peer);
    });
    port.start();

    peer.outbox.add({ kind: 'ready' });
    for (const message of peer.waiting.splice(0)) peer.outbox.add(message);
  }

  /** A failure here would be one of the whole host. */
  private take(from: Peer, message: Message): void {
    try {
      this.route(from, message);
    } catch (error) {
      this.log.reason('Routing a message', error)();
      if (message) this.refuse(message);
    }
  }

  private route(from: Peer, message: Message): void {
    message.sender = from.id;
    switch (message.kind) {
      case 'send':
        this.traffic?.debug(message.channel, from.id, message.target, message.args);
        if (message.target === 'Broadcast') this.toAll(message);
        else this.deliver(this.find(message.target), message);
        break;
      case 'ask': {
        const { channel, target } = message;
        this.traffic?.debug(channel, from.id, target, message.args);
        const answerer = this.find(target);
        if (answerer) from.asked.set(message.id, { answerer, channel });
        this.deliver(answerer, message);
        break;
      }
      case 'stop': {
        const question = from.asked.get(message.id);
        from.asked.delete(message.id);
        if (question) this.deliver(question.answerer, message);
        break;
      }
      case 'next':
      case 'done':
      case 'failed': {
        // Only who was asked may answer, and only while the question is open.
        const asker = this.find(message.target);
        const question = asker?.asked.get(message.id);
        if (!asker || question?.answerer !== from) return;
        this.traffic?.debug(question.channel, from.id, message.target, message.data);
        if (message.kind !== 'next') asker.asked.delete(message.id);
        this.deliver(asker, message);
      }
    }
  }

  private find(target: Target): Peer | undefined {
    if (typeof target === 'number') return this.windows.get(target);
    if (target === 'Host') return this.hostPeer;
    if (target !== 'AnyTq') return this.roles[target as Role];
    const id = this.openTqWindow();
    return id === undefined ? undefined : this.windows.get(id);
  }

  private deliver(peer: Peer | undefined, message: Message): void {
    if (peer?.outbox) {
      peer.outbox.add(message);
    } else if (!peer || peer.waiting.length >= maxWaiting) {
      this.refuse(message);
    } else if (message.kind === 'stop') {
      const { id, sender } = message;
      peer.waiting = peer.waiting.filter(
        (ask) => ask.kind !== 'ask' || ask.id !== id || ask.sender !== sender,
      );
    } else {
      peer.waiting.push(message);
    }
  }

  private toAll(message: Message): void {
    for (const peer of [...this.windows.values(), this.hostPeer]) peer.outbox?.add(message);
  }

  private refuse(message: Message): void {
    if (message.kind !== 'send' && message.kind !== 'ask') return;
    this.log.w(`No window ${message.target} for a message on ${message.channel}`)();
    if (message.kind === 'send') return;
    const asker = this.find(message.sender!);
    asker?.asked.delete(message.id);
    const data = errorToJson(`There is no window ${message.target} to answer ${message.channel}`);
    asker?.outbox?.add({ kind: 'failed', target: message.sender!, id: message.id, data });
  }

  /** What windows send has been copied before, so this is a value of the host's own. */
  private refusedBy(peer: Peer, message: Message, error: unknown): void {
    const failure = failureInstead(message, error);
    if (failure) {
      peer.outbox?.add(failure);
    } else {
      if (message.kind === 'ask') this.hostPeer.asked.delete(message.id);
      this.host.refused(message, error);
    }
  }

  /** Tells whoever asked this page, and whomever it asked, that it has gone. */
  private endPage(peer: Peer): void {
    if (!peer.outbox) return;
    peer.outbox = undefined;
    peer.port?.close();
    peer.port = undefined;

    for (const [id, { answerer }] of peer.asked)
      this.deliver(answerer, { kind: 'stop', id, sender: peer.id });
    peer.asked.clear();
    for (const asker of [...this.windows.values(), this.hostPeer]) {
      const lost = [...asker.asked].filter(([, { answerer }]) => answerer === peer);
      for (const [id] of lost) {
        asker.asked.delete(id);
        asker.outbox?.add({ kind: 'lost', id });
      }
    }
    this.toAll({ kind: 'reset', window: peer.id as WindowId });
  }
}
