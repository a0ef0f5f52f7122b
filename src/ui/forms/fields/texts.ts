import { type TranslateService, textIfKnown } from '#foundation/contract/texts';
import { type FieldDescription, type FieldDescriptionList, inlineTypeOf } from '../contract/fields';
import type { FieldState, FormErrors, ServerError } from '../contract/form-state';
import { ValidationErrorHelper, type ValidationErrors } from '../contract/validation';

/** What a field is called: by its entity's own word, or by the one that all entities share. */
export function fieldLabel(
  texts: TranslateService,
  { custom, labelKey }: Pick<FieldDescription, 'custom' | 'labelKey'>,
): string {
  if (custom) return custom.displayName || (custom.name ?? '');
  const text = texts.getTranslationIfExists(labelKey);
  if (text !== labelKey) return text;
  const shared = `field.${labelKey.slice(labelKey.lastIndexOf('.') + 1)}`;
  return texts.getTranslationIfExists(shared);
}

/** The name of a field by its path: one that stands in a list also says in which row. */
export function pathLabel(texts: TranslateService, fields: FieldDescriptionList, path: string): string {
  const description = fields.find(path);
  const [, list = '', row] = /^(.*)\[(\d+)\]/.exec(path) ?? [];
  const outer = row === undefined ? undefined : fields.find(list);
  const name = fieldLabel(texts, description ?? { labelKey: path });
  if (!outer || !inlineTypeOf(outer.type)) return name;
  return `${fieldLabel(texts, outer)} (${Number(row) + 1}): ${name}`;
}

/** A sentence for each thing that is wrong with a value. */
function errorTexts(texts: TranslateService, errors: ValidationErrors | undefined): readonly string[] {
  return Object.entries(errors ?? {}).map(([key, detail]) => {
    if (key === 'custom') return texts.getTranslationIfExists(String(detail));
    if (key === 'customWithArgs') {
      const custom = detail as { readonly key: string; readonly args: readonly unknown[] };
      return texts.getTranslationIfExists(custom.key, custom.args);
    }
    const args = typeof detail === 'object' && detail ? Object.values(detail) : [detail];
    return texts.getTranslation(`validationError.${key}`, args);
  });
}

/** What the form and the server have to say about a field, each thing once. */
export function fieldErrorTexts(
  texts: TranslateService,
  field: Pick<FieldState, 'errors' | 'serverErrors'> | undefined,
  others?: ValidationErrors,
): readonly string[] {
  const errors = ValidationErrorHelper.mergeValidationErrors(others, field?.errors());
  const fromServer = field?.serverErrors().map((error) => updateErrorText(texts, error)) ?? [];
  return [...new Set([...errorTexts(texts, errors), ...fromServer])];
}

/** What the server has to say, and of whom. */
export function updateErrorText(
  texts: TranslateService,
  { message, errorArgs: args = [], subjects }: ServerError,
): string {
  const text = message
    ? texts
        .getTranslationIfExists(message, args)
        .replace(/\{(\d+)\}/g, (placeholder, number) => String(args[Number(number)] ?? placeholder))
    : texts.getTranslation('generic.error.unspecified');
  return subjects?.length ? `${subjects.join(', ')}: ${text}` : text;
}

const mostDependents = 8;

/** Who needs an entity. A person's line, user and phones have the same name, so it says what they are. */
export function dependentsText(
  texts: TranslateService,
  dependents: NonNullable<FormErrors['dependents']>,
): string {
  const names = dependents.map(({ fullDisplay = '', type }) => {
    const kind = textIfKnown(texts, `entity.${type}`);
    return kind ? `${fullDisplay} (${kind})` : fullDisplay;
  });
  const more = names.length - mostDependents;
  return more > 1
    ? texts.getTranslation('form.dependents.more', [names.slice(0, mostDependents).join(', '), more])
    : texts.getTranslation('form.dependents', names.join(', '));
}
