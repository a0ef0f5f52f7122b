import { expect, it } from 'vitest';
import { ValidationErrorHelper } from './validation';

it('of several errors the first word on each counts, and only known ones are added', () => {
  const first = { required: true, ownKey: 1, custom: { min: 1 } };
  const merged = ValidationErrorHelper.mergeValidationErrors(undefined, first, null, {
    required: 'again',
    maxlength: 3,
    strange: true,
    custom: { max: 9 },
  });
  expect(merged).toEqual({ required: true, ownKey: 1, maxlength: 3, custom: { min: 1, max: 9 } });
  expect(first).toEqual({ required: true, ownKey: 1, custom: { min: 1 } });
  expect(ValidationErrorHelper.mergeValidationErrors(undefined, null)).toBeUndefined();
});
