import { getAccount } from './account';
import { isSpecialNumber } from './validity';

/** How numbers are dialled from a line. */
export interface NumberContext {
  readonly countryCode?: string;
  readonly cityCode?: string;
  /** Dialled to get an outside line. */
  readonly prefix?: string;
}

/** Where a line does not say in which country it is. */
export const defaultCountryCode = '49';

export const getOnlyDigits = (text: string) => text.replaceAll(/\D/g, '');

/** The one form of a number in which it can be compared; internal numbers and codes stay as they are dialled. */
export function normalizeNumber(number: string | undefined, context: NumberContext = {}): string | undefined {
  const trimmed = number?.trim();
  if (!trimmed || isSpecialNumber(trimmed)) return trimmed || undefined;
  const compact = trimmed.replaceAll(/\s/g, '').replace('(0)', '');
  if (/^[^\d+]*\+[^\d+]*\d[^+]*$/.test(compact)) return `+${getOnlyDigits(compact)}`;
  if (/^[*#]/.test(compact)) return compact.replaceAll(/[^\d*#]/g, '');

  const digits = getOnlyDigits(compact);
  const { prefix = '', cityCode, countryCode } = context;
  const isInternal = prefix ? !digits.startsWith(prefix) : digits.length <= 5;
  if (!digits || isInternal) return digits || undefined;
  const outside = digits.slice(prefix.length);
  // Free of charge in many countries, but in none of them behind a country code.
  if (outside.startsWith('00800')) return digits;
  if (outside.startsWith('00')) return `+${outside.slice(2)}`;
  const country = `+${countryCode || defaultCountryCode}`;
  if (outside.startsWith('0')) return country + outside.slice(1);
  return cityCode ? country + cityCode + outside : digits;
}

/** Whether two numbers lead to the same party. */
export function isNumberMatch(
  a: string | undefined,
  b: string | undefined,
  context: NumberContext = {},
): boolean {
  // Contacts hold numbers without the prefix that is dialled here.
  const forms = (number: string | undefined) =>
    [context, { ...context, prefix: undefined }].flatMap(
      (each) => normalizeNumber(getAccount(number), each)?.toLowerCase() ?? [],
    );
  const others = forms(b);
  return forms(a).some((form) => others.includes(form));
}
