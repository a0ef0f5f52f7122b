/** The people of the sample company; whoever may log in does so under the first name. */
export interface PersonData {
  readonly id: number;
  readonly first: string;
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

type Row = readonly [
  first: string,
  last: string,
  department: string,
  extension: string,
  role?: PersonData['role'],
  position?: string,
];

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

const men = ['Jonas', 'David', 'Emil', 'Paul', 'Tobias', 'Viktor'];

export const people: readonly PersonData[] = rows.map(
  ([first, last, department, extension, role = 'user', position], index) => ({
    id: 101 + index,
    first,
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

export const departments = [...new Set(people.map(({ department }) => department))];
