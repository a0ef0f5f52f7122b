import { IceCandidate, TrickleEvent, type TrickleState } from '#api/messages/call-signals';
import type { Clock } from '#foundation/clock';

/** Candidates come in bursts, and each message costs more than so short a wait. */
const burst = 20;

/** Gathers the ways to reach this client, and passes them on once the server knows the call. */
export class Trickle {
  private candidates: IceCandidate[] = [];
  private state?: TrickleState;
  private open = false;
  private cancel?: () => void;

  constructor(
    private readonly clock: Clock,
    private readonly report: (event: TrickleEvent) => void,
  ) {}

  /** No candidate means that there are no more. */
  add(candidate: RTCIceCandidate | null): void {
    if (candidate) this.candidates.push(toMessage(candidate));
    this.state = candidate ? 'Gathering' : 'Complete';
    if (!this.open) return;
    if (!candidate) this.flush();
    else this.cancel ??= this.clock.after(burst, () => this.flush());
  }

  /** The call has its dialog. */
  start(): void {
    this.open = true;
    this.flush();
  }

  stop(): void {
    this.cancel?.();
    this.open = false;
  }

  private flush(): void {
    this.cancel?.();
    this.cancel = undefined;
    const { state, candidates } = this;
    if (!state) return;
    this.state = undefined;
    this.candidates = [];
    this.report(TrickleEvent.of({ state, candidates }));
  }
}

/** Both sides use the same names. */
function toMessage(candidate: RTCIceCandidate): IceCandidate {
  const names = Object.keys(new IceCandidate()) as (keyof IceCandidate & keyof RTCIceCandidate)[];
  return IceCandidate.of(Object.fromEntries(names.map((name) => [name, candidate[name] ?? undefined])));
}
