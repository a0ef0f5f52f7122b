import { randomUUID } from 'node:crypto';
import type { Clock } from '#foundation/clock';
import type { Login } from '../company/logins';
import type { EnvelopeMessage } from './formats';
import { Session } from './session';

export interface ClientOptions {
  readonly login?: Login;
  /** What a guest has come with. */
  readonly invitation?: string;
  /** The installation that asks, the same in all its sessions. */
  readonly installation?: string;
  readonly clientInfo?: string;
  /** Its two letters. */
  readonly language?: string;
  /** After this number the server's own begin again at 1. */
  readonly maximum?: number;
  /** A test aid that the client may ask for: each socket is cut after that time. */
  readonly cutAfter?: number;
}

/** A client between one initialisation and the next. */
export interface Client extends ClientOptions {
  readonly uuid: string;
  readonly session: Session<EnvelopeMessage>;
}

/** What a client's messages lead to. */
export interface Listener {
  onMessage(message: EnvelopeMessage): void;
  onEnd(): void;
}

export class Clients {
  private readonly clients = new Map<string, Client>();

  constructor(
    private readonly clock: Clock,
    private readonly listen: (client: Client) => Listener,
  ) {}

  open(options: ClientOptions): Client {
    const uuid = randomUUID();
    const session = new Session<EnvelopeMessage>({
      clock: this.clock,
      maximum: options.maximum,
      onMessage: (message) => listener.onMessage(message),
      onEnd: () => {
        this.clients.delete(uuid);
        listener.onEnd();
      },
    });
    const client: Client = { ...options, uuid, session };
    const listener = this.listen(client);
    this.clients.set(uuid, client);
    return client;
  }

  find(uuid: string): Client | undefined {
    return this.clients.get(uuid);
  }

  all(): Client[] {
    return [...this.clients.values()];
  }

  end(which: (client: Client) => boolean): void {
    for (const client of this.all().filter(which)) client.session.end();
  }
}
