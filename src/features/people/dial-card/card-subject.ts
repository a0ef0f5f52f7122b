/*
 * Turns the target of a dial card into signals that follow it: ids, card, presence, picture, name,
 * details and lines. Data runs from the target through a number lookup into the ids, from the ids
 * into what the services observe, and from there into what is shown. What the target names itself
 * goes before what the lookup finds. The function injects its services, so it has to be called in
 * an injection context.
 */
import { computed, effect, inject, type Signal } from '@angular/core';
import { cardOfEntry } from '#features/addressbooks/contract/search';
import { NumberContextHelper } from '#features/calls/contract/number-context';
import { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import { PhonenumberHelper } from '#foundation/contract/phone-numbers';
import { TranslateService } from '#foundation/contract/texts';
import { AddressbookEntry } from '#host/contract/addressbooks';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { dataEventToSignal, latestOf } from '#ui/frame/contract/signals';
import { AvatarInfoService } from '../contract/avatar-info';
import type { VcardPhoneNumber } from '../contract/dial-card';
import { PresenceService } from '../contract/presence';
import { isPersonCard, type Vcard, VcardService } from '../contract/vcards';
import { injectTypedNumber } from '../typed-number';
import { createLines, isSameValue } from './card-lines';

export type KnownSubject = ReturnType<typeof injectSubject>;

/** Gathers what is known of a card's target, and follows it. */
export function injectSubject(target: Signal<VcardPhoneNumber>) {
  const vcards = inject(VcardService);
  const presence = inject(PresenceService);
  const avatars = inject(AvatarInfoService);
  const displays = inject(EntityDisplayService);
  const texts = inject(TranslateService);

  /** Whose number it is, where the card was opened for nothing else; or what a special one does. */
  const { resolved } = injectTypedNumber(() => {
    // One id or a card in the target is enough to hold back its number from the lookup. A special
    // number is looked up all the same.
    const { companyId, jid, personId, phoneNumber = '', routeId, vcard } = target();
    const isKnown = companyId || jid || personId || routeId || vcard;
    return !isKnown || PhonenumberHelper.isSpecialNumber(phoneNumber) ? phoneNumber : '';
  });
  /** From an address book of this computer. */
  const entry = computed(() => resolved()?.addressbookEntry);
  // A card that comes with the target wins over one made from the address book entry.
  const given = computed(() => target().vcard ?? (entry() && cardOfEntry(entry()!)));

  // Zero stands for "no id" here and below, and || passes over it just as over undefined.
  const personId = computed(() => target().personId || resolved()?.personId || 0);
  // A person rules out a company, so at most one of the two ids is set and contactId can take
  // whichever it is. With personId 0 and companyId 5 it becomes 5; with personId 7 the company is
  // dropped.
  const companyId = computed(() => (personId() ? 0 : target().companyId || resolved()?.companyId || 0));
  /** Persons and companies share their ids. */
  const contactId = computed(() => personId() || companyId());
  const jid = computed(() => target().jid);
  /** People say more than the line that rings at them. */
  const routeId = computed(() => target().routeId || (contactId() ? 0 : (resolved()?.routeId ?? 0)));

  // With neither id nor jid there is nothing to observe, and the card given with the target has to
  // do.
  const known = latestOf(() =>
    contactId() || jid() ? vcards.observeVcard(0, contactId(), jid()) : undefined,
  );
  // Tracks contactId, so a person whom the lookup finds later is refreshed as well.
  effect(() => vcards.refresh(contactId()));
  const vcard = computed(() => known() ?? given());
  const person = latestOf(() =>
    jid() || personId() ? presence.observePersonPresence(jid(), personId(), 0) : undefined,
  );
  const route = latestOf(() => (routeId() ? presence.observeRoutePresence(0, routeId()) : undefined));
  const info = latestOf(() =>
    contactId() || jid() ? avatars.observeAvatarInfo(contactId(), jid(), { timeoutMsecs: 0 }) : undefined,
  );

  // Unlike the name below, this chain uses ??, which moves on only from null and undefined.
  const image = computed(
    () =>
      target().options?.avatarImageUrl ??
      info()?.avatarUrl ??
      (entry() && AddressbookEntry.thumbnailDataUrl(entry()!)),
  );
  // The first name that is not empty wins, from observed data down to the bare number, so the name
  // can change as answers come in.
  const name = computed(
    () =>
      info()?.displayName ||
      person()?.displayName ||
      route()?.displayName ||
      displays.get('Contact', contactId())?.fullDisplay ||
      nameOf(given()) ||
      resolved()?.displayName ||
      target().phoneNumber ||
      '',
  );
  /** What stands below the name. */
  const details = computed(() => {
    // Position and company exist for persons only, and the kind of line counts only while routeId
    // is set. The filter drops whatever is missing, so the list has no gaps.
    const card = vcard();
    const { additionalInfo } = target().options ?? {};
    const kind = route()?.routeBuddy?.routeType;
    const kindOfLine = kind && texts.getTranslation(`people.${kind}`);
    const ofPerson = isPersonCard(card) ? [card.position, card.companyName] : [];
    return [...ofPerson, routeId() ? kindOfLine : undefined, additionalInfo].filter((text) => !!text);
  });
  const telephony = dataEventToSignal(inject(VoipSettingsInfoService).voipSettingsInfo);
  const numberContext = computed(() => NumberContextHelper.getNumberContext(telephony()));
  /** The server has told who it is, or that the number is nobody's; its look alone says neither. */
  const isKnown = computed(() => {
    // With an id or jid, a card or a route has to arrive first. With none of them, the source of
    // the lookup decides.
    const isNobody = !contactId() && !jid() && !routeId();
    return !!vcard() || !!route() || (isNobody && resolved()?.source !== 'Normalize');
  });
  /** However they are written. */
  const isSameNumber = (a: string, b: string) =>
    isSameValue(a, b) || PhonenumberHelper.isNumberMatch(a, b, numberContext());
  const lines = computed(() => {
    // A special number adds no line of its own.
    const number = resolved()?.numberType === 'Special' ? undefined : target().phoneNumber;
    return createLines({ vcard: vcard(), person: person(), route: route(), number }, isSameNumber);
  });
  return {
    jid,
    personId,
    companyId,
    routeId,
    contactId,
    vcard,
    person,
    route,
    image,
    name,
    details,
    lines,
    numberContext,
    isKnown,
    isSameNumber,
  };
}

const nameOf = (card: Vcard | undefined) => (isPersonCard(card) ? card.fullDisplay : card?.name);
