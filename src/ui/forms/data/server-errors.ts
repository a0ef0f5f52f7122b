import type { DaoUpdateResponse, UpdateError } from '../../../api/messages/data-access';
import type { FieldDescriptionList } from '../contract/fields';
import type { FormErrors } from '../contract/form-state';

/** The server names some fields differently: `numberList[2].number` is `numbers[2].number`, `company` is `companyId`. */
function fieldPathFor(fields: FieldDescriptionList, name: string): string {
  const plain = name.replace('_i18n', '');
  const plural = plain.replace(/List(\[\d+\])/, 's$1');
  const candidates = [plain, plural, plain.replace(/List(\[\d+\])/, '$1')];
  const found = candidates
    .flatMap((candidate) => [candidate, `${candidate}Id`, `${candidate}Ids`])
    .find((candidate) => fields.find(candidate));
  return found ?? plain;
}

/** Several entities are changed alike, so their errors stand together at the field. */
export function formErrors(fields: FieldDescriptionList, answer: DaoUpdateResponse): FormErrors {
  const byField = new Map<string, UpdateError[]>();
  for (const { fieldErrors } of answer.fieldErrors?.values() ?? []) {
    for (const [name, { errors }] of fieldErrors ?? []) {
      const path = fieldPathFor(fields, name);
      byField.set(path, [...(byField.get(path) ?? []), ...(errors ?? [])]);
    }
  }
  const global = answer.globalErrors?.errors ?? [];
  // A refusal without a reason must not look like success.
  return { global: global.length || byField.size ? global : [{} as UpdateError], byField };
}
