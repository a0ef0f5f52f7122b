import { type ConnectionStatusReport, type LoggedInUser, userFields } from '../contract/connection';

/** The part of a status report that is about the user. */
export function userOf(status: ConnectionStatusReport): LoggedInUser {
  return Object.fromEntries(userFields.map((field) => [field, status[field]]));
}
