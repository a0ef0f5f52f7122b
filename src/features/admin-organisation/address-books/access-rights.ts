import { type AccessControlAccessRight, AddressBook, AddressBookRequest } from '#api/messages/address-books';
import type { DaoUpdateRequest } from '#api/messages/data-access';

type Row = AccessControlAccessRight | undefined;

/** Whom a path such as `accessControl.accessRights[2].rightRead` is about. */
function rowAt({ accessControl }: AddressBook, path: string): Row {
  const index = /\[(\d+)\]/.exec(path)?.[1];
  return accessControl?.accessRights?.[Number(index)];
}

export function missingRight(_: unknown, book: AddressBook, path: string): string | undefined {
  const row = rowAt(book, path);
  return !row || row.rightRead || row.rightMask & 12
    ? undefined
    : 'access-control-edit.missing-right-selection';
}

export function missingTarget(_: unknown, book: AddressBook, path: string): string | undefined {
  const row = rowAt(book, path);
  const hasTarget = !row || row.everyone || row.userDetachedId > 0 || row.groupDetachedId > 0;
  return hasTarget ? undefined : 'access-control-edit.missing-target';
}

/** What holds for everyone names nobody, whoever was chosen before. */
export function cleanAccessRights(request: DaoUpdateRequest): void {
  const book = request.updateData;
  if (!(book instanceof AddressBook)) return;
  request.request = AddressBookRequest.of({ priv: book.priv });
  for (const row of book.accessControl?.accessRights ?? []) {
    if (row?.everyone) Object.assign(row, { userDetachedId: undefined, groupDetachedId: undefined });
  }
}
