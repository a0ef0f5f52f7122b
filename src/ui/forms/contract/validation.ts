/** What can be wrong with a value; each has a text under `validationError.`. */
const known = [
  'required',
  'mustNotBeEmpty',
  'maxlength',
  'minlength',
  'valueTooLong',
  'valueTooShort',
  'min',
  'max',
  'minExclusive',
  'maxExclusive',
  'notANumber',
  'date',
  'enum',
  'options',
  'notChosen',
  'pattern',
  'email',
  'jid',
  'locale',
  'timezone',
  'passwordMismatch',
  'passwordNotCorrect',
  'passwordRules',
  'passwordRulesLong',
  'custom',
  'customWithArgs',
] as const;

export type ValidationErrorKey = (typeof known)[number];
const ValidationErrorKey = Object.fromEntries(known.map((key) => [key, key])) as {
  readonly [K in ValidationErrorKey]: K;
};

/** Error keys with what their texts need to know, or just `true`. */
export type ValidationErrors = Readonly<Record<string, unknown>>;

const isRecord = (value: unknown): value is ValidationErrors =>
  typeof value === 'object' && value !== null && Object.keys(value).length > 0;

function merge(first: ValidationErrors, later: ValidationErrors): ValidationErrors {
  const merged: Record<string, unknown> = { ...first };
  for (const [key, value] of Object.entries(later)) {
    if (!(key in ValidationErrorKey)) continue;
    const present = merged[key];
    if (!(key in merged)) merged[key] = value;
    else if (isRecord(present) && isRecord(value)) merged[key] = merge(present, value);
  }
  return merged;
}

export const ValidationErrorHelper = {
  /** One record of them all, in which the first word on a key counts; nothing when there is no error. */
  mergeValidationErrors(
    ...records: readonly (ValidationErrors | null | undefined)[]
  ): ValidationErrors | undefined {
    const given = records.filter((record) => record != null);
    return given.length ? given.reduce(merge) : undefined;
  },
};
