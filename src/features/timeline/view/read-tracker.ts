/** How long something has to be in view before it counts as read. */
export interface Delays {
  readonly call: number;
  readonly other: number;
}

export interface Seen {
  readonly key: string;
  readonly isCall: boolean;
}

/** Knows since when each entry has been in view. */
export class ReadTracker<T extends Seen> {
  private since = new Map<string, number>();

  constructor(private readonly delays: Delays) {}

  /** Of what is in view now: what counts as read, and when to ask again. */
  look(visible: readonly T[], now: number): { readonly read: readonly T[]; readonly next?: number } {
    this.since = new Map(visible.map(({ key }) => [key, this.since.get(key) ?? now]));
    const dueAt = ({ key, isCall }: T) =>
      this.since.get(key)! + (isCall ? this.delays.call : this.delays.other);
    const waiting = visible.map(dueAt).filter((due) => due > now);
    return {
      read: visible.filter((entry) => dueAt(entry) <= now),
      next: waiting.length ? Math.min(...waiting) : undefined,
    };
  }

  /** Nobody looks. */
  pause(): void {
    this.since.clear();
  }
}
