/*
 * Decides whether the asker may change the passwords of a selection of users. Small predicates
 * compare one user with the asker by tenant, company, group or identity, and the exported
 * functions combine them with the asker's rights. Every selected user has to meet one of the
 * conditions, though not all of them the same one.
 */
import type { LoggedInUser } from '../../../api/contract/connection';
import type { UserRight } from '../../../api/messages/roles';
import type { UserResponse } from '../../../api/messages/user-administration';

export interface Asker {
  readonly user: LoggedInUser | undefined;
  readonly rights: ReadonlySet<UserRight>;
}

const isOwnTenant = ({ tenant, user }: UserResponse, asker: Asker) =>
  (tenant?.id || user?.tenantId) === asker.user?.userTenantId;
const isOwnCompany = ({ company, user }: UserResponse, asker: Asker) =>
  (company?.id || user?.companyId) === asker.user?.userCompanyId;
const sharesGroup = ({ user }: UserResponse, asker: Asker) =>
  !!user?.groupsIds?.some((id) => id !== undefined && asker.user?.userVisibleGroupIds?.includes(id));
/**
 * The id must be truthy, so a user without one never matches an asker without one.
 */
const isSelf = ({ user }: UserResponse, asker: Asker) => !!user?.id && user.id === asker.user?.userId;

/** A right reaches as far as its name says, and has to reach all of them. */
export function mayChangePassword(users: readonly UserResponse[], asker: Asker): boolean {
  const { rights } = asker;
  // every() is true for an empty list, hence the length check. One's own password needs no right,
  // but only when nobody else is selected.
  return (
    users.length > 0 &&
    users.every(
      (user) =>
        rights.has('WriteAllUsers') ||
        (users.length === 1 && isSelf(user, asker)) ||
        (rights.has('WriteTenantUsers') && isOwnTenant(user, asker)) ||
        (rights.has('WriteOwnCompanyUsers') && isOwnCompany(user, asker)) ||
        (rights.has('WriteGroupUsers') && sharesGroup(user, asker)),
    )
  );
}

export function mayChangeMailPassword(users: readonly UserResponse[], asker: Asker): boolean {
  const { rights } = asker;
  // Here oneself also counts among several, but needs the 'User' right.
  return (
    users.length > 0 &&
    users.every(
      (user) =>
        rights.has('AdminAllMailUsers') ||
        (rights.has('AdminTenantMailUsers') && isOwnTenant(user, asker)) ||
        (rights.has('AdminCompanyMailUsers') && isOwnCompany(user, asker)) ||
        (rights.has('User') && isSelf(user, asker)),
    )
  );
}
