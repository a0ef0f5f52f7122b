import { ApiClientError } from '#api/contract/api-client-error';
import { ErrorMessage, Response } from '#api/contract/envelope';
import { actingForOther } from '#features/chat/contract/access';
import { RejectionReason } from '#foundation/contract/errors';

/** Keys of texts that tell why an entry of the presence list was not changed. */
export function errorKeysOf(error: unknown): string[] {
  if (Array.isArray(error)) return [...new Set(error.flatMap(errorKeysOf))];
  if (error instanceof ApiClientError) {
    const keys = errorKeysOf([error.errorMessage, ...(error.messages ?? [])].filter(Boolean));
    return keys.length ? keys : ['generic.error.errorResponse'];
  }
  if (error instanceof ErrorMessage) {
    return /insufficient privileges/i.test(error.error ?? '')
      ? ['generic.error.notEnoughRights']
      : ['generic.error.errorResponse'];
  }
  if (error instanceof Response) return error.content === actingForOther ? ['error.admin.chat-access'] : [];
  return [(RejectionReason.isRejectionReason(error) && error.titleKey) || 'generic.error.errorResponse'];
}
