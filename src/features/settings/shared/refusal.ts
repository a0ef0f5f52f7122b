import type { UpdateError } from '#api/messages/data-access';
import type {
  RoutebuddylistUpdateSuccessStatus,
  SettingnodeUpdateSuccessStatus,
} from '#api/messages/user-lists';
import { RejectionReason } from '#foundation/contract/errors';

/** Nothing was saved, and why: the server says it in words or with the key of a text. */
export function refusal(error: Partial<UpdateError> | undefined): RejectionReason {
  const { message: titleKey, errorArgs: titleArgs } = error ?? {};
  const reason = titleKey ? RejectionReason.from(undefined, { titleKey, titleArgs }) : undefined;
  return RejectionReason.from(reason, { titleKey: 'generic.save.fail' });
}

const reasons: Readonly<Record<string, string>> = {
  ConcurrentModificationError: 'generic.error.concurrentModification',
  AcessRightError: 'generic.error.notEnoughRights',
};

/** For lists of the user that answer a change with its result; fails when the server has not taken it. */
export function assertTaken(
  result: RoutebuddylistUpdateSuccessStatus | SettingnodeUpdateSuccessStatus | undefined,
): void {
  if (result === 'Ok' || result === 'Unchanged') return;
  throw RejectionReason.from(undefined, { titleKey: reasons[result ?? ''] ?? 'generic.error' });
}
