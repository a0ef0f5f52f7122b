import type { Params } from '../http';
import type { Socket, TransportPlatform } from '../platform';
import type { DebugRegistry } from './debug-registry';
import type { DataCallback, Requester, RequesterInstance, UrlProvider } from './requester';

/** Sends each request over one socket, which answers as often as it likes. */
export class WebSocketRequester implements Requester {
  readonly name = 'WebSocket';

  constructor(
    readonly platform: Pick<TransportPlatform, 'openSocket'>,
    readonly debug: DebugRegistry,
  ) {}

  create(
    urls: UrlProvider,
    onData: DataCallback,
    onReconnect: (immediately: boolean) => void,
    onFallback: () => void,
  ): RequesterInstance {
    return new WebSocketRequests(this, urls, onData, onReconnect, onFallback);
  }
}

class WebSocketRequests implements RequesterInstance {
  readonly retriggerRequired = false;

  private url?: string;
  private socket?: Socket;
  private open = false;
  private waiting: string[] = [];
  private sent = 0;

  constructor(
    private readonly requester: WebSocketRequester,
    private readonly urls: UrlProvider,
    private readonly onData: DataCallback,
    private readonly onReconnect: (immediately: boolean) => void,
    private readonly onFallback: () => void,
  ) {}

  send(parameters: Params): void {
    this.waiting.push(JSON.stringify(parameters));
    if (!this.socket) this.connect();
    this.flush();
  }

  abort(): void {
    if (this.sent) this.socket?.close();
    this.forget();
    this.url = undefined;
  }

  private connect(): void {
    this.url ??= this.urls(false);
    if (!this.url) {
      this.fallBack('tried all urls');
      return;
    }
    this.requester.debug.log('WebSocket LastUrl', this.url);
    const whileCurrent =
      <T extends unknown[]>(handle: (...args: T) => void) =>
      (...args: T) => {
        if (this.socket === socket) handle(...args);
      };
    let socket: Socket | undefined;
    try {
      socket = this.requester.platform.openSocket(this.url, undefined, {
        opened: whileCurrent(() => {
          this.open = true;
          this.requester.debug.log('WebSocket Open', true);
          this.flush();
        }),
        received: whileCurrent((frame) => this.onData(true, undefined, frame)),
        closed: whileCurrent((code, reason) => this.closed(code, reason)),
      });
      this.socket = socket;
    } catch (error) {
      this.fallBack(`new websocket failed with ${error}`);
    }
  }

  private closed(code: number, reason: string): void {
    this.requester.debug.log('WebSocket Close Code', code);
    this.requester.debug.log('WebSocket Close Reason', reason);
    this.forget();
    this.url = this.urls(true);
    if (this.url) this.onReconnect(false);
    else this.fallBack('tried all urls');
  }

  private flush(): void {
    while (this.open && this.waiting.length) {
      const text = this.waiting.shift()!;
      try {
        this.socket?.send(text);
        this.requester.debug.log('WebSocket SendCount', ++this.sent);
        this.requester.debug.log('WebSocket LastSent', text);
      } catch (error) {
        this.fallBack(`send failed with ${error}`);
      }
    }
  }

  private forget(): void {
    this.socket = undefined;
    this.open = false;
    this.waiting = [];
    this.sent = 0;
  }

  private fallBack(reason: string): void {
    this.requester.debug.log('Fallback from WebSocket reason', reason);
    this.forget();
    this.onFallback();
  }
}
