import { getAccount } from '../phone-number/account';
import {
  emergencyNumberLabel,
  getEmergencyNumberIdentification,
  isEmergencyNumber,
  mayCallForHelp,
} from '../phone-number/emergency';
import { nationalize, normalizeNumberPreserveBlanks } from '../phone-number/grouping';
import { getOnlyDigits, isNumberMatch, normalizeNumber } from '../phone-number/normalize';
import { isPlainNumber, isSpecialNumber, isValidPhoneNumber, readNumber } from '../phone-number/validity';

export type { NumberContext } from '../phone-number/normalize';

/** Reads numbers as people write them, and compares them however they are written. */
export const PhonenumberHelper = {
  emergencyNumberLabel,
  getAccount,
  getEmergencyNumberIdentification,
  getOnlyDigits,
  isEmergencyNumber,
  isNumberMatch,
  isPlainNumber,
  isSpecialNumber,
  isValidPhoneNumber,
  mayCallForHelp,
  nationalize,
  normalizeNumber,
  normalizeNumberPreserveBlanks,
  readNumber,
};
