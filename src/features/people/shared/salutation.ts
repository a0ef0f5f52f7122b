import { computed, Injectable, inject, type Signal } from '@angular/core';
import { TranslateService } from '#foundation/contract/texts';
import { injectSetting, type StoredSettingInfo } from '#ui/frame/contract/settings-store';
import { dataEventToSignal, latestOf } from '#ui/frame/contract/signals';
import { isPersonCard, VcardService } from '../contract/vcards';

export const showCallParticipantSalutation: StoredSettingInfo<boolean> = {
  key: 'showCallParticipantSalutation',
  storeLocation: 'Server',
  defaultValue: false,
};

@Injectable({ providedIn: 'root' })
class SalutationChoice {
  readonly isWanted = dataEventToSignal(injectSetting(showCallParticipantSalutation));
}

/** "Ms" or "Mr", to stand before the name of somebody in a call; empty unless the user wants it. */
export function injectSalutation(personId: () => number | undefined): Signal<string> {
  const { isWanted } = inject(SalutationChoice);
  const vcards = inject(VcardService, { optional: true });
  const texts = inject(TranslateService);
  const card = latestOf(() => {
    const id = isWanted() ? personId() : undefined;
    return id ? vcards?.observeVcard(VcardService.DEFAULT_TIMEOUT_MSECS, id) : undefined;
  });
  return computed(() => {
    const known = card();
    const gender = isPersonCard(known) ? known.gender : 'Unspecified';
    return gender === 'Female' || gender === 'Male' ? texts.getTranslation(`Salutation.${gender}`) : '';
  });
}
