import { computed, inject, type Signal } from '@angular/core';
import { isSpecialNumber } from '../../../foundation/contract/phone-numbers';
import { TranslateService } from '../../../foundation/contract/texts';
import { PhoneNumberService } from '../../timeline/contract/phone-numbers';
import { AvatarInfoService } from '../contract/avatar-info';
import type { VcardPhoneNumber } from '../contract/dial-card';
import { EntityDisplayService } from '../contract/entity-display';
import { PresenceService } from '../contract/presence';
import { isPersonCard, type Vcard, VcardService } from '../contract/vcards';
import { latestOf } from '../shared/latest-of';
import { createLines } from './card-lines';

/** Gathers what is known of a card's target, and follows it. */
export function injectSubject(target: Signal<VcardPhoneNumber>) {
  const vcards = inject(VcardService);
  const presence = inject(PresenceService);
  const avatars = inject(AvatarInfoService);
  const displays = inject(EntityDisplayService);
  const texts = inject(TranslateService);

  /** Persons and companies share their ids. */
  const contactId = computed(() => target().personId || target().companyId || 0);
  const jid = computed(() => target().jid);
  const routeId = computed(() => target().routeId ?? 0);

  const known = latestOf(() =>
    contactId() || jid() ? vcards.observeVcard(0, contactId(), jid()) : undefined,
  );
  const vcard = computed(() => known() ?? target().vcard);
  const person = latestOf(() =>
    jid() || target().personId ? presence.observePersonPresence(jid(), target().personId, 0) : undefined,
  );
  const route = latestOf(() => (routeId() ? presence.observeRoutePresence(0, routeId()) : undefined));
  const info = latestOf(() =>
    contactId() || jid() ? avatars.observeAvatarInfo(contactId(), jid(), { timeoutMsecs: 0 }) : undefined,
  );

  const numbers = inject(PhoneNumberService, { optional: true });
  /** Such as the one that records a greeting, which only the server understands. */
  const special = latestOf(() => {
    const { phoneNumber = '' } = target();
    return isSpecialNumber(phoneNumber) ? numbers?.resolveObserve(phoneNumber) : undefined;
  });

  const name = computed(
    () =>
      info()?.displayName ||
      person()?.displayName ||
      route()?.displayName ||
      displays.get('Contact', contactId())?.fullDisplay ||
      nameOf(target().vcard) ||
      special()?.displayName ||
      target().phoneNumber ||
      '',
  );
  /** What stands below the name. */
  const details = computed(() => {
    const card = vcard();
    const { additionalInfo } = target().options ?? {};
    const kind = route()?.routeBuddy?.routeType;
    const kindOfLine = kind && texts.getTranslation(`people.${kind}`);
    const ofPerson = isPersonCard(card) ? [card.position, card.companyName] : [];
    return [...ofPerson, routeId() ? kindOfLine : undefined, additionalInfo].filter((text) => !!text);
  });
  const lines = computed(() =>
    createLines({
      vcard: vcard(),
      person: person(),
      route: route(),
      number: special() ? undefined : target().phoneNumber,
    }),
  );
  return { contactId, vcard, person, route, info, name, details, lines };
}

const nameOf = (card: Vcard | undefined) => (isPersonCard(card) ? card.fullDisplay : card?.name);
