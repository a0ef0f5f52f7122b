import type { VcardPerson } from '../../../api/messages/presence';
import type { Clock } from '../../../foundation/clock';
import { EventDispatcher } from '../../../foundation/contract/events';
import { JidHelper } from '../../../foundation/contract/jids';

const freshMsecs = 300_000;

/** Fetches the business cards of chat users, many at a time. */
export class VcardRequests {
  readonly onVcardUpdate = new EventDispatcher<readonly VcardPerson[]>();
  private readonly cards = new Map<string, VcardPerson>();
  private readonly requestedAt = new Map<string, number>();
  private readonly wanted = new Set<string>();
  private running = false;

  constructor(
    private readonly clock: Clock,
    /** Cards whose version is known come only when they have changed. */
    private readonly fetch: (
      jids: string[],
      knownVersions: ReadonlyMap<string, string>,
    ) => Promise<readonly VcardPerson[]>,
  ) {}

  get known(): readonly VcardPerson[] {
    return [...this.cards.values()];
  }

  request(jids: readonly string[]): void {
    const addresses = jids.map((jid) => JidHelper.getBareJidLowerCase(jid)).filter(Boolean);
    // A window that has just opened did not hear what the others were told.
    const known = addresses.flatMap((jid) => this.cards.get(jid) ?? []);
    if (known.length) this.onVcardUpdate.trigger(known);
    for (const jid of addresses) this.wanted.add(jid);
    void this.fetchWanted();
  }

  received(vcards: readonly VcardPerson[] = []): void {
    for (const card of vcards) this.cards.set(JidHelper.getBareJidLowerCase(card.jid), card);
    if (vcards.length) this.onVcardUpdate.trigger(vcards);
  }

  private async fetchWanted(): Promise<void> {
    if (this.running) return;
    this.running = true;
    try {
      for (let jids = this.takeWanted(); jids.length; jids = this.takeWanted()) {
        const versions = jids.flatMap((jid) => {
          const version = this.cards.get(jid)?.version;
          return version ? [[jid, version] as const] : [];
        });
        try {
          this.received(await this.fetch(jids, new Map(versions)));
        } catch {
          // They are fetched with the next request.
          for (const jid of jids) this.requestedAt.delete(jid);
          for (const jid of jids) this.wanted.add(jid);
          break;
        }
      }
    } finally {
      this.running = false;
    }
  }

  private takeWanted(): string[] {
    const now = this.clock.now();
    const due = [...this.wanted].filter(
      (jid) => now - (this.requestedAt.get(jid) ?? -freshMsecs) >= freshMsecs,
    );
    this.wanted.clear();
    for (const jid of due) this.requestedAt.set(jid, now);
    return due;
  }

  clear(): void {
    this.cards.clear();
    this.requestedAt.clear();
    this.wanted.clear();
  }
}
