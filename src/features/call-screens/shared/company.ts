import { computed, inject, type Signal } from '@angular/core';
import type { ParticipantDisplay } from '#features/calls/contract/call-model';
import { latestOf } from '#features/people/shared/latest-of';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { companyOf } from './call-state';

/** Where somebody calls from. In some windows, the names come a moment later than the call. */
export function injectCompany(party: () => ParticipantDisplay | undefined): Signal<string | undefined> {
  const displays = inject(EntityDisplayService);
  const id = computed(() => party()?.displayCompanyId);
  const known = latestOf(() => (id() ? displays.observeById('Company', id()!) : undefined));
  return computed(() => {
    known();
    return companyOf(party(), displays);
  });
}
