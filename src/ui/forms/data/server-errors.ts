import type { DaoUpdateResponse } from '#api/messages/data-access';
import type { EntityId } from '#api/messages/envelope';
import { EqualityHelper } from '#foundation/contract/equality';
import type { Refusals } from '../contract/entity-screen';
import type { FieldDescriptionList } from '../contract/fields';
import type { FormErrors, ServerError } from '../contract/form-state';

/** The server names some fields differently: `numberList[2].number` is `numbers[2].number`, `company` is `companyId`. */
function fieldPathFor(fields: FieldDescriptionList, name: string): string {
  const plain = name.replace('_i18n', '').replace(/\['(.*)'\]/, '[$1]');
  const list = /List(?=\[\d+\]|$)/;
  const candidates = [plain, plain.replace(list, 's'), plain.replace(list, '')];
  const found = candidates
    .flatMap((candidate) => [candidate, `${candidate}Id`, `${candidate}Ids`])
    .find((candidate) => fields.find(candidate));
  return found ?? plain;
}

/** Entities that are changed alike often have the same error, which is then said once of all of them. */
function withError(
  errors: readonly ServerError[],
  { message, errorArgs }: ServerError,
  subject: string | undefined,
): readonly ServerError[] {
  const found = errors.findIndex((known) =>
    EqualityHelper.equals([known.message, known.errorArgs], [message, errorArgs]),
  );
  const subjects = [...(errors[found]?.subjects ?? []), ...(subject ? [subject] : [])];
  const error = { message, errorArgs, subjects };
  return found < 0 ? [...errors, error] : errors.with(found, error);
}

/** `nameOf` tells several entities apart. */
export function formErrors(
  fields: FieldDescriptionList,
  answer: DaoUpdateResponse,
  nameOf: (id: EntityId) => string | undefined,
  refusals: Refusals = {},
): FormErrors {
  const byField = new Map<string, readonly ServerError[]>();
  for (const [id, { fieldErrors }] of answer.fieldErrors ?? []) {
    for (const [name, { errors }] of fieldErrors ?? []) {
      const path = fieldPathFor(fields, name);
      const told: readonly ServerError[] = errors?.length ? errors : [{}];
      byField.set(
        path,
        told.reduce((all, error) => withError(all, error, nameOf(id)), byField.get(path) ?? []),
      );
    }
  }
  const global: ServerError[] = [];
  for (const error of answer.globalErrors?.errors ?? []) {
    const known = refusals[error.message ?? ''];
    if (known) byField.set(known.field, [{ message: known.messageKey }]);
    else global.push(error);
  }
  return {
    // A refusal without a reason must not look like success.
    global: global.length || byField.size ? global : [{}],
    byField,
    dependents: answer.dependendData,
  };
}
