export { getAccount } from '../phone-number/account';
export {
  type EmergencyNumber,
  emergencyNumberLabel,
  getEmergencyNumberIdentification,
  isEmergencyNumber,
} from '../phone-number/emergency';
export { nationalize, normalizeNumberPreserveBlanks } from '../phone-number/grouping';
export {
  getOnlyDigits,
  isNumberMatch,
  type NumberContext,
  normalizeNumber,
} from '../phone-number/normalize';
export { type AllowedNumbers, isSpecialNumber, isValidPhoneNumber } from '../phone-number/validity';
