import { Message } from '#api/codec/message';
import type { TransportMethod } from '#api/contract/connection';
import { type Handler, Refusal } from '../queries/exchange';

export interface PageFault {
  /** Milliseconds by which the answer comes later. */
  readonly delay?: number;
  /** Answers with this in place of the right thing. */
  readonly status?: number;
  readonly body?: string;
}

/** What tests let go wrong; everything at rest here is a healthy server. */
export interface Faults {
  transports: readonly TransportMethod[];
  refuseSockets: boolean;
  /** The error code that every login gets. */
  refuseLogin?: string;
  /** Milliseconds by which the answers of a path come later. */
  readonly delays: Map<string, number>;
  /** Paths that answer nobody; where a path takes many contents, those of one class. */
  readonly refusals: Map<string, string | undefined>;
  /** What happens to requests over HTTP, by their path. */
  readonly pages: Map<string, PageFault>;
  signalsToRefuse: number;
  phones: { readonly supported: boolean; readonly video: boolean; readonly screen: boolean };
  /** Branding files by tenant; the server's own has no number. */
  readonly branding: Map<string, object>;
}

export const createFaults = (): Faults => ({
  transports: ['websocketprotobuf', 'websocket'],
  refuseSockets: false,
  delays: new Map(),
  refusals: new Map(),
  pages: new Map(),
  signalsToRefuse: 0,
  phones: { supported: true, video: true, screen: true },
  branding: new Map(),
});

/** Refuses what a test wants refused, and hands on everything else. */
export const refusable =
  (faults: Faults, path: string, handler: Handler): Handler =>
  (content, exchange) => {
    const { refusals } = faults;
    const only = refusals.get(path);
    const isMeant = !only || (content instanceof Message && content.getClassName() === only);
    if (refusals.has(path) && isMeant) throw new Refusal('NOT_NOW', 'The server does not answer this now.');
    return handler(content, exchange);
  };
