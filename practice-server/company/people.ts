/** The people of the sample company; whoever may log in does so under the first name. */
export interface PersonData {
  /**
   * The ids of a person's line and phones are worked out from this number alone.
   */
  readonly id: number;
  readonly first: string;
  readonly login: string;
  readonly last: string;
  readonly salutation: 'Female' | 'Male';
  readonly department: string;
  readonly extension: string;
  readonly position?: string;
  readonly role: 'admin' | 'lead' | 'user' | 'none';
  readonly secondFactor?: boolean;
  /** Some only phone. */
  readonly chats: boolean;
}

/**
 * Position comes after role, so whoever has a position must have the role spelled out too. A row
 * that ends early gets the role 'user' and no position.
 */
type Row = readonly [
  first: string,
  last: string,
  department: string,
  extension: string,
  role?: PersonData['role'],
  position?: string,
];

/**
 * The order counts: ids are 101 plus the index, so Lena in third place is 103, and a row put in
 * between would move everybody after it. First names must be unique, as they become the login and
 * other modules look people up by them.
 */
const rows: readonly Row[] = [
  ['Anna', 'Berg', 'Vertrieb', '143'],
  ['Jonas', 'Keller', 'Vertrieb', '141', 'lead', 'Vertriebsleitung Mittelstand'],
  ['Lena', 'Hartmann', 'IT und Telefonie', '120', 'admin'],
  ['David', 'Okafor', 'Vertrieb', '146'],
  ['Clara', 'Nguyen', 'Kundendienst', '154', 'lead', 'Leitung Kundendienst'],
  ['Miriam', 'Yılmaz', 'Kundendienst', '152'],
  ['Emil', 'Lindqvist', 'Kundendienst', '153'],
  ['Katharina', 'von Hohenfels-Werdenberg', 'Unternehmenskommunikation', '160'],
  ['Nele', 'Petersen', 'Empfang', '100'],
  ['Paul', 'Schreiber', 'Vertrieb', '147'],
  ['Sofia', 'Marković', 'Vertrieb', '148'],
  ['Ruth', 'Abendroth', 'Buchhaltung', '131'],
  ['Tobias', 'Brandt', 'Lager und Logistik', '172'],
  ['Ulrike', 'Feldkamp', 'Einkauf', '181', 'none'],
  ['Viktor', 'Steinmetz', 'Lager und Logistik', '173', 'none'],
  ['Wiebke', 'Thomsen', 'Personalabteilung', '190', 'none'],
];

/**
 * Matched by first name; a new man who is missing here is listed as 'Female'.
 */
const men = ['Jonas', 'David', 'Emil', 'Paul', 'Tobias', 'Viktor'];

const staff: PersonData[] = rows.map(
  ([first, last, department, extension, role = 'user', position], index) => ({
    id: 101 + index,
    first,
    login: first.toLowerCase(),
    last,
    salutation: men.includes(first) ? 'Male' : 'Female',
    department,
    extension,
    role,
    position,
    secondFactor: first === 'Clara',
    chats: first !== 'Tobias',
  }),
);

/**
 * The same array as staff, not a copy, so those hired later appear here as well. The agents are
 * filtered once at loading and do not grow.
 */
export const people: readonly PersonData[] = staff;
/** Who answers when customers call. */
export const agents = people.filter(({ department }) => department === 'Kundendienst');
/**
 * Each department once, in the order of its first appearance; hire appends to this array.
 */
export const departments = [...new Set(people.map(({ department }) => department))];

const firstNames =
  'Adrian Beate Carsten Dagmar Erik Franziska Georg Hanna Ingo Julia Klaus Laura Martin Nadine Oliver'.split(
    ' ',
  );
const lastNames =
  'Albrecht Bauer Conrad Dietrich Engel Fischer Gruber Hofmann Jung Krause Lehmann Neumann Otto'.split(' ');
/**
 * Endings that change after every 16 people, so that the 13 last names go further.
 */
const places = ['', '-Ost', '-West', '-Nord', '-Süd', 'mann', 'sen'];
const perDepartment = 100;

/** Before a server starts: a company of thousands, to see what grows with it. */
export function hire(count: number): readonly PersonData[] {
  const colleagues = Array.from({ length: count }, (_, at): PersonData => {
    // Steps of 7 through 15 first names and of 5 through 13 last names meet every name before one
    // repeats. For at = 16 that gives index 7, Hanna, and index 2 with the second ending,
    // Conrad-Ost.
    const first = firstNames[(at * 7) % firstNames.length]!;
    return {
      // Far enough apart for the devices that are numbered after them.
      id: 1_000_000 + at * 1000,
      first,
      login: `colleague${at + 1}`,
      last: lastNames[(at * 5) % lastNames.length]! + places[(at >> 4) % places.length]!,
      salutation: first.endsWith('a') || first.endsWith('e') ? 'Female' : 'Male',
      department: `Abteilung ${1 + Math.floor(at / perDepartment)}`,
      extension: String(20_000 + at),
      role: 'user',
      chats: true,
    };
  });
  // Must happen before the company is created, which reads both arrays. Numbering starts at zero
  // in each call, so ids and logins are unique only within one call.
  staff.push(...colleagues);
  departments.push(...new Set(colleagues.map(({ department }) => department)));
  return colleagues;
}
