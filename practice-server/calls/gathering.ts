import type { IceCandidate, TrickleEvent } from '#api/messages/call-signals';
import type { Clock } from '#foundation/clock';
import { addCandidates, announcesCandidates, hasCandidates, transportOf } from './sdp';

const longestWait = 500;
/** A busy client may need longer to find any way to itself, and without one the two sides never meet. */
const longestWaitForAny = 20_000;

/**
 * Clients tell their candidates one by one, but can be told none: what one side describes goes to the other when its
 * candidates are complete.
 */
export class Gathering {
  private readonly candidates: IceCandidate[] = [];
  private transport?: string;
  private complete?: string;
  private waiting?: () => void;

  constructor(private readonly clock: Clock) {}

  /** Passes the description on as soon as the other side can use it. */
  whenReady(sdp: string, pass: (sdp: string) => void): void {
    const transport = transportOf(sdp);
    const known = transport === this.transport;
    this.transport = transport;
    if (known || hasCandidates(sdp)) {
      pass(sdp);
      return;
    }

    // Those of an earlier transport lead nowhere.
    const own = () => this.candidates.filter(({ usernameFragment: uf }) => !uf || uf === transport);
    const go = () => {
      if (this.waiting !== go) return;
      cancel();
      this.waiting = undefined;
      pass(addCandidates(sdp, own()));
    };
    const end = this.clock.now() + (announcesCandidates(sdp) ? longestWaitForAny : 0);
    const look = () => {
      if (this.waiting !== go) return;
      if (own().length || this.clock.now() >= end) go();
      else cancel = this.clock.after(longestWait, look);
    };
    this.waiting = go;
    let cancel = this.clock.after(longestWait, look);
    if (this.complete === transport) go();
  }

  add({ state, candidates = [] }: TrickleEvent): void {
    this.candidates.push(...candidates);
    if (state !== 'Complete') return;
    // The end can be told before the description that it belongs to.
    this.complete = this.candidates.at(-1)?.usernameFragment ?? this.transport;
    if (this.complete === this.transport) this.waiting?.();
  }
}
