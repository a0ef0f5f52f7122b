import type { ConnectionStatusReport, LoggedInUser } from '../contract/connection';

const userFields = [
  'userName',
  'originalUserName',
  'userDisplayName',
  'userId',
  'userKey',
  'userChatId',
  'userPersonId',
  'userCompanyId',
  'userTenantId',
  'userVisibleGroupIds',
  'userMemberGroupIds',
  'userRights',
  'userUiMode',
] as const satisfies readonly (keyof LoggedInUser)[];

/** The part of a status report that is about the user. */
export function userOf(status: ConnectionStatusReport): LoggedInUser {
  return Object.fromEntries(userFields.map((field) => [field, status[field]]));
}
