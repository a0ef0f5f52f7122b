import { getLogger } from '#foundation/contract/logging';
import { BooleanFieldType, type FieldType, NumberFieldType, StringFieldType } from '../contract/field-types';
import type { ValidationErrors } from '../contract/validation';
import { isEmptyValue } from './values';

/**
 * What a screen has to say about a value: nothing, the key of an error text, or the key with what the text needs. In a
 * list it is asked about each row, which the path names. `stored` is what the server has there.
 */
export type Validator<T = unknown> = (
  value: unknown,
  entity: T,
  path: string,
  stored?: unknown,
) => string | readonly [key: string, ...args: unknown[]] | undefined;

const log = getLogger('Validation');

export function checkValue(value: unknown, type: FieldType): ValidationErrors | undefined {
  const mayBeEmpty =
    type.nullAllowed ||
    type instanceof BooleanFieldType ||
    (type instanceof StringFieldType && type.allowEmptyString);
  if (isEmptyValue(value, type)) return mayBeEmpty ? undefined : { required: true };
  const [error] = type.validateValue(value) ?? [];
  return error ? { [error]: limitOf(type, error) } : undefined;
}

function limitOf(type: FieldType, error: string): unknown {
  if (type instanceof StringFieldType) return type.maxLength - 1;
  if (type instanceof NumberFieldType) return type.content?.[error === 'valueTooSmall' ? 'min' : 'max'];
  return true;
}

export function runValidator<T>(
  validator: Validator<T>,
  value: unknown,
  entity: T,
  path: string,
  stored?: unknown,
): ValidationErrors | undefined {
  try {
    const error = validator(value, entity, path, stored);
    if (typeof error === 'string') return { custom: error };
    return error && { customWithArgs: { key: error[0], args: error.slice(1) } };
  } catch (reason) {
    log.e(`Error during custom validation of field '${path}'`, reason)();
    return { custom: 'validationError.internal' };
  }
}
