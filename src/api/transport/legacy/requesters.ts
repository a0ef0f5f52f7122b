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

/** Offers the older requesters to scripts of other pages, which find them under the global name `Orvane`. */
export function installRequesters(
  platform: TransportPlatform,
  page: ScriptPage,
  target: object = globalThis,
): Requesters {
  const Debug = new DebugRegistry();
  const webSocket = new WebSocketRequester(platform, Debug);
  const requesters: Requesters = {
    Debug,
    JsonpRequester: new JsonpRequester(page, platform.clock, Debug),
    WebSocketRequester: webSocket,
    Requester: webSocket,
    AutodectededRequester: webSocket,
    FallBackRequester: new HttpRequester(platform),
  };
  const { Orvane = {} } = target as { Orvane?: object };
  Object.assign(target, { Orvane: Object.assign(Orvane, requesters) });
  return requesters;
}
