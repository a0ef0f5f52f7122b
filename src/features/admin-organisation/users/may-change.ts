import { computed, inject, type Signal } from '@angular/core';
import type { LoggedInUser } from '#api/contract/connection';
import { LoginService } from '#api/contract/login';
import type { Data } from '#api/contract/messages';
import type { UserRight } from '#api/messages/roles';
import type { UserResponse } from '#api/messages/user-administration';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';

export interface Asker {
  readonly user: LoggedInUser | undefined;
  readonly rights: ReadonlySet<UserRight>;
}

/** The user who is logged in, with all rights. */
export function asker(): Signal<Asker> {
  const user = dataEventToSignal(inject(LoginService).user);
  const rights = dataEventToSignal(inject(RightsService).onRights);
  return computed(() => ({ user: user(), rights: rights() ?? new Set<never>() }));
}

const isOwnTenant = ({ tenant, user }: Data<UserResponse>, asker: Asker) =>
  (tenant?.id || user?.tenantId) === asker.user?.userTenantId;
const isOwnCompany = ({ company, user }: Data<UserResponse>, asker: Asker) =>
  (company?.id || user?.companyId) === asker.user?.userCompanyId;
const sharesGroup = ({ user }: Data<UserResponse>, asker: Asker) =>
  !!user?.groupsIds?.some((id) => id !== undefined && asker.user?.userVisibleGroupIds?.includes(id));
const isSelf = ({ user }: Data<UserResponse>, asker: Asker) => !!user?.id && user.id === asker.user?.userId;

/** A right reaches as far as its name says, and has to reach all of them. */
export function mayChangePassword(users: readonly UserResponse[], asker: Asker): boolean {
  const { rights } = asker;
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

/** The presence of others is a right of its own, as wide as its name says. */
export function mayChangeLines(user: Data<UserResponse> | undefined, asker: Asker): boolean {
  const { rights } = asker;
  if (!user) return false;
  if (isSelf(user, asker)) return rights.has('EditOwnVoipProfiles');
  if (!isOwnTenant(user, asker)) return rights.has('AdminAllPresenceSettings');
  return (
    rights.has('AdminTenantPresenceSettings') ||
    (rights.has('AdminCompanyPresenceSettings') && isOwnCompany(user, asker)) ||
    (rights.has('AdminGroupPresenceSettings') && sharesGroup(user, asker))
  );
}
