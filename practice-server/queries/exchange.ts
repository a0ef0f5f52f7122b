import { type Content, type EntityId, ErrorMessage, QueryContent, Response } from '#api/messages/envelope';
import type { Login } from '../company/logins';
import type { EnvelopeMessage } from '../session/formats';

/** Who asks; without a login it is a guest or somebody about to log in. */
export interface Asker {
  readonly uuid: string;
  readonly installation?: string;
  /** What it says about itself. */
  readonly clientInfo?: string;
  /** In which it is answered, as far as there are texts. */
  readonly language?: string;
  readonly login?: Login;
  /** What a guest has come with. */
  readonly invitation?: string;
}

/**
 * Called with each content of a request, the first one included. What it returns is an answer; a subscription may
 * get more of them later through the exchange.
 */
export type Handler = (content: Content | undefined, exchange: Exchange) => Answer | Promise<Answer>;
export type Answer = Content | readonly Content[] | undefined;

/** What the client is told when a handler throws it. */
export class Refusal extends Error {
  constructor(
    readonly code: string,
    message: string,
  ) {
    super(message);
  }
}

/** For handlers on the paths that are open before a login is complete. */
export function requireLogin({ login }: Asker): Login {
  if (!login || login.secondFactorMissing) throw new Refusal('NOT_LOGGED_IN', 'Log in before asking this.');
  return login;
}

export const requireAdministrator = ({ login }: Asker): void => {
  if (login?.account.role !== 'admin') throw new Refusal('ACCESS_DENIED', 'Only administrators may do this.');
};

export const forAdministrators =
  (handler: Handler): Handler =>
  (content, exchange) => {
    requireAdministrator(exchange.asker);
    return handler(content, exchange);
  };

export interface ExchangeOptions {
  readonly id: EntityId | undefined;
  readonly path: string;
  readonly subscribe: boolean;
  readonly asker: Asker;
  readonly handler: Handler;
  send(message: EnvelopeMessage): void;
  onEnd(): void;
}

/** One request with everything that is answered to it. */
export class Exchange {
  readonly path: string;
  readonly asker: Asker;
  readonly subscribe: boolean;

  private ended = false;
  private complete = false;
  private working = 0;
  private answers: Content[] = [];
  private readonly cleanUps: (() => void)[] = [];
  private memory?: unknown;

  constructor(private readonly options: ExchangeOptions) {
    this.path = options.path;
    this.asker = options.asker;
    this.subscribe = options.subscribe;
  }

  /** Runs when nobody listens any more. */
  onEnd(cleanUp: () => void): void {
    if (this.ended) cleanUp();
    else this.cleanUps.push(cleanUp);
  }

  /** What the handler knows from one content to the next. */
  remember<T>(create: () => T): T {
    this.memory ??= create();
    return this.memory as T;
  }

  async take(content: Content | undefined, last: boolean): Promise<void> {
    this.complete ||= last;
    this.working++;
    try {
      const given = this.options.handler(content, this);
      // What is known at once goes before the news of a request that came right behind.
      const answer = given instanceof Promise ? await given : given;
      if (answer !== undefined) this.answer(...[answer].flat());
    } catch (error) {
      const code = error instanceof Refusal ? error.code : 'SERVER_ERROR';
      this.fail(code, error instanceof Error ? error.message : String(error));
    }
    this.working--;
    if (!this.subscribe && this.complete && this.working === 0) this.finish();
  }

  /** Subscribers hear it at once, everybody else when the request is complete. */
  answer(...contents: Content[]): void {
    if (this.subscribe) this.sendAll(contents, true);
    else this.answers.push(...contents);
  }

  /** Ends the request with what has been gathered, or a subscription with a last word. */
  finish(...contents: Content[]): void {
    this.sendAll([...this.answers, ...contents], false);
    this.end();
  }

  /** An answer with the status "error"; for what the caller shows as it is. */
  refuse(text: string): void {
    this.send(Response.of({ content: text, status: 'Error' }));
    this.end();
  }

  fail(error: string, msg: string): void {
    this.send(ErrorMessage.of({ error, msg }));
    this.end();
  }

  end(): void {
    if (this.ended) return;
    this.ended = true;
    for (const cleanUp of this.cleanUps) cleanUp();
    this.options.onEnd();
  }

  private sendAll([first, ...more]: readonly Content[], subscribed: boolean): void {
    this.send(Response.of({ content: first, status: 'Success', subscribed, last: more.length === 0 }));
    for (const [index, content] of more.entries()) {
      this.send(QueryContent.of({ content, last: index === more.length - 1 }));
    }
  }

  private send(message: QueryContent | ErrorMessage): void {
    if (this.ended) return;
    message.queryId = this.options.id;
    this.options.send(message);
  }
}
