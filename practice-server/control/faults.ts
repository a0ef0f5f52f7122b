import type { TransportMethod } from '../../src/api/contract/connection';

/** What tests let go wrong; everything at rest here is a healthy server. */
export interface Faults {
  transports: readonly TransportMethod[];
  refuseSockets: boolean;
  /** The error code that every login gets. */
  refuseLogin?: string;
  /** Milliseconds by which the answers of a path come later. */
  readonly delays: Map<string, number>;
  signalsToRefuse: number;
  phones: { readonly supported: boolean; readonly video: boolean; readonly screen: boolean };
  /** Branding files by tenant; the server's own has no number. */
  readonly branding: Map<string, object>;
}

export const createFaults = (): Faults => ({
  transports: ['websocketprotobuf', 'websocket'],
  refuseSockets: false,
  delays: new Map(),
  signalsToRefuse: 0,
  phones: { supported: true, video: true, screen: true },
  branding: new Map(),
});
