import type { IceCandidate, TrickleEvent } from '#api/messages/call-signals';
import type { Clock } from '#foundation/clock';
import { addCandidates, announcesCandidates, hasCandidates, transportOf } from './sdp';

/** A busy client may need longer to find any way to itself, and without one the two sides never meet. */
const longestWait = 20_000;

/**
 * Clients tell their candidates one by one, but can be told none: what one side describes goes to the other with the first
 * of them. Here, all are on one machine, where each leads to the client; between networks, it would have to wait for all.
 */
export class Gathering {
  private readonly candidates: IceCandidate[] = [];
  private transport?: string;
  /** The transport for which no more will come. */
  private complete?: string;
  private waiting?: () => void;

  constructor(private readonly clock: Clock) {}

  /** Passes the description on as soon as the other side can use it. */
  whenReady(sdp: string, pass: (sdp: string) => void): void {
    const transport = transportOf(sdp);
    const known = transport === this.transport;
    this.transport = transport;
    // Phones without sound have none.
    if (known || hasCandidates(sdp) || !announcesCandidates(sdp)) {
      pass(sdp);
      return;
    }

    const go = () => {
      if (this.waiting !== go) return;
      cancel();
      this.waiting = undefined;
      pass(addCandidates(sdp, this.found()));
    };
    this.waiting = go;
    const cancel = this.clock.after(longestWait, go);
    this.goOn();
  }

  add({ state, candidates = [] }: TrickleEvent): void {
    this.candidates.push(...candidates);
    // The end can be told before the description that it belongs to.
    if (state === 'Complete') this.complete = this.candidates.at(-1)?.usernameFragment ?? this.transport;
    this.goOn();
  }

  private goOn(): void {
    if (this.found().length || this.complete === this.transport) this.waiting?.();
  }

  /** Those of an earlier transport lead nowhere. */
  private found(): readonly IceCandidate[] {
    return this.candidates.filter(({ usernameFragment: uf }) => !uf || uf === this.transport);
  }
}
