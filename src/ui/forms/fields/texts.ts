import type { UpdateError } from '../../../api/messages/data-access';
import type { TranslateService } from '../../../foundation/contract/texts';
import type { FieldDescription } from '../contract/fields';
import type { ValidationErrors } from '../contract/validation';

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

/** A sentence for each thing that is wrong with a value. */
export function errorTexts(texts: TranslateService, errors: ValidationErrors | undefined): readonly string[] {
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

/** What the server has to say, in words or by the key of a text. */
export function updateErrorText(texts: TranslateService, { message, errorArgs }: UpdateError): string {
  if (!message) return texts.getTranslation('generic.error.unspecified');
  const args = errorArgs ?? [];
  return texts
    .getTranslationIfExists(message, args)
    .replace(/\{(\d+)\}/g, (placeholder, number) => String(args[Number(number)] ?? placeholder));
}
