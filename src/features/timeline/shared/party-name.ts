import { computed, inject, type Signal, signal } from '@angular/core';
import type { CallParticipant } from '#api/messages/active-calls';
import { CachingLocalAddressbookService } from '#features/addressbooks/contract/number-owners';
import { AddressbookEntry } from '#host/contract/addressbooks';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { numberOf } from './describe-call';

const isUnknownOutside = (party: CallParticipant) =>
  !!party.externalNumber &&
  !party.internalNumber &&
  !(party.displayPersonId > 0) &&
  !(party.displayCompanyId > 0);

/** What somebody at a past call is called: by the server, by the address books of this computer, or else by number. */
export function injectPartyName(party: () => CallParticipant | undefined): Signal<string | undefined> {
  const displays = inject(EntityDisplayService, { optional: true });
  const owners = inject(CachingLocalAddressbookService, { optional: true });
  const user = dataEventToSignal(inject(RightsService).onUser);
  const answers = signal(0);
  const ownerOf = (number: string) => {
    answers();
    const found = owners?.findByNumberCached(number, () => answers.update((count) => count + 1));
    return found && AddressbookEntry.getDisplayName(found.entry, user()?.settings?.sortPersonsByLastName);
  };
  return computed(() => {
    const one = party();
    if (!one || one.anonymous) return undefined;
    const known = isUnknownOutside(one) ? ownerOf(one.externalNumber!) : undefined;
    const contact = one.displayPersonId || one.displayCompanyId;
    return known || one.displayName || displays?.get('Contact', contact)?.fullDisplay || numberOf(one);
  });
}
