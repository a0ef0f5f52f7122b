/*
 * Leads each message of a client to the exchange it belongs to. A Query opens one once login and
 * path have been checked; later contents and cancels find it by its id, and it leaves the map
 * through its onEnd callback. Everything sent goes out together with the path it concerns.
 */
import { Cancel, type EntityId, ErrorMessage, Query, QueryContent, Response } from '#api/messages/envelope';
import type { EnvelopeMessage } from '../session/formats';
import { type Asker, Exchange, type Handler } from './exchange';

/** Without a login, or before its second factor, these are all that may be asked; guests phone as well. */
const openPaths = /^\/(mfa|guest|chat\/guest|thirdpartylogin)\/|^\/call\/send$/;

/** All requests of one client. */
export class Conversation {
  private readonly exchanges = new Map<EntityId | undefined, Exchange>();

  constructor(
    private readonly asker: Asker,
    private readonly handlers: ReadonlyMap<string, Handler>,
    private readonly send: (message: EnvelopeMessage, path: string) => void,
  ) {}

  onMessage(message: EnvelopeMessage): void {
    if (message instanceof Query) this.open(message);
    else if (message instanceof Cancel) this.cancel(message.queryId);
    else if (message instanceof QueryContent) {
      // Content for an id that is unknown or already ended is dropped without an answer.
      this.exchanges.get(message.queryId)?.take(message.content, message.last);
    }
  }

  onEnd(): void {
    // The onEnd callbacks delete from this map, which a Map allows while it is being iterated.
    for (const exchange of this.exchanges.values()) exchange.end();
  }

  subscriptions(path?: string): Exchange[] {
    return [...this.exchanges.values()].filter(
      (exchange) => exchange.subscribe && (path === undefined || exchange.path === path),
    );
  }

  private open({ queryId: id, path = '', subscribe, content, last }: Query): void {
    const handler = this.handlers.get(path);
    const { login } = this.asker;
    // Checked ahead of the handler, so without a login even an unknown path is answered with
    // NOT_LOGGED_IN. The login is looked at for each query, so a completed second factor counts
    // from the next one on.
    if ((!login || login.secondFactorMissing) && !openPaths.test(path)) {
      this.send(refusal(id, 'NOT_LOGGED_IN', `Log in before asking ${path}.`), path);
    } else if (!handler) {
      this.send(refusal(id, 'UNKNOWN_PATH', `There is nothing at ${path}.`), path);
    } else {
      const exchange = new Exchange({
        id,
        path,
        subscribe,
        asker: this.asker,
        handler,
        send: (message) => this.send(message, path),
        onEnd: () => this.exchanges.delete(id),
      });
      // Has to come before take(): if the exchange ended during that call, an entry made
      // afterwards would never be deleted.
      this.exchanges.set(id, exchange);
      exchange.take(content, last);
    }
  }

  private cancel(id: EntityId | undefined): void {
    const exchange = this.exchanges.get(id);
    exchange?.end();
    // Sent for an unknown id too, so a client gets its confirmation even when the exchange had
    // already ended.
    this.send(Response.of({ queryId: id, status: 'Cancelled' }), exchange?.path ?? '');
  }
}

const refusal = (queryId: EntityId | undefined, error: string, msg: string) =>
  ErrorMessage.of({ queryId, error, msg });
