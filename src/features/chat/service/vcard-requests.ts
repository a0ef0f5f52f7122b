import { type ContactListItem, VcardPerson } from '#api/messages/presence';
import { EventDispatcher, type Remover } from '#foundation/contract/events';
import { JidHelper } from '#foundation/contract/jids';
import type { ChatSurroundings } from './context';

const freshMsecs = 300_000;
const cacheKey = 'vcards';
const keepMsecs = 2000;
const mostCards = 300;

/** Fetches the business cards of chat users, many at a time. */
export class VcardRequests {
  readonly onVcardUpdate = new EventDispatcher<readonly VcardPerson[]>();
  private readonly cards = new Map<string, VcardPerson>();
  private readonly requestedAt = new Map<string, number>();
  private readonly wanted = new Set<string>();
  private running = false;
  private stopKeeping?: Remover;

  constructor(
    private readonly around: Pick<ChatSurroundings, 'clock' | 'login' | 'cache'>,
    /** Whose cards are worth keeping over a restart. */
    private readonly contacts: () => readonly ContactListItem[] | undefined,
    /** Cards whose version is known come only when they have changed. */
    private readonly fetch: (
      jids: string[],
      knownVersions: ReadonlyMap<string, string>,
    ) => Promise<readonly VcardPerson[]>,
  ) {
    const { cards = [] } =
      around.cache?.read<{ cards: readonly VcardPerson[] }>(cacheKey, { cards: VcardPerson }) ?? {};
    for (const card of cards) this.cards.set(JidHelper.getBareJidLowerCase(card.jid), card);
  }

  get known(): readonly VcardPerson[] {
    return [...this.cards.values()];
  }

  request(jids: readonly string[]): void {
    const addresses = jids.map((jid) => JidHelper.getBareJidLowerCase(jid)).filter(Boolean);
    // A window that has just opened did not hear what the others were told.
    const known = addresses.flatMap((jid) => this.cards.get(jid) ?? []);
    if (known.length) this.onVcardUpdate.trigger(known);
    for (const jid of addresses) this.wanted.add(jid);
    void this.tryRequestVcards();
  }

  received(vcards: readonly VcardPerson[] = []): void {
    const versions = vcards.map(({ jid }) => this.cards.get(JidHelper.getBareJidLowerCase(jid))?.version);
    for (const card of vcards) this.cards.set(JidHelper.getBareJidLowerCase(card.jid), card);
    if (vcards.length) this.onVcardUpdate.trigger(vcards);
    if (vcards.some(({ version }, at) => version !== versions[at])) this.keepSoon();
  }

  /** Cards come one after the other at the start. */
  private keepSoon(): void {
    this.stopKeeping ??= this.around.clock.after(keepMsecs, () => {
      this.stopKeeping = undefined;
      const own = this.around.login.user.value?.userChatId;
      const wanted = [own, ...(this.contacts() ?? []).map(({ jid }) => jid)].map(
        JidHelper.getBareJidLowerCase,
      );
      const cards = [...new Set(wanted)].flatMap((jid) => this.cards.get(jid) ?? []);
      this.around.cache?.write(cacheKey, {
        cards: cards.filter(({ version }) => version).slice(0, mostCards),
      });
    });
  }

  private async tryRequestVcards(): Promise<void> {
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
    const now = this.around.clock.now();
    const due = [...this.wanted].filter(
      (jid) => now - (this.requestedAt.get(jid) ?? -freshMsecs) >= freshMsecs,
    );
    this.wanted.clear();
    for (const jid of due) this.requestedAt.set(jid, now);
    return due;
  }

  clear(): void {
    this.stopKeeping?.();
    this.cards.clear();
    this.requestedAt.clear();
    this.wanted.clear();
  }
}
