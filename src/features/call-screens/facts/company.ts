import { computed, inject, type Signal } from '@angular/core';
import type { ParticipantDisplay } from '#features/calls/contract/call-model';
import { injectOutsideCompany } from '#features/people/shared/outside-company';
import { shownName } from '#foundation/contract/formats';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { latestOf } from '#ui/frame/contract/signals';
import { partyName } from '../shared/call-state';

/**
 * Where somebody calls from; nothing when it is all that is known of them. In some windows, the names come a moment later
 * than the call.
 */
export function injectCompany(party: () => ParticipantDisplay | undefined): Signal<string | undefined> {
  const displays = inject(EntityDisplayService);
  const companyOf = injectOutsideCompany();
  const id = computed(() => party()?.displayCompanyId);
  const known = latestOf(() => (id() ? displays.observeById('Contact', id()!) : undefined));
  return computed(() => {
    known();
    const company = shownName(party()?.addressbookEntry?.companyName) || companyOf(id())?.fullDisplay;
    return company === partyName(party()) ? undefined : company;
  });
}
