import type { Params } from '../http';

/** The address in use, or with `next` the following one; none when all were tried. */
export type UrlProvider = (next: boolean) => string | undefined;
export type DataCallback = (success: boolean, error?: unknown, data?: unknown) => void;

/** One of the older ways to get data from the server, before there were connections. */
export interface Requester {
  readonly name: string;
  create(
    urls: UrlProvider,
    onData: DataCallback,
    onReconnect: (immediately: boolean) => void,
    onFallback: () => void,
  ): RequesterInstance;
}

export interface RequesterInstance {
  /** Whether each answer needs a request of its own. */
  readonly retriggerRequired: boolean;
  send(parameters: Params): void;
  abort(): void;
}
