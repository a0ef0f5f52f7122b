import { computed, inject, type Signal } from '@angular/core';
import { PhoneNumberService } from '#features/timeline/contract/phone-numbers';
import { PhonenumberHelper } from '#foundation/contract/phone-numbers';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { latestOf } from './latest-of';

/** Whether what somebody types can be called: first by its look, then by what the server knows. Runs where `inject` works. */
export function injectIsPhoneNumber(text: () => string): Signal<boolean> {
  const numbers = inject(PhoneNumberService, { optional: true });
  const canAsk = inject(AccessCheckerService).hasMinApiVersion('2.2.249');
  const looksSo = computed(() => PhonenumberHelper.isValidPhoneNumber(text()));
  const resolved = latestOf(() => (canAsk && looksSo() ? numbers?.resolveObserve(text()) : undefined));
  return computed(() => looksSo() && resolved()?.numberType !== 'Invalid');
}
