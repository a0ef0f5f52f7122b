import { FieldTypes } from '../contract/field-types';
import { plainFields } from '../contract/fields';

export interface SampleRoom {
  readonly id: number;
  readonly name: string;
  readonly seats?: number;
  readonly price?: number;
  readonly opens?: Date;
  readonly since?: Date;
  readonly kind: string;
  readonly bookable: boolean;
  readonly notes?: string;
  readonly names_i18n: ReadonlyMap<string, string>;
  readonly numbers: readonly string[];
  readonly singleselect?: string;
  readonly multiselect: readonly string[];
  readonly timezone?: string;
  readonly locale?: string;
}

const kinds = { Meeting: 'Meeting', Workshop: 'Workshop', Quiet: 'Quiet' };

const label = (name: string) => `forms.sample.${name}`;

/** One field of each type. */
export const roomFields = plainFields([
  { name: 'name', type: FieldTypes.StringNotNull(30), labelKey: label('name') },
  { name: 'kind', type: FieldTypes.EnumNotNull(kinds, 'forms.sample.kind.'), labelKey: label('kind') },
  { name: 'seats', type: FieldTypes.IntNull({ min: 1, max: 400 }), labelKey: label('seats') },
  {
    name: 'price',
    type: FieldTypes.FloatNull({ min: 0, minFractionDigits: 2, maxFractionDigits: 2, unit: '€' }),
    labelKey: label('price'),
  },
  { name: 'since', type: FieldTypes.DateNull, labelKey: label('since') },
  { name: 'opens', type: FieldTypes.TimeNull, labelKey: label('opens') },
  { name: 'names', type: FieldTypes.I18N, labelKey: label('names') },
  { name: 'numbers', type: FieldTypes.Set(FieldTypes.StringNull()), labelKey: label('numbers') },
  {
    name: 'notes',
    type: FieldTypes.StringNull(0, { multiline: true, emptyAllowed: false }),
    labelKey: label('notes'),
  },
  { name: 'bookable', type: FieldTypes.BooleanNotNull, labelKey: label('bookable') },
  { name: 'singleselect', type: FieldTypes.StringNull() },
  { name: 'multiselect', type: FieldTypes.Set(FieldTypes.StringNull()) },
  { name: 'timezone', type: FieldTypes.StringNull(100, { contentType: 'TimeZone' }) },
  { name: 'locale', type: FieldTypes.StringNull(10, { contentType: 'Locale' }) },
]);

export const options = Array.from({ length: 10 }, (_, digit) => [`test${digit}`, `xyz${digit}`]).flat();

const names = ['Nordlicht', 'Kantine', 'Werkstatt', 'Bibliothek', 'Dachgarten', 'Atelier', 'Lotsenhaus'];
const members = Object.keys(kinds);

export function sampleRoom(id: number): SampleRoom {
  const name = `${names[id % names.length]} ${id}`;
  return {
    id,
    name,
    kind: members[id % members.length] ?? '',
    seats: 4 + ((id * 7) % 60),
    price: id % 3 ? id * 1.5 : undefined,
    since: new Date(2000 + (id % 26), id % 12, 1 + (id % 28)),
    opens: new Date(2026, 0, 1, 7 + (id % 4), 30),
    bookable: id % 4 !== 0,
    names_i18n: new Map([
      ['de', name],
      ['en', `Room ${id}`],
    ]),
    numbers: [`${100 + (id % 900)}`],
    singleselect: `test${id % 10}`,
    multiselect: [`test${id % 10}`, 'xyz0'],
    timezone: 'Europe/Berlin',
    locale: 'de',
  };
}
