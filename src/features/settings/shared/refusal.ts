import type { UpdateError } from '#api/messages/data-access';
import { RejectionReason } from '#foundation/contract/errors';

/** Nothing was saved, and why: the server says it in words or with the key of a text. */
export function refusal(error: Partial<UpdateError> | undefined): RejectionReason {
  const { message: titleKey, errorArgs: titleArgs } = error ?? {};
  const reason = titleKey ? RejectionReason.from(undefined, { titleKey, titleArgs }) : undefined;
  return RejectionReason.from(reason, { titleKey: 'generic.save.fail' });
}
