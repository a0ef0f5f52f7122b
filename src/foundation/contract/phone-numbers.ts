export { emergencyNumberLabel, getEmergencyNumberIdentification } from '../phone-number/emergency';
export { nationalize, normalizeNumberPreserveBlanks } from '../phone-number/grouping';
export {
  getOnlyDigits,
  isNumberMatch,
  type NumberContext,
  normalizeNumber,
} from '../phone-number/normalize';
export { isSpecialNumber, isValidPhoneNumber } from '../phone-number/validity';
