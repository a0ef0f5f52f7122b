import type { Validator } from '#ui/forms/contract/form-state';

/** What lists and fields call an entity; one language is enough. */
export const translatedName = { field: 'name', inputs: { nullable: false } } as const;

const needsText: Validator = (texts) => {
  const written = [...((texts as ReadonlyMap<string, string> | undefined)?.values() ?? [])];
  return written.some((text) => text?.trim()) ? undefined : 'validationError.required';
};
export const nameValidators = { name: needsText };
