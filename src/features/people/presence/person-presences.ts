/*
 * Gathers presence, phone status, vcard, typing and message counts into one record per person.
 * Each source ends in `change`, which lets the store merge the news and tells the owner only of
 * real differences; the owner passes them on to observers through `deliver`. Observers who look at
 * people outside the contacts cause subscriptions for cards and phone statuses, adjusted shortly
 * after observers or contacts change.
 */
import { Observable, type Subscriber, type Subscription } from 'rxjs';
import { askAgain } from '#api/contract/api-client';
import type { Data } from '#api/contract/messages';
import type { PersonPhoneStatusUpdate } from '#api/messages/phone-status';
import { type ContactListItem, PresencePresenceStatus, PresenceUpdate } from '#api/messages/presence';
import type { ChatService } from '#features/chat/contract/chat';
import type { Clock } from '#foundation/clock';
import type { Remover } from '#foundation/contract/events';
import { JidHelper } from '#foundation/contract/jids';
import { getLogger } from '#foundation/contract/logging';
import type { PersonPresence } from '../contract/presence';
import { isPersonCard, type Vcard, type VcardService } from '../contract/vcards';
import { followExactly } from './entity-presences';
import { keysOf, type PersonKey, PersonStore } from './person-store';
import type { PhoneStatuses } from './phone-status';

const log = getLogger('PresenceService');

export interface PersonSources {
  readonly chat: ChatService;
  readonly vcards: VcardService;
  readonly statuses: PhoneStatuses['persons'];
  readonly clock: Clock;
  serverNow(): number;
  onChange(now: PersonPresence): void;
}

/** The server only tells of those who are there. */
const offline = ({ jid: chatId, personId, name }: Data<ContactListItem>) =>
  PresenceUpdate.of({ chatId, personId, name, status: PresencePresenceStatus.of({ online: false }) });

/** Browsers run timers at once that are longer. */
const longestTimer = 2 ** 31 - 1;

/** What is known of people. The chat tells it of contacts; everybody else is followed as long as somebody looks. */
export class PersonPresences {
  private readonly store = new PersonStore();
  /**
   * Somebody observed by address and id stands under both keys, with the same subscriber in both
   * sets.
   */
  private readonly observers = new Map<PersonKey, Set<Subscriber<PersonPresence>>>();
  private readonly statuses = new Map<PersonKey, Subscription>();
  private readonly cards = new Map<PersonKey, Subscription>();
  /**
   * Keys of contacts that are visible or pending; `follow` opens no subscriptions for these.
   */
  private contacts = new Set<PersonKey>();
  /**
   * Timers by person id that fire when a wrap-up is over.
   */
  private readonly wrapUps = new Map<number, () => void>();
  private stopTimer?: () => void;
  private readonly removers: Remover[];

  constructor(private readonly sources: PersonSources) {
    const { chat, vcards } = sources;
    this.removers = [
      chat.onPresenceUpdate.on((updates) => this.receivePresences(updates)),
      chat.onPhoneStatusUpdate.on((status) => this.receivePhoneStatus(status)),
      chat.onTypingIndication.on(({ jid, typing }) => {
        if (!chat.isChatRoom(jid)) {
          this.change(jid, undefined, (person) => person.withTypingIndication(typing));
        }
      }),
      chat.onUnreadMessagesChange.on((jid) => this.countUnread(jid)),
      chat.onRecentMessages.on(() => this.receiveRecents()),
      vcards.onVcardUpdate.on((card) => this.receiveCard(card)),
    ];
    // Runs after the listeners are in place, so updates that arrive while it waits are not missed.
    this.catchUp().catch((error) => log.reason('Presences cannot be read', error)());
  }

  get(jid?: string, personId?: number): PersonPresence | undefined {
    return this.store.get(jid, personId);
  }

  /** A room is nobody, so it has no presence. */
  observe(jid?: string, personId?: number): Observable<PersonPresence> {
    const keys = jid && this.sources.chat.isChatRoom(jid) ? [] : keysOf(jid, personId);
    return new Observable((subscriber) => {
      // Without a key nothing could ever be delivered, so the observer is finished at once.
      if (!keys.length) subscriber.complete();
      for (const key of keys) {
        this.observers.set(key, (this.observers.get(key) ?? new Set()).add(subscriber));
      }
      const known = this.store.get(jid, personId);
      if (known) subscriber.next(known);
      // Puts off the subscriptions; what is known already has gone out above.
      this.followSoon();
      return () => {
        for (const key of keys) {
          const observers = this.observers.get(key);
          observers?.delete(subscriber);
          if (!observers?.size) this.observers.delete(key);
        }
        this.followSoon();
      };
    });
  }

  /** Once for each observer, however many of them changed. */
  deliver(changed: readonly PersonPresence[]): void {
    // A person with address and id is found under two keys, and an observer in both sets would
    // otherwise get the same person twice.
    const served = new Set<Subscriber<PersonPresence>>();
    for (const person of changed) {
      for (const key of keysOf(person.jid, person.personId)) {
        for (const observer of [...(this.observers.get(key) ?? [])]) {
          if (served.has(observer)) continue;
          served.add(observer);
          observer.next(person);
        }
      }
    }
  }

  setContacts(contacts: readonly Data<ContactListItem>[]): void {
    // Contacts neither visible nor pending still get their entry below, but count as strangers:
    // their card and phone status are followed while somebody looks.
    const listed = contacts.filter(({ visible, pendingIn }) => visible || pendingIn);
    this.contacts = new Set(listed.flatMap(({ jid, personId }) => keysOf(jid, personId)));
    // Made from the whole list, hidden contacts included, so that only those who are gone from it
    // lose contact and presence.
    const known = new Set(contacts.flatMap(({ jid, personId }) => keysOf(jid, personId)));
    for (const { contact, jid, personId } of this.store.all()) {
      if (!contact || keysOf(jid, personId).some((key) => known.has(key))) continue;
      // The chat tells no more of whoever was removed.
      this.change(jid, personId, (person) => person.withContact(undefined).withPresence(undefined));
    }
    for (const contact of contacts) {
      this.change(contact.jid, contact.personId, (person) => {
        const listed = person.withContact(contact);
        // A presence that is already known stays; only somebody without one is entered as offline.
        return person.presence ? listed : listed.withPresence(offline(contact));
      });
    }
    this.followSoon();
  }

  change(
    jid: string | undefined,
    personId: number | undefined,
    change: (person: PersonPresence) => PersonPresence,
  ): void {
    // The store calls `complete` only for somebody it does not know yet, and answers nothing if
    // the person stayed equal.
    const changed = this.store.change(jid, personId, change, (person) => this.complete(person));
    if (changed) this.sources.onChange(changed);
  }

  destroy(): void {
    this.stopTimer?.();
    for (const stop of [...this.removers, ...this.wrapUps.values()]) stop();
    for (const subscription of [...this.statuses.values(), ...this.cards.values()]) {
      subscription.unsubscribe();
    }
  }

  /** Another window may have heard of everybody before this one opened. */
  private async catchUp(): Promise<void> {
    const { chat } = this.sources;
    const [presences, statuses] = await Promise.all([chat.getPresences(), chat.getPhoneStatuses()]);
    this.receivePresences(presences);
    for (const status of statuses) this.receivePhoneStatus(status);
  }

  /** Somebody who was not here before: takes over what others know already. */
  private complete(person: PersonPresence): PersonPresence {
    // Addresses in the recent messages are looked up in bare lower-case form, so the key is
    // brought into it first.
    const { jid = '', personId } = person;
    const card = this.sources.vcards.getVcardCached(personId, jid);
    const key = JidHelper.getBareJidLowerCase(jid);
    const recent = this.sources.chat.onRecentMessages.value;
    return person
      .withVcard(isPersonCard(card) ? card : undefined)
      .withLastChatMessages(recent?.sentByJid.get(key), recent?.receivedByJid.get(key));
  }

  private receivePresences(updates: readonly Data<PresenceUpdate>[]): void {
    for (const update of updates) {
      this.change(update.chatId, update.personId, (person) => person.withPresence(update));
    }
  }

  private receivePhoneStatus(told: Data<PersonPhoneStatusUpdate>): void {
    const status = this.withoutPast(told);
    // Older news is dropped, but an equal timestamp must pass: at the end of a wrap-up the same
    // status comes through here again, with `busyUntil` set to 0.
    this.change(status.chatId, status.id, (person) =>
      (person.phoneStatus?.timestamp ?? 0) > status.timestamp ? person : person.withPhoneStatus(status),
    );
  }

  /** A wrap-up ends by itself; the server need not say so. */
  private withoutPast(status: Data<PersonPhoneStatusUpdate>): Data<PersonPhoneStatusUpdate> {
    const { id, busyUntil, chatId } = status;
    if (!busyUntil) return status;
    // Measured by the server's time. With `busyUntil` at 50000 and the server at 47000, 3000 ms
    // are left and a timer is set; when it fires, nothing is left and `busyUntil` becomes 0.
    const left = busyUntil - this.sources.serverNow();
    if (left <= 0) return { ...status, busyUntil: 0 };
    // A newer wrap-up of the same person replaces the timer of the one before.
    this.wrapUps.get(id)?.();
    const end = () => {
      // Reads the status afresh, since a newer one may have come while the timer ran. If that has
      // no `busyUntil`, nothing changes.
      const last = this.get(chatId, id)?.phoneStatus;
      if (last) this.receivePhoneStatus(last);
    };
    // Beyond about 24.8 days no timer is set, and the status stays as told.
    if (left < longestTimer) this.wrapUps.set(id, this.sources.clock.after(left, end));
    return status;
  }

  private receiveCard(card: Vcard): void {
    if (isPersonCard(card)) this.change(card.jid, card.personId, (person) => person.withVcard(card));
  }

  private receiveRecents(): void {
    const { sentByJid, receivedByJid } = this.sources.chat.onRecentMessages.value ?? {};
    for (const jid of new Set([...(sentByJid?.keys() ?? []), ...(receivedByJid?.keys() ?? [])])) {
      // Has to be checked before `change` enters the message, because afterwards the person has a
      // last received message and would no longer count as news.
      const isNews = receivedByJid?.has(jid) && !this.get(jid)?.lastReceivedChatMessage;
      if (isNews) this.countUnread(jid);
      this.change(jid, undefined, (person) =>
        person.withLastChatMessages(sentByJid?.get(jid), receivedByJid?.get(jid)),
      );
    }
  }

  private countUnread(jid: string): void {
    // Rooms are left out, as their unread messages belong to no person.
    if (!jid || this.sources.chat.isChatRoom(jid)) return;
    // The count arrives later and goes through `change` like other news; a failure is logged and
    // leaves the old number.
    this.sources.chat.getNumberOfUnreadMessages(jid).then(
      (count) => this.change(jid, undefined, (person) => person.withNumberOfUnreadMessages(count)),
      (error) => log.reason('Unread messages cannot be counted', error)(),
    );
  }

  /** Whoever scrolls through a list changes many observers at once. */
  private followSoon(): void {
    // The first call starts the 10 ms and later ones join it without prolonging the wait.
    this.stopTimer ??= this.sources.clock.after(10, () => {
      this.stopTimer = undefined;
      this.follow();
    });
  }

  private follow(): void {
    const { vcards, statuses } = this.sources;
    const strangers = [...this.observers.keys()].filter((key) => !this.contacts.has(key));
    // Phone statuses are asked for by person id only. Somebody observed by address alone gets a
    // card subscription below, but none for the phone status.
    const ids = strangers.filter((key) => typeof key === 'number');
    followExactly(this.statuses, ids, (id) =>
      statuses
        .observeStatus(id as number)
        .pipe(
          askAgain((error) =>
            log.reason(`Observe PersonPhoneStatus of ${id}`, error, { logNonErrorAsWarn: true })(),
          ),
        )
        .subscribe((status) => this.receivePhoneStatus(status)),
    );
    followExactly(this.cards, strangers, (key) => {
      const cards =
        typeof key === 'number' ? vcards.observeVcard(0, key) : vcards.observeVcard(0, undefined, key);
      return cards.subscribe({
        next: (card) => this.receiveCard(card),
        error: (error) => {
          // Takes the failed subscription out of the map, so that the next `follow` sees the key
          // as not running and tries again.
          this.cards.delete(key);
          log.reason(`Observe vcard of ${key}`, error)();
        },
      });
    });
  }
}
