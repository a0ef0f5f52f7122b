import { LruCache } from '../lru-cache';

/** Written behind the name, as letters only. */
const behindComma = new Set(
  'mdb mdl mdep mda mdhb mdbb stb wp ra fa llm dba drba phd pd privdoz ofs sj mbe kbe fba frgs'.split(' '),
);
const behind = new Set('derältere derjüngere dä dj sr senior jr junior'.split(' '));

export type TitlePosition = 'before' | 'after' | 'afterWithComma' | 'none';

export interface NamedPerson {
  readonly id?: number;
  readonly firstName?: string;
  readonly lastName?: string;
  readonly title?: string;
  readonly abbreviation?: string;
  readonly personAddress?: { readonly email?: string };
}

/** Lists ask for the same names again and again. */
const known = new LruCache<string, string>(250);

function titlePos(title: string | undefined): TitlePosition {
  const text = title?.trim().toLowerCase();
  if (!text) return 'none';
  if (/^[mb]\./.test(text)) return 'afterWithComma';
  const letters = text.replace(/[^\p{L}\p{M}]/gu, '');
  if (behindComma.has(letters)) return 'afterWithComma';
  return behind.has(letters) ? 'after' : 'before';
}

function withTitle(name: string, title: string): string {
  switch (titlePos(title)) {
    case 'before':
      return `${title} ${name}`;
    case 'after':
      return `${name} ${title}`;
    case 'afterWithComma':
      return `${name}, ${title}`;
    default:
      return name;
  }
}

function getDisplay(firstName = '', lastName = '', title = '', lastNameFirst = false): string {
  if (!firstName && !lastName) return '';
  const key = [firstName, lastName, title, Number(lastNameFirst)].join('|');
  const display =
    known.get(key) ??
    (lastNameFirst
      ? [lastName, firstName, title.trim()].filter(Boolean).join(', ')
      : withTitle([firstName, lastName].filter(Boolean).join(' '), title.trim()));
  known.set(key, display);
  return display;
}

/** The names of people, with their titles where they belong. */
export const PersonDisplayNameFormatter = {
  titlePos,
  getDisplay,

  /** Whoever has no name is known by something else. */
  getPersonDisplay(person: NamedPerson | undefined, lastNameFirst = false): string {
    if (!person) return '';
    const { firstName, lastName, title, personAddress, abbreviation, id } = person;
    const name = getDisplay(firstName, lastName, title, lastNameFirst);
    return name || personAddress?.email || abbreviation || String(id ?? '');
  },
};
