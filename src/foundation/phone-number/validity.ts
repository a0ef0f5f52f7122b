/** Numbers that stand for something on the server; the first ones are followed by its id. */
const special = /^(?:(?:listen|record|mediafile|adhocconference|roomconference)[\d-]+$|alwaystransfer)/i;

export const isSpecialNumber = (number: string | undefined) => special.test(number ?? '');

/** As it is typed on a telephone: letters, websites and contacts have other dashes, signs that nobody sees, and "Tel." before it. */
export const readNumber = (text: string): string =>
  text
    .replaceAll(/[\u00ad\u200b-\u200f\u202a-\u202e\u2060-\u2069\ufeff]/g, '')
    .replaceAll(/[\u2010-\u2015\u2212]/g, '-')
    .replaceAll(/\s/g, ' ')
    .replace(
      /^ *(?:callto|fax|fon|mob(?:ile?)?|phone|tel(?:efax|efon)?)(?: ?[.:]+| (?=[+(0])) *(?:\/\/)?(?=[+(\d*#])/i,
      '',
    )
    .replace(/[,;]\s*$/, '');

export interface AllowedNumbers {
  readonly dialCodes?: boolean;
  readonly hashCodes?: boolean;
  readonly references?: boolean;
  readonly alphanumeric?: boolean;
}

/** Whether it can be dialled. */
export function isValidPhoneNumber(
  number: string | undefined,
  { dialCodes = true, hashCodes = true, references = true, alphanumeric = true }: AllowedNumbers = {},
): boolean {
  const text = readNumber(number ?? '').trim();
  return (
    (dialCodes && /^\*\d/.test(text)) ||
    (hashCodes && text.startsWith('#')) ||
    (references && isSpecialNumber(text)) ||
    // Such as 0800 FLOWERS or 0221 4710-141 (Anna); "100 Tage" and "3M" are names.
    (alphanumeric && /^(?:\+\d|0[789]00|1-800|0(?:[\s()/.-]*\d){4})[\da-z\s()/.-]*$/i.test(text)) ||
    /^\+?[\s(]*\d[\d\s()/.-]*$/.test(text)
  );
}

/** Letters make it a name, unless nobody is called so: who types "0800 Service" or "#service" may look for a line or a room. */
export const isPlainNumber = (text: string | undefined) =>
  isValidPhoneNumber(text, { alphanumeric: false }) && !/^\s*#\p{L}/u.test(text ?? '');
