import type { Clock } from '#foundation/clock';
import { type Params, withParams } from '../http';
import type { DebugRegistry } from './debug-registry';
import type { DataCallback, Requester, RequesterInstance, UrlProvider } from './requester';

interface Script {
  src: string;
  async: boolean;
  remove(): void;
}

/** The part of a page that loads scripts. */
export interface ScriptPage {
  createElement(name: 'script'): Script;
  readonly head: { append(script: Script): void };
}

/** What the loaded script calls, at `Orvane.JsonpRequester.callback`. */
interface ScriptCallback {
  start(): void;
  keepalive(): void;
  data(value: unknown): void;
  success(): void;
  error(value: unknown): void;
}

type Count = 'Request' | 'Success' | 'Error' | 'Timeout' | 'Abort';

const callbackPath = 'Orvane.JsonpRequester.callback';
const checkInterval = 1000;

/** Asks by loading scripts, which browsers allow from any server; the server must be trusted like the page itself. */
export class JsonpRequester implements Requester {
  readonly name = 'Jsonp';
  readonly maxCount = 1;
  readonly maxRequestDurationMsecs = 30_000;
  callback?: ScriptCallback;

  constructor(
    readonly page: ScriptPage,
    readonly clock: Clock,
    readonly debug: DebugRegistry,
  ) {}

  create(urls: UrlProvider, onData: DataCallback): RequesterInstance {
    return new JsonpRequests(this, urls, onData);
  }
}

class JsonpRequests implements RequesterInstance {
  readonly retriggerRequired = true;

  private readonly counts: Record<Count, number> = { Request: 0, Success: 0, Error: 0, Timeout: 0, Abort: 0 };
  private script?: Script;
  private lastActivity = 0;
  private stopCheck?: () => void;

  constructor(
    private readonly requester: JsonpRequester,
    private readonly urls: UrlProvider,
    private readonly onData: DataCallback,
  ) {}

  send(parameters: Params): void {
    const { page, debug, maxCount } = this.requester;
    this.cleanUp();
    this.script?.remove();
    const script = page.createElement('script');
    script.async = true;
    page.head.append(script);
    this.script = script;

    this.count('Request', 'init');
    debug.log('Jsonp RequestRunning', true);
    this.active();
    this.requester.callback = this.createCallback();
    this.checkLater();
    const url = this.urls(false) ?? '';
    debug.log('Jsonp LastUrl', url);
    const request = { callback: callbackPath, counter: this.counts.Request, maxcount: maxCount };
    script.src = withParams(url, { ...parameters, ...request });
  }

  abort(): void {
    if (!this.stopCheck) return;
    this.count('Abort');
    this.cleanUp();
  }

  private createCallback(): ScriptCallback {
    return {
      start: () => this.active('start'),
      keepalive: () => this.active(),
      data: (value) => {
        this.onData(true, undefined, value);
        this.active('data');
        this.requester.debug.log('Jsonp Last Received', value);
      },
      success: () => {
        this.count('Success', 'success');
        this.cleanUp();
      },
      error: (value) => {
        this.requester.debug.log('Jsonp Last Error', value);
        this.fail('Error', 'error', value);
      },
    };
  }

  private checkLater(): void {
    const { clock, maxRequestDurationMsecs } = this.requester;
    this.stopCheck = clock.after(checkInterval, () => {
      if (clock.now() - this.lastActivity <= maxRequestDurationMsecs) this.checkLater();
      else this.fail('Timeout', 'timeout', { error: true, errorMessage: 'Timeout' });
    });
  }

  private fail(count: Count, state: string, error: unknown): void {
    this.count(count, state);
    this.cleanUp();
    this.onData(false, error);
  }

  private cleanUp(): void {
    if (!this.stopCheck) return;
    this.stopCheck();
    this.stopCheck = undefined;
    if (this.script) this.script.src = '';
    this.requester.debug.log('Jsonp RequestRunning', false);
  }

  private active(state?: string): void {
    this.lastActivity = this.requester.clock.now();
    if (state) this.requester.debug.log('Jsonp RequestState', state);
  }

  private count(what: Count, state?: string): void {
    this.requester.debug.log(`Jsonp ${what}Count`, ++this.counts[what]);
    if (state) this.requester.debug.log('Jsonp RequestState', state);
  }
}
