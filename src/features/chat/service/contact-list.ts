import { type ContactList, ContactListItem } from '#api/messages/presence';
import type { LocalCacheService } from '#features/people/shared/local-cache-service';
import type { Clock } from '#foundation/clock';
import { DataEventDispatcher } from '#foundation/contract/events';
import { remembered } from '#foundation/contract/helpers';
import { JidHelper } from '#foundation/contract/jids';
import type { IncomingInvite } from '../contract/chat';

interface StoredContacts {
  readonly version: string;
  readonly contacts: readonly ContactListItem[];
}

const cacheKey = 'contactList';

/** The user's contacts, and everybody else with whom they chat. */
export class ChatContacts {
  readonly onContactList = new DataEventDispatcher<readonly ContactListItem[]>();
  readonly incomingInvites = new DataEventDispatcher<ReadonlyMap<string, IncomingInvite>>(new Map());
  version: string | undefined;
  private known: readonly ContactListItem[] | undefined;
  private readonly strangers = new Set<string>();

  constructor(
    private readonly clock: Clock,
    private readonly ownJid: () => string | undefined,
    private readonly cache?: LocalCacheService,
  ) {
    const { version, contacts } = cache?.read<StoredContacts>(cacheKey, { contacts: ContactListItem }) ?? {};
    if (!contacts) return;
    this.version = version;
    this.known = contacts;
    this.publish();
    this.updateInvites();
  }

  updateContactList({ full, added = [], changed = [], removed = [], version }: ContactList): void {
    const gone = new Set(removed.map(({ jid }) => jid));
    const news = new Map(changed.map((item) => [item.jid, item]));
    const others = [...(this.known ?? []), ...added]
      .map((item) => news.get(item.jid) ?? item)
      .filter(({ jid }) => !gone.has(jid));
    this.known = full ? added : others;
    this.version = version || this.version;
    this.cache?.write(cacheKey, { version: this.version, contacts: this.known });
    this.publish();
    this.updateInvites();
  }

  /** Whoever writes to the user is listed, contact or not. */
  addPartners(jids: readonly (string | undefined)[]): void {
    const before = this.strangers.size;
    const [own, known] = [bare(this.ownJid()), addressesOf(this.known ?? [])];
    for (const jid of jids.map(bare)) if (jid && jid !== own && !known.has(jid)) this.strangers.add(jid);
    if (this.strangers.size > before) this.publish();
  }

  private publish(): void {
    if (!this.known) return;
    for (const { jid } of this.known) this.strangers.delete(bare(jid));
    const placeholders = Array.from(this.strangers, (jid) =>
      ContactListItem.of({ jid, personId: 0, visible: true, subscriptionState: 'None' }),
    );
    this.onContactList.triggerIfChanged([...this.known, ...placeholders]);
  }

  private updateInvites(): void {
    const before = this.incomingInvites.value;
    const invites = (this.known ?? [])
      .filter(({ pendingIn, jid }) => pendingIn && jid)
      .map((contactListItem) => {
        const jid = bare(contactListItem.jid);
        const date = before?.get(jid)?.date ?? new Date(this.clock.now());
        return [jid, { date, contactListItem }] as const;
      });
    this.incomingInvites.triggerIfChanged(new Map(invites));
  }
}

const bare = (jid: string | undefined) => JidHelper.getBareJidLowerCase(jid);
const addressesOf = remembered(
  (contacts: readonly ContactListItem[]) => new Set(contacts.map(({ jid }) => bare(jid))),
);
