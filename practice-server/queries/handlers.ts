/*
 * Builds the map from request path to handler that a server answers with. The modules give either
 * one handler or a list of path and handler pairs, and all of them land in a single map. Two
 * general handlers are then wrapped, so that people can also act on their own account where the
 * general path would not let them.
 */
import { EventDispatcher } from '#foundation/contract/events';
import { callPaths } from '../calls/paths';
import { chatPaths } from '../chat/paths';
import { kinds } from '../company/kinds';
import { entityHandlers } from '../entities/paths';
import { historyPaths } from '../history/paths';
import type { Server } from '../server';
import { administration } from './administration';
import { approvals } from './approvals';
import type { Handler } from './exchange';
import { otherDevice } from './other-device';
import { ownPassword } from './own-password';
import { ownRecord } from './own-record';
import { forgetDevices, ownSecurity } from './own-security';
import { phoneStatus } from './phone-status';
import { pushRegistration } from './push-registration';
import { routeBuddies } from './route-buddies';
import { secondFactor } from './second-factor';
import { type ProfileChange, settings } from './settings';
import { telephonyActions } from './telephony-actions';
import { telephonySettings } from './telephony-settings';
import { updateInfo } from './update-info';

/** Everything that can be asked, by its path. */
export function createHandlers(server: Server): ReadonlyMap<string, Handler> {
  // One dispatcher for both sides: settings and the telephony settings must be given the same
  // instance, or a change would not pass between them.
  const profileChanged = new EventDispatcher<ProfileChange>();
  // When a path occurs twice, the later entry replaces the earlier one, so the order of this list
  // matters.
  const handlers = new Map<string, Handler>([
    ['/mfa/auth', secondFactor(server)],
    ['/thirdpartylogin/subscribe', otherDevice(server)],
    ...approvals(server),
    ...phoneStatus(server),
    ...settings(profileChanged),
    ...administration(server),
    ...ownSecurity(server),
    ...routeBuddies(server),
    ['/voip/settings', telephonySettings(server, profileChanged)],
    ...callPaths(server),
    ['/voip/stats/recent', server.callCenter.recentStats],
    ...historyPaths(server),
    ...chatPaths(server),
    ...telephonyActions(server),
    ['/misc/pvx2ClientUpdateInfo', updateInfo],
    ['/push/register', pushRegistration],
    ...kinds.flatMap((kind) => entityHandlers(server.company, kind)),
  ]);
  // The wrapper passes other requests on to the handler it replaces, so that one has to be in the
  // map already.
  const action = '/access/user/action';
  handlers.set(action, forgetDevices(server, handlers.get(action)!));
  // A user update meets ownPassword first, then ownRecord, and last the general handler.
  const users = '/access/user/update';
  return handlers.set(users, ownPassword(server, ownRecord(server, handlers.get(users)!)));
}
