import { countryCodeOf } from './country-codes';
import { isEmergencyNumber } from './emergency';
import { type NumberContext, normalizeNumber } from './normalize';
import { isSpecialNumber } from './validity';

/** Keeps the groups in which somebody has written the number. */
export function normalizeNumberPreserveBlanks(
  number: string | undefined,
  context?: NumberContext,
): string | undefined {
  const written = number?.trim();
  if (!written) return undefined;
  if (/^[+*#]/.test(written) || isSpecialNumber(written) || isEmergencyNumber(written, context))
    return written;
  const normalized = normalizeNumber(written, context);
  if (!normalized) return undefined;

  const code = normalized.startsWith('+') ? countryCodeOf(normalized.slice(1)) : undefined;
  const rest = code ? normalized.slice(code.length + 1) : normalized;
  const { length, from } = commonEnd(rest, written);
  if (!length) return rest;
  const groups = written
    .slice(from)
    .replaceAll(/[^\d-]+/g, ' ')
    .trim();
  const head = [code && `+${code}`, rest.slice(0, rest.length - length)].filter(Boolean).join(' ');
  if (!head || !groups) return head || groups;
  return head === '+' ? head + groups : `${head} ${groups}`;
}

/** How many digits the two have in common at their ends, and where these begin in what was written. */
function commonEnd(digits: string, written: string): { length: number; from: number } {
  let length = 0;
  let from = written.length;
  for (let i = written.length - 1; i >= 0 && length < digits.length; i--) {
    const character = written.charAt(i);
    if (/\D/.test(character)) continue;
    if (character !== digits.at(-1 - length)) break;
    length++;
    from = i;
  }
  return { length, from };
}

/** As it is dialled within its country. */
export function nationalize(number: string): string {
  const [, international] = /^(?:\+|00(?!0))(.*)/.exec(number) ?? [];
  const code = number.trim().length > 3 && international && countryCodeOf(international);
  return code ? `0${international.slice(code.length)}` : number;
}
