import type { TransportPlatform } from '../platform';
import { DebugRegistry } from './debug-registry';
import { HttpRequester } from './http-requester';
import { JsonpRequester, type ScriptPage } from './jsonp-requester';
import type { Requester } from './requester';
import { WebSocketRequester } from './web-socket-requester';

export interface Requesters {
  readonly Debug: DebugRegistry;
  readonly JsonpRequester: JsonpRequester;
  readonly WebSocketRequester: WebSocketRequester;
  /** The best of them. */
  readonly Requester: Requester;
  /** Its former name, spelt so. */
  readonly AutodectededRequester: Requester;
  readonly FallBackRequester: Requester;
}

/** Adds the older requesters to the library's global `Orvane`, which they know by this name themselves. */
export function installRequesters(platform: TransportPlatform, page: ScriptPage, Orvane: object): Requesters {
  const Debug = new DebugRegistry();
  const webSocket = new WebSocketRequester(platform, Debug);
  return Object.assign(Orvane, {
    Debug,
    JsonpRequester: new JsonpRequester(page, platform.clock, Debug),
    WebSocketRequester: webSocket,
    Requester: webSocket,
    AutodectededRequester: webSocket,
    FallBackRequester: new HttpRequester(platform),
  });
}
