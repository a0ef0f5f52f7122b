import { computed, inject, type Signal, signal } from '@angular/core';
import type { CallParticipant } from '#api/messages/active-calls';
import { CachingLocalAddressbookService } from '#features/addressbooks/contract/number-owners';
import { nameOfParty } from '#features/calls/shared/names-of-parties';
import { TranslateService } from '#foundation/contract/texts';
import { AddressbookEntry } from '#host/contract/addressbooks';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { SpecialNumbers } from '../numbers/special-numbers';
import { numberOf } from './describe-call';

const isUnknownOutside = (party: CallParticipant) =>
  !!party.externalNumber &&
  !party.internalNumber &&
  !(party.displayPersonId > 0) &&
  !(party.displayCompanyId > 0);

/** Who it is by the address books of this computer, where the server knows nobody. */
export function injectLocalOwner(
  party: () => CallParticipant | undefined,
): Signal<AddressbookEntry | undefined> {
  const owners = inject(CachingLocalAddressbookService, { optional: true });
  const answers = signal(0);
  return computed(() => {
    const one = party();
    answers();
    if (!one || one.anonymous || !isUnknownOutside(one)) return undefined;
    return owners?.findByNumberCached(one.externalNumber!, () => answers.update((count) => count + 1))?.entry;
  });
}

/** What somebody at a past call is called: by the server, by the address books of this computer, or else by number. */
export function injectPartyName(
  party: () => CallParticipant | undefined,
  owner = injectLocalOwner(party),
): Signal<string | undefined> {
  const displays = inject(EntityDisplayService, { optional: true });
  const special = inject(SpecialNumbers);
  const texts = inject(TranslateService);
  const user = dataEventToSignal(inject(RightsService).onUser);
  return computed(() => {
    const one = party();
    if (!one || one.anonymous) return undefined;
    const entry = owner();
    const known = entry && AddressbookEntry.getDisplayName(entry, user()?.settings?.sortPersonsByLastName);
    const contact = one.displayPersonId || one.displayCompanyId;
    const name = known || nameOfParty(one, texts) || displays?.get('Contact', contact)?.fullDisplay;
    return name || special.nameOf(numberOf(one) ?? '') || undefined;
  });
}
