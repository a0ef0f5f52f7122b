import { describe, expect, it } from 'vitest';
import { TranslateHelper } from '#foundation/i18n/locale';
import { DateFieldType, FieldTypes } from './field-types';

TranslateHelper.globalLanguage = 'de';

const zeroToTen = FieldTypes.IntNotNull({ min: 0, max: 10 });
const upToFive = FieldTypes.StringNotNull(5);

describe('the types of fields', () => {
  it.each([
    [FieldTypes.IntNull(), '12abc', 12],
    [FieldTypes.IntNull(), 'abc', Number.NaN],
    [FieldTypes.IntNull(), true, undefined],
    [FieldTypes.FloatNull(), '1.5', 1.5],
    [FieldTypes.FloatNull(), null, undefined],
    [FieldTypes.StringNull(), 12, '12'],
    [FieldTypes.DateNull, '24.12.2026', new Date(2026, 11, 24)],
    [FieldTypes.DateNull, '31.02.2026', undefined],
  ])('%o reads %o as %o', (type, input, value) => {
    expect(type.parse(input)).toEqual(value);
  });

  it.each([
    [zeroToTen, 0, undefined],
    [zeroToTen, 10, undefined],
    [zeroToTen, -1, ['valueTooSmall']],
    [zeroToTen, 11, ['valueTooLarge']],
    [upToFive, 'four', undefined],
    [upToFive, 'fives', ['valueTooLong']],
    [upToFive, '', ['mustNotBeNull']],
    [FieldTypes.StringNull(5), '', undefined],
    [FieldTypes.DateNull, '', ['unknownDate']],
    [FieldTypes.DateNotNull, '', undefined],
    [FieldTypes.DateNull, new Date(), undefined],
  ])('%o says of %o: %o', (type, value, errors) => {
    expect(type.validateValue(value)).toEqual(errors);
  });

  it('a date without a day and without a time is none', () => {
    expect(() => new DateFieldType(false, false, true)).toThrow('either date or time');
  });
});
