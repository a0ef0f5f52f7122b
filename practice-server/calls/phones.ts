import type { CallParty, CallSignal } from '#api/messages/call-signals';
import type { Clock } from '#foundation/clock';

/** How a phone is reached. */
interface Line {
  push(signal: CallSignal): void;
  /** Another one when the client has begun anew, and will never ask for what waits on the old one. */
  readonly session?: string;
  isOpen?(): boolean;
  /** Nobody comes back, as the client was logged out. */
  isOver?(): boolean;
}

/** A client that is a phone. It outlasts its subscriptions, as calls go on while a line is being replaced. */
export interface Phone {
  readonly loginId: string;
  readonly personId: number;
  readonly party: CallParty;
  deviceIds: readonly number[];
  /** Rings only when the person has no client to ring at. */
  standsIn?: boolean;
  /** It calls for somebody else, who talks here as soon as there is an answer; or brings somebody to the phone. */
  readonly scout?: Scout;
  /** It sends its sound straight to the other side, where the server can't silence it. */
  readonly direct?: boolean;
}

interface Scout {
  readonly sentBy?: CallParty;
  readonly fetches?: boolean;
  /** Rings also at those who don't want to be disturbed. */
  readonly ignoresDnd?: boolean;
}

/** A person is one, whichever phones they have; of others, the server knows no more than the phone. */
export const userOf = ({ personId, loginId }: Phone) => personId || loginId;

interface Registered extends Phone {
  line?: Line;
  /** What nobody was there to hear. */
  readonly missed: CallSignal[];
  /** What waits on a line that is broken. */
  readonly waiting: CallSignal[];
  cancelFarewell?: () => void;
}

const patience = 60_000;

export class Phones {
  private readonly phones = new Map<string, Registered>();

  constructor(
    private readonly clock: Clock,
    private readonly onGone: (phone: Phone) => void,
  ) {}

  /** Takes the place of the client's former subscription; the result ends this one. */
  register(phone: Phone, line: Line): () => void {
    const known: Registered = this.phones.get(phone.loginId) ?? { ...phone, missed: [], waiting: [] };
    this.phones.set(phone.loginId, known);
    known.cancelFarewell?.();
    Object.assign(known, { deviceIds: phone.deviceIds, party: phone.party });
    const waiting = known.waiting.splice(0);
    if (known.line?.session !== line.session) known.missed.unshift(...waiting);
    known.line = line;
    for (const signal of known.missed.splice(0)) this.send(known, signal);
    return () => {
      if (known.line !== line) return;
      known.line = undefined;
      known.cancelFarewell = this.clock.after(line.isOver?.() ? 0 : patience, () => {
        this.phones.delete(phone.loginId);
        this.onGone(known);
      });
    };
  }

  find(loginId: string | undefined, personId: number | undefined): Phone | undefined {
    const phone = this.phones.get(loginId ?? '');
    return phone?.personId === personId ? phone : undefined;
  }

  /** Everything that rings when a person is called. */
  of(personId: number): Phone[] {
    const all = [...this.phones.values()].filter(
      (phone) => phone.personId === personId && phone.deviceIds.length > 0,
    );
    const preferred = all.filter(({ standsIn }) => !standsIn);
    return preferred.length ? preferred : all;
  }

  /** Later than the answer to the request that caused it. */
  send(phone: Phone, signal: CallSignal): void {
    const known = this.phones.get(phone.loginId);
    if (!known) return;
    this.clock.after(0, () => {
      const { line, missed, waiting } = known;
      if (!line) {
        missed.push(signal);
        return;
      }
      // Over an open line, everything before has arrived as well.
      if (line.isOpen?.() ?? true) waiting.length = 0;
      else waiting.push(signal);
      line.push(signal);
    });
  }
}
