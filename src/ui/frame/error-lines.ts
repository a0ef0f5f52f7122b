import { Message } from '#api/codec/message';
import { ApiClientError, apiClientErrorKey } from '#api/contract/api-client-error';
import type { UpdateError } from '#api/messages/data-access';
import { RejectionReason, type ShownError } from '#foundation/contract/errors';
import { LogHelper } from '#foundation/contract/logging';
import type { NotificationText } from './contract/notification';

/** What people read of a failure, whatever was thrown; nothing for what they brought about themselves. */
export function errorLines(reason: unknown): readonly NotificationText[] {
  if (reason === undefined || reason === null) return [];
  if (RejectionReason.isRejectionReason(reason)) return rejectionLines(reason);
  if (reason instanceof ApiClientError) return requestLines(reason);
  if (reason instanceof Error) return [{ msg: reason.message || reason.name }];
  if (typeof reason === 'string') return [{ msg: reason }];
  if (reason instanceof Message) return answerLines(reason) ?? [{ key: 'generic.error.errorResponse' }];
  const title = titleOf(reason);
  return title ? [title] : [{ msg: LogHelper.logStringify(reason) }];
}

const notEnoughRights: NotificationText = { key: 'generic.error.notEnoughRights' };

function requestLines(error: ApiClientError): readonly NotificationText[] {
  const { errorMessage, firstResponse } = error;
  const said = typeof firstResponse?.content === 'string' ? firstResponse.content : undefined;
  const words = [errorMessage?.msg, errorMessage?.error, said];
  if (
    words.some((text) =>
      /^(not enough rights|error\.notenoughrights)$|insufficient privileges/i.test(text ?? ''),
    )
  )
    return [notEnoughRights];
  const [key, args] = apiClientErrorKey(error);
  return [{ key, args }, ...(said ? [{ msg: said }] : (answerLines(firstResponse?.content) ?? []))];
}

/** What a refusing answer says, of whichever field or device; nothing when it gives no reason. */
function answerLines(answer: unknown): readonly NotificationText[] | undefined {
  const lines = linesIn(answer);
  return lines.length ? lines : undefined;
}

/** Answers carry errors by field, by entity and field, or as they are. */
function linesIn(value: unknown, field?: string): readonly NotificationText[] {
  if (value instanceof Map) return [...value].flatMap(([key, inner]) => linesIn(inner, key));
  if (Array.isArray(value)) return value.flatMap((inner) => linesIn(inner, field));
  if (!(value instanceof Message)) return [];
  if (value.getClassName() !== 'UpdateError')
    return Object.values(value).flatMap((inner) => linesIn(inner, field));
  const { message = '', errorArgs: args } = value as UpdateError;
  if (!message) return [{ key: 'generic.error.unspecified', field }];
  return [/\s/.test(message) && !args?.length ? { msg: message, field } : { key: message, args, field }];
}

function rejectionLines(reason: RejectionReason): readonly NotificationText[] {
  if (reason.silentError) return [];
  const titles = [reason, ...(reason.innerRejectionReasons ?? [])].flatMap((each) => titleOf(each) ?? []);
  const { reasonStr, hideReason } = reason;
  if (!reasonStr || hideReason) return titles;
  const refused = reasonStr.includes('Not enough rights');
  return [...titles, refused ? notEnoughRights : { msg: reasonStr }];
}

function titleOf({ title, titleKey, titleArgs }: ShownError): NotificationText | undefined {
  if (title) return { msg: title };
  return titleKey ? { key: titleKey, args: titleArgs } : undefined;
}
