import { type Params, request, withParams } from '../http';
import type { TransportPlatform } from '../platform';
import type { DataCallback, Requester, RequesterInstance, UrlProvider } from './requester';

const timeoutMsecs = 30_000;

export class HttpRequester implements Requester {
  readonly name = 'Http';

  constructor(private readonly platform: TransportPlatform) {}

  create(urls: UrlProvider, onData: DataCallback): RequesterInstance {
    let current = 0;
    return {
      retriggerRequired: true,
      send: async (parameters: Params) => {
        const mine = ++current;
        const answer = await request(this.platform, withParams(urls(false) ?? '', parameters), {
          timeoutMsecs,
        });
        if (mine !== current) return;
        if (answer.success) onData(true, undefined, answer.reply);
        else onData(false, answer.error ?? answer.reply);
      },
      abort: () => {
        current++;
      },
    };
  }
}
