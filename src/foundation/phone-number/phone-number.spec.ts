import { expect, it } from 'vitest';
import { type NumberContext, PhonenumberHelper } from '../contract/phone-numbers';

const office: NumberContext = { countryCode: '49', cityCode: '221', prefix: '0' };
const vienna: NumberContext = { countryCode: '43' };

it.each<[string | undefined, string | undefined, string | undefined, NumberContext?]>([
  [undefined, undefined, undefined],
  ['  ', undefined, undefined],
  ['0221 / 12345-67', '+492211234567', '+49 221 12345-67'],
  ['(0221) 123 456', '+49221123456', '+49 221 123 456'],
  ['0221 123456', '+43221123456', '+43 221 123456', vienna],
  ['+49 (0) 221 123', '+49221123', '+49 (0) 221 123'],
  ['0049 221 123456', '+49221123456', '+49 221 123456'],
  ['00800 1234567', '008001234567', '00800 1234567'],
  ['12345', '12345', '12345'],
  ['123456', '123456', '123456'],
  ['+49+221 123456', '49221123456', '+49+221 123456'],
  ['*21# call', '*21#', '*21# call'],
  ['listen17', 'listen17', 'listen17'],
  ['0 1234567', '+492211234567', '+49 221 1234567', office],
  ['0 0221 123456', '+49221123456', '+49 221 123456', office],
  ['0 0043 1 2345', '+4312345', '+43 1 2345', office],
  ['123', '123', '123', office],
  ['110', '110', '110'],
])('%s is normalised to %s, and shown as %s', (number, normalized, shown, context = {}) => {
  expect(PhonenumberHelper.normalizeNumber(number, context)).toBe(normalized);
  expect(PhonenumberHelper.normalizeNumberPreserveBlanks(number, context)).toBe(shown);
});

it.each([
  ['+49 221 123', '0 221 123'],
  ['0049221123', '0221123'],
  ['+1 212 555', '0 212 555'],
  ['+351212', '0212'],
  ['000123456', '000123456'],
  ['+49', '+49'],
  ['0221 123', '0221 123'],
])('%s is dialled within its country as %s', (number, expected) => {
  expect(PhonenumberHelper.nationalize(number)).toBe(expected);
});

it.each<[string, boolean, boolean]>([
  ['', false, false],
  ['*', false, false],
  ['*7', true, false],
  ['#31#', true, false],
  ['record5', true, false],
  ['alwaystransfer17', true, false],
  ['0800 FLOWERS', true, false],
  ['0221 4710-141 (Anna)', true, false],
  ['01805 PIZZA', true, false],
  ['Anna', false, false],
  ['3M', false, false],
  ['100 Tage', false, false],
  ['112 Notfallplan', false, false],
  ['2027 Planung', false, false],
  ['08/15 Projekt', false, false],
  ['+49 (221) 123-45', true, true],
  ['143', true, true],
])('%s can be dialled: %s, as a plain number: %s', (number, valid, plain) => {
  const none = { dialCodes: false, hashCodes: false, references: false, alphanumeric: false };
  expect([
    PhonenumberHelper.isValidPhoneNumber(number),
    PhonenumberHelper.isValidPhoneNumber(number, none),
  ]).toEqual([valid, plain]);
});

it.each([
  ['040 7712–5', '040 7712-5'],
  ['\u202a+49\u00a040\u00a07712\u20115\u202c', '+49 40 7712-5'],
  ['Tel. 040 7712-5', '040 7712-5'],
  ['Tel.: 040 7712-5,', '040 7712-5'],
  ['Telefon 040 7712-5', '040 7712-5'],
  ['tel:+49407712', '+49407712'],
  ['Mobil 360', 'Mobil 360'],
  ['Tel.: ', 'Tel.: '],
  ['Fax.pdf', 'Fax.pdf'],
  ['Telefonzentrale 5', 'Telefonzentrale 5'],
])('%s is dialled as %s', (copied, dialled) => {
  expect(PhonenumberHelper.readNumber(copied)).toBe(dialled);
  expect(PhonenumberHelper.isValidPhoneNumber(copied)).toBe(/^[\d+]/.test(dialled));
});

it('takes for a number at once what cannot be a name', () => {
  const typed = ['141', 'Tel. 0221 4710-141', '#31#141', '*7', 'listen17', '0800 Service', '#service', '3M'];
  expect(typed.filter(PhonenumberHelper.isPlainNumber)).toEqual(typed.slice(0, 5));
});

it('knows numbers that stand for something else', () => {
  const numbers = ['listen17', 'LISTEN17-2', 'listen', 'listening to', 'AlwaysTransfer anna', '17'];
  expect(numbers.filter(PhonenumberHelper.isSpecialNumber)).toEqual([
    'listen17',
    'LISTEN17-2',
    'AlwaysTransfer anna',
  ]);
});

it.each<[string, NumberContext | undefined, string | undefined, object | undefined]>([
  ['1 1 0', {}, undefined, { location: '49', emergencyNumber: '110' }],
  ['0112', office, undefined, { location: '49', emergencyNumber: '112' }],
  ['112', office, undefined, { location: '49', emergencyNumber: '112' }],
  ['110', office, '+43 1 23456', undefined],
  ['133', office, '+43 1 23456', { location: '43', emergencyNumber: '133' }],
  ['112', { countryCode: '34' }, undefined, { location: '34', emergencyNumber: '112' }],
  ['112', undefined, undefined, undefined],
  ['143', office, undefined, undefined],
])('%s calls for help in the context %j with the number %s: %j', (number, context, source, expected) => {
  expect(PhonenumberHelper.getEmergencyNumberIdentification(number, context, source)).toEqual(expected);
});

it.each<[NumberContext | undefined, string[]]>([
  [undefined, ['110', '112', '0112', '1 1 2', '911', '133']],
  [office, ['110', '112', '0112', '1 1 2']],
])('lets nobody wait who may need help in the context %j', (context, expected) => {
  const numbers = ['110', '112', '0112', '1 1 2', '911', '133', '143', '', '0221 112'];
  expect(numbers.filter((number) => PhonenumberHelper.mayCallForHelp(number, context))).toEqual(expected);
});

it('tells who is called', () => {
  expect(
    ['110', '112', '143'].map((number) => PhonenumberHelper.emergencyNumberLabel(number, office)),
  ).toEqual(['emergencyNumber.police', 'emergencyNumber.all', undefined]);
});

it.each<[string | undefined, string | undefined, boolean]>([
  ['sip:143@office', '143', true],
  ['0 0221 12 34 56', '+49 221 123456', true],
  ['0221 123456', '+49 221 123456', true],
  ['Anna', 'anna', false],
  ['143', '+49 221 143', false],
  [undefined, undefined, false],
])('%s and %s are the same number: %s', (a, b, expected) => {
  expect([
    PhonenumberHelper.isNumberMatch(a, b, office),
    PhonenumberHelper.isNumberMatch(b, a, office),
  ]).toEqual([expected, expected]);
});
