import { distinctUntilChanged, Observable, type Subscriber } from 'rxjs';
import type { ContactClientService } from '#api/clients/entities';
import type { ApiClientService } from '#api/contract/api-client';
import { requestByIds } from '#api/contract/entities';
import { Company, Contact, Person } from '#api/messages/contacts';
import { DaoQueryResponse } from '#api/messages/data-access';
import type { ChatService } from '#features/chat/contract/chat';
import { type Clock, systemClock } from '#foundation/clock';
import { EqualityHelper } from '#foundation/contract/equality';
import { EventDispatcher, type IDataEvent, type Remover } from '#foundation/contract/events';
import { firstValueFrom } from '#foundation/contract/helpers';
import { getLogger } from '#foundation/contract/logging';
import type { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { isPersonCard, type Vcard, VcardService } from '../contract/vcards';
import { keysOf } from '../presence/person-store';
import { within } from '../shared/within';
import { companyCard, mergeVcards, personCard, withGapsFilled } from './merge-cards';

const log = getLogger('VcardService');

/** Screens that show many people ask for them one by one. */
const batchMsecs = 20;
/** A server that is too busy now may answer later. */
const retryMsecs = 30_000;

export interface VcardSources {
  /** Absent for guests. */
  readonly contacts?: Pick<ContactClientService, 'query'>;
  /** Absent where nobody chats. */
  readonly chat?: Pick<ChatService, 'onVcardUpdate' | 'getVcards' | 'requestVcardsByJid'>;
  /** Lists and searches bring newer numbers along. */
  readonly answers?: ApiClientService['onQueryContentFromServer'];
  readonly displays: Pick<EntityDisplayService, 'get'>;
  readonly shortCompanyNames?: IDataEvent<boolean>;
  readonly clock?: Clock;
}

/** Keeps cards by contact id and by chat address; each is a merger of what the two servers know. */
export class VcardServiceImpl extends VcardService {
  private readonly fromContacts = new Map<number | string, Vcard>();
  private readonly fromChat = new Map<number | string, Vcard>();
  private readonly merged = new Map<number | string, Vcard>();
  private readonly observers = new Map<number | string, Set<Subscriber<Vcard>>>();
  private readonly waiting = new Set<number>();
  private readonly requested = new Set<number>();
  private readonly updated = new EventDispatcher<Vcard>();
  readonly onVcardUpdate = this.updated.expose();
  private readonly clock: Clock;
  private readonly removers: readonly (Remover | undefined)[];
  private stopRetry?: () => void;

  constructor(private readonly sources: VcardSources) {
    super();
    this.clock = sources.clock ?? systemClock;
    const enterAll = (cards: readonly Vcard[]) => {
      for (const card of cards) this.enter(card, this.fromChat, this.fromContacts);
    };
    this.removers = [
      sources.chat?.onVcardUpdate.on(enterAll),
      sources.answers?.on(({ content }) => this.learn(content)),
    ];
    sources.chat
      ?.getVcards()
      .then(enterAll, (error) => log.reason('Business cards cannot be taken over', error)());
  }

  getVcardCached(contactId?: number, jid?: string): Vcard | undefined {
    for (const key of keysOf(jid, contactId)) {
      const card = this.merged.get(key);
      if (card) return card;
    }
    return undefined;
  }

  observeVcard(timeoutMsecs: number, contactId?: number, jid?: string): Observable<Vcard> {
    const keys = keysOf(jid, contactId);
    const cards = new Observable<Vcard>((subscriber) => {
      for (const key of keys) {
        const observers = this.observers.get(key) ?? new Set();
        this.observers.set(key, observers.add(subscriber));
      }
      const known = this.getVcardCached(contactId, jid);
      if (known) subscriber.next(known);
      else this.request(contactId, jid);
      return () => {
        for (const key of keys) {
          const observers = this.observers.get(key);
          observers?.delete(subscriber);
          if (!observers?.size) this.observers.delete(key);
        }
      };
    });
    return cards.pipe(
      distinctUntilChanged<Vcard>(EqualityHelper.equals),
      within(timeoutMsecs, `the card of ${keys.join()}`),
    );
  }

  getVcard(timeoutMsecs: number, contactId?: number, jid?: string): Promise<Vcard> {
    return firstValueFrom(this.observeVcard(timeoutMsecs, contactId, jid));
  }

  refresh(contactId?: number): void {
    // The chat tells of its people's new cards by itself.
    if (contactId && !this.fromChat.has(contactId)) this.request(contactId);
  }

  destroy(): void {
    for (const remove of this.removers) remove?.();
    this.stopRetry?.();
  }

  private request(contactId = 0, jid?: string): void {
    if (contactId <= 0) {
      if (jid) this.sources.chat?.requestVcardsByJid([jid]);
      return;
    }
    if (this.waiting.has(contactId) || this.requested.has(contactId)) return;
    if (!this.waiting.size) this.clock.after(batchMsecs, () => void this.requestWaiting());
    this.waiting.add(contactId);
  }

  private async requestWaiting(): Promise<void> {
    const { contacts } = this.sources;
    if (!contacts) return;
    const ids = [...this.waiting];
    this.waiting.clear();
    for (const id of ids) this.requested.add(id);
    try {
      const request = requestByIds(ids, {
        fieldList: ['ApiList', 'ApiDetails'],
        queryEntityDisplays: true,
      });
      const { full = [] } = await contacts.query(request);
      for (const contact of full) this.enterContact(contact as Contact);
    } catch (error) {
      log.reason('Business cards cannot be read', error)();
      this.stopRetry ??= this.clock.after(retryMsecs, () => this.retry());
    }
    for (const id of ids) this.requested.delete(id);
  }

  /** For whoever still looks at somebody unknown. */
  private retry(): void {
    this.stopRetry = undefined;
    for (const key of this.observers.keys())
      if (typeof key === 'number' && !this.merged.has(key)) this.request(key);
  }

  private enterContact(contact: Contact): void {
    const card = this.cardOf(contact);
    if (card) this.enter(card, this.fromContacts, this.fromChat);
  }

  private cardOf(contact: Contact): Vcard | undefined {
    const { displays, shortCompanyNames } = this.sources;
    const context = {
      displays,
      known: this.getVcardCached(contact.id),
      shortCompanyName: shortCompanyNames?.value,
    };
    if (contact instanceof Person) return personCard(contact, context);
    return contact instanceof Company ? companyCard(contact, context) : undefined;
  }

  /** What others asked for need not be complete, so nothing goes because of it. */
  private learn(content: unknown): void {
    for (const contact of content instanceof DaoQueryResponse ? (content.full ?? []) : []) {
      const known = contact instanceof Contact ? this.fromContacts.get(contact.id) : undefined;
      const card = known && this.cardOf(contact as Contact);
      if (card) this.enter(withGapsFilled(card, known), this.fromContacts, this.fromChat);
    }
  }

  private enter(card: Vcard, own: Map<number | string, Vcard>, other: Map<number | string, Vcard>): void {
    const [contactId, jid] = isPersonCard(card) ? [card.personId, card.jid] : [card.contactId];
    const keys = keysOf(jid, contactId);
    for (const key of keys) own.set(key, card);
    const stored = keys.map((key) => other.get(key)).find((found) => found);
    const merged = mergeVcards(card, stored) ?? card;
    this.updated.trigger(merged);
    for (const key of keys) {
      if (EqualityHelper.equals(this.merged.get(key), merged)) continue;
      this.merged.set(key, merged);
      for (const observer of [...(this.observers.get(key) ?? [])]) observer.next(merged);
    }
  }
}
