import { concat, defer, from, type Observable, of } from 'rxjs';
import type { TelephoneNumberClientService } from '#api/clients/functions';
import { NumberActionResolve } from '#api/messages/active-calls';
import type { VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import type { User } from '#api/messages/users';
import type { CachingLocalAddressbookService } from '#features/addressbooks/contract/number-owners';
import { NumberContextHelper } from '#features/calls/contract/number-context';
import type { PresenceService } from '#features/people/contract/presence';
import { EqualityHelper } from '#foundation/contract/equality';
import type { IDataEvent, Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { type NumberContext, PhonenumberHelper } from '#foundation/contract/phone-numbers';
import type { TranslateService } from '#foundation/contract/texts';
import { LruCache } from '#foundation/lru-cache';
import { Address, AddressbookEntry } from '#host/contract/addressbooks';
import type { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { type PhoneNumberResolution, PhoneNumberService } from '../contract/phone-numbers';
import { KnownRoutes } from './known-routes';

const log = getLogger('PhoneNumberService');

const mostAnswers = 300;
const lifetimeMsecs = 300_000;

export interface NumberSurroundings {
  readonly client: TelephoneNumberClientService;
  readonly people: PresenceService;
  readonly displays: Pick<EntityDisplayService, 'get'>;
  readonly telephony: IDataEvent<VoipSettingsInfoResponse>;
  readonly user: IDataEvent<User>;
  readonly texts: Pick<TranslateService, 'getTranslation'>;
  /** The address books of this computer, where there are any. */
  readonly localOwners?: Pick<CachingLocalAddressbookService, 'findByNumber'>;
  /** What people read in place of a number that only the server understands. */
  readonly nameOfSpecial: (number: string) => string;
}

const ofNobody = { routeId: 0, companyId: 0, personId: 0 };
const keyOf = (number: string) => number.replaceAll(/\s/g, '');

export class PhoneNumberServiceImpl extends PhoneNumberService {
  private readonly known = new KnownRoutes();
  private readonly answers = new LruCache<string, PhoneNumberResolution>(mostAnswers, lifetimeMsecs);
  private readonly pending = new Map<string, Promise<PhoneNumberResolution>>();
  private readonly removers: readonly Remover[];
  private dialling: unknown;
  private sortByLastName = false;

  constructor(private readonly around: NumberSurroundings) {
    super();
    this.removers = [
      around.client.api.onQueryContentFromServer.on(({ content }) => this.known.learn(content)),
      around.telephony.on((info) => {
        const dialling = [info.activeRouteId, NumberContextHelper.getNumberContext(info)];
        // From another line, the same digits may lead elsewhere.
        if (!EqualityHelper.equals(dialling, this.dialling)) this.answers.clear();
        this.dialling = dialling;
      }),
      around.user.on(({ settings }) => {
        const sortByLastName = !!settings?.sortRoutesByLastName;
        if (sortByLastName !== this.sortByLastName) this.answers.clear();
        this.sortByLastName = sortByLastName;
      }),
    ];
  }

  destroy(): void {
    for (const remove of this.removers) remove();
  }

  async resolve(number: string): Promise<PhoneNumberResolution | undefined> {
    if (!number.trim()) return undefined;
    const known = this.immediateResolve(number);
    return known ?? (PhonenumberHelper.isValidPhoneNumber(number) ? this.lookUp(number) : undefined);
  }

  resolveObserve(number: string): Observable<PhoneNumberResolution> {
    return defer(() => {
      const known = this.immediateResolve(number);
      if (known) return of(known);
      const numberType = PhonenumberHelper.isValidPhoneNumber(number) ? 'External' : 'Invalid';
      const first = { ...this.normalized(number), source: 'Normalize', numberType, ...ofNobody } as const;
      return PhonenumberHelper.isValidPhoneNumber(number)
        ? concat(of(first), from(this.lookUp(number)))
        : of(first);
    });
  }

  async isInternalNumber(number: string): Promise<boolean> {
    return (await this.resolve(number))?.numberType === 'Internal';
  }

  async isPublicNumber(number: string): Promise<boolean> {
    const text = number.trim();
    if (!text) return false;
    if (number.startsWith('+')) return true;
    const matches = (other: string | undefined) =>
      !!other && PhonenumberHelper.isNumberMatch(number, other, this.context);
    const { routes = [] } = this.around.people.onPresenceContactList.value ?? {};
    if (routes.some(({ internalNumber }) => matches(internalNumber))) return false;
    if (this.known.preferredIdentities().some(matches)) return true;
    if (NumberContextHelper.emergencyNumberLabel(number, this.around.telephony.value)) return false;
    return text.length >= 3 && /^[1-9][\d\s]*$/.test(number);
  }

  private get context(): NumberContext | undefined {
    return NumberContextHelper.getNumberContext(this.around.telephony.value);
  }

  /** From what this window knows; the presence list before anything else. */
  private immediateResolve(number: string): PhoneNumberResolution | undefined {
    if (PhonenumberHelper.isSpecialNumber(number)) {
      const displayName = this.around.nameOfSpecial(number);
      const same = { resolvedNumber: number, normalizedNumber: number, displayNumber: number };
      return { source: 'Normalize', numberType: 'Special', ...same, displayName, ...ofNobody };
    }
    return (
      this.fromPresence(number) ??
      this.fromKnownRoutes(number) ??
      this.fromEmergency(number) ??
      this.answers.get(keyOf(number))
    );
  }

  private fromPresence(number: string): PhoneNumberResolution | undefined {
    const { people } = this.around;
    const { routes = [], contacts = [] } = people.onPresenceContactList.value ?? {};
    const matches = (other: string | undefined) =>
      !!other && PhonenumberHelper.isNumberMatch(number, other, this.context);
    const found = (resolvedNumber: string, whose: Partial<PhoneNumberResolution>) =>
      ({
        ...this.normalized(resolvedNumber),
        displayNumber: resolvedNumber,
        source: 'Presence',
        numberType: 'Internal',
        ...ofNobody,
        ...whose,
      }) as const;
    for (const { displayName, internalNumber, numbers = [], personId, routeId } of routes) {
      const match = [internalNumber, ...numbers].find(matches);
      if (match) return found(match, { displayName, personId, routeId });
    }
    for (const { jid, personId } of contacts) {
      const person = people.getPersonPresenceCached(jid, personId);
      if (person && matches(person.internalNumber)) {
        return found(person.internalNumber, {
          displayName: person.displayName,
          personId: person.personId ?? 0,
        });
      }
    }
    return undefined;
  }

  private fromKnownRoutes(number: string): PhoneNumberResolution | undefined {
    for (const { numbers, ...ids } of this.known.all()) {
      const match = numbers.find((other) => PhonenumberHelper.isNumberMatch(number, other, this.context));
      if (!match) continue;
      const displayName = this.around.displays.get('Route', ids.routeId)?.fullDisplay;
      return {
        ...this.normalized(match),
        source: 'KnownRoutes',
        numberType: 'Internal',
        displayName,
        ...ids,
      };
    }
    return undefined;
  }

  private fromEmergency(number: string): PhoneNumberResolution | undefined {
    const label = NumberContextHelper.emergencyNumberLabel(number, this.around.telephony.value);
    if (!label) return undefined;
    const same = { resolvedNumber: number, normalizedNumber: number, displayNumber: number };
    const displayName = this.around.texts.getTranslation(label);
    return { source: 'Emergency', numberType: 'Emergency', ...same, displayName, ...ofNobody };
  }

  private async lookUp(number: string): Promise<PhoneNumberResolution> {
    return (await this.resolveLocal(number)) ?? this.resolveServer(number);
  }

  private async resolveLocal(number: string): Promise<PhoneNumberResolution | undefined> {
    const normalized = PhonenumberHelper.normalizeNumber(number, this.context);
    const owner = await this.around.localOwners?.findByNumber(normalized ?? '').catch((error) => {
      log.reason('Whose number this is, by the local address books', error)();
    });
    if (!owner) return undefined;
    const { entry, addressbookName } = owner;
    // Contacts hold numbers without the prefix that is dialled here.
    const context = { ...this.context, prefix: undefined };
    const written = Address.numbers(entry.address).find((own) =>
      PhonenumberHelper.isNumberMatch(own, normalized, context),
    );
    return {
      ...this.normalized(written ?? number, context),
      source: 'LocalAddress',
      numberType: 'External',
      displayName: AddressbookEntry.getDisplayName(entry, this.sortByLastName),
      ...ofNobody,
      addressbookEntry: entry,
      addressbookName,
    };
  }

  /** Whoever asks for the same number meanwhile waits for the same answer. */
  private resolveServer(number: string): Promise<PhoneNumberResolution> {
    const key = keyOf(number);
    const running = this.pending.get(key) ?? this.askServer(number).finally(() => this.pending.delete(key));
    this.pending.set(key, running);
    return running;
  }

  private async askServer(number: string): Promise<PhoneNumberResolution> {
    const { dialling } = this;
    try {
      const answer = await this.around.client.resolve(
        NumberActionResolve.of({ number: PhonenumberHelper.readNumber(number) }),
      );
      const {
        numberType = 'External',
        resolvedNumber,
        normalizedNumber,
        displayNumber,
        displayName,
      } = answer;
      const { routeId, companyId, personId } = answer;
      const texts = { resolvedNumber, normalizedNumber, displayNumber, displayName };
      const resolution = { source: 'Server', numberType, ...texts, routeId, companyId, personId } as const;
      if (dialling === this.dialling) this.answers.set(keyOf(number), resolution);
      return resolution;
    } catch (error) {
      log.reason('Whose number this is', error)();
      return { ...this.normalized(number), source: 'Normalize', numberType: 'Invalid', ...ofNobody };
    }
  }

  private normalized(number: string, context = this.context) {
    return {
      resolvedNumber: number,
      normalizedNumber: PhonenumberHelper.normalizeNumber(number, context),
      displayNumber: PhonenumberHelper.normalizeNumberPreserveBlanks(number, context),
    };
  }
}
