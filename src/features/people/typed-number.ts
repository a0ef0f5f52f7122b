import { computed, inject } from '@angular/core';
import { CallInitiationHelper } from '#features/calls/contract/call-initiation';
import { PhoneNumberService } from '#features/timeline/contract/phone-numbers';
import { PhonenumberHelper } from '#foundation/contract/phone-numbers';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { latestOf } from '#ui/frame/contract/signals';

/** Older servers call everything invalid that they don't know. */
const injectTellsInvalid = () => inject(AccessCheckerService).hasMinApiVersion('2.2.249');

/** Whose number a text is, and whether it can be called: first by its look, then by what the server knows. Runs where `inject` works. */
export function injectTypedNumber(text: () => string) {
  const numbers = inject(PhoneNumberService, { optional: true });
  const calls = inject(CallInitiationHelper);
  const tellsInvalid = injectTellsInvalid();
  const looksSo = computed(() => PhonenumberHelper.isValidPhoneNumber(text()));
  const resolved = latestOf(() => (looksSo() ? numbers?.resolveObserve(text()) : undefined));
  return {
    resolved,
    canCall: computed(
      () =>
        looksSo() &&
        (!tellsInvalid || resolved()?.numberType !== 'Invalid' || calls.isEmergency(text().trim())),
    ),
  };
}

/** Enter right after typing calls a number, before anything was found; answers whether it was one. Runs where `inject` works. */
export function injectCallTyped(text: () => string) {
  const numbers = inject(PhoneNumberService, { optional: true });
  const calls = inject(CallInitiationHelper);
  const tellsInvalid = injectTellsInvalid();
  return async (started: () => void): Promise<boolean> => {
    const number = text().trim();
    if (!PhonenumberHelper.isPlainNumber(number)) return false;
    const resolved = tellsInvalid && !calls.isEmergency(number) ? await numbers?.resolve(number) : undefined;
    if (resolved?.numberType === 'Invalid') return false;
    // Whoever goes on typing meanwhile wants another number.
    if (text().trim() === number) calls.call(number, { started });
    return true;
  };
}
