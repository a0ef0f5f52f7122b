/**
 * What the server keeps for one user: the lines in their presence list, their second factors, and named
 * pieces of settings.
 */
import {
  bool,
  contents,
  enumeration,
  Int64,
  int64,
  list,
  type MemberOf,
  Message,
  map,
  one,
  Text,
  text,
  unordered,
} from '../codec/fields';
import { GroupRouteType } from './routes';
import { UserSettingNodeType } from './telephony-settings';

/** The server spells `AcessRightError` so. */
export type RoutebuddylistUpdateSuccessStatus = MemberOf<typeof RoutebuddylistUpdateSuccessStatus>;
export const RoutebuddylistUpdateSuccessStatus = enumeration('RoutebuddylistUpdateSuccessStatus', [
  'Ok',
  'ConcurrentModificationError',
  'AcessRightError',
  'Unchanged',
  'OtherError',
]);

export type SettingnodeUpdateSuccessStatus = MemberOf<typeof SettingnodeUpdateSuccessStatus>;
export const SettingnodeUpdateSuccessStatus = enumeration('SettingnodeUpdateSuccessStatus', [
  'Ok',
  'ConcurrentModificationError',
  'AcessRightError',
  'Unchanged',
  'OtherError',
]);

export type RouteType = MemberOf<typeof RouteType>;
export const RouteType = enumeration('RouteType', ['PersonRoute', 'GroupRoute', 'OutgoingRoute']);

export class RouteBuddyListRequest extends Message {
  static override className = 'RouteBuddyListRequest';

  userId = int64('userId', 2);
  /** The state that is already at hand; -1 asks for everything. */
  lastChange = int64('lastChange', 3, -1);
  version = text('version', 4);
  filterAutoFillRouteTypes = unordered(RouteType, 'filterAutoFillRouteTypes', 5);
  subscribeForPresence = bool('subscribeForPresence', 6);
}

/** A line in the user's presence list, under a name and in groups of their choice. */
export class RouteBuddyListEntry extends Message {
  static override className = 'RouteBuddyListEntry';

  routeId = int64('r', 2);
  /** Whose line it is; 0 for lines of groups. */
  personId = int64('pe', 3);
  displayName = text('d', 4);
  preferredIdentity = text('pi', 5);
  fullDisplay = text('fd', 6);
  numbers = list(Text, 'nr', 7);
  internalNumber = text('in', 8);
  routeType = one(RouteType, 'rt', 9);
  groupRouteType = one(GroupRouteType, 'gt', 10);
  groups = unordered(Text, 'g', 11);
  visible = bool('v', 12, true);
  /** Put there by the server. */
  autoFill = bool('a', 13);
}

export class RouteBuddyListResponse extends Message {
  static override className = 'RouteBuddyListResponse';

  userId = int64('userId', 2);
  lastChangeVersion = int64('lastChangeVersion', 3);
  version = text('version', 4);
  /** The list starts anew. */
  reset = bool('reset', 5);
  added = list(RouteBuddyListEntry, 'added', 6);
  /** The ids of the lines. */
  deleted = unordered(Int64, 'deleted', 7);
}

/** Changes only what its flag says. */
export class RouteBuddyListUpdateRequest extends Message {
  static override className = 'RouteBuddyListUpdateRequest';

  userId = int64('u', 2);
  routeId = int64('ri', 3);
  updateDisplayName = bool('ud', 4);
  newDisplayName = text('nd', 5);
  updateGroups = bool('ug', 6);
  /** All groups of the entry from now on. */
  newGroups = unordered(Text, 'ng', 7);
  updateVisible = bool('uv', 8);
  newVisible = bool('nv', 9);
}

export class RouteBuddyListUpdateResponse extends Message {
  static override className = 'RouteBuddyListUpdateResponse';

  result = one(RoutebuddylistUpdateSuccessStatus, 'result', 2);
  userId = int64('userId', 3);
  routeId = int64('routeId', 4);
}

/** Activates a second factor with its first code, or asks for another code. */
export class UserAuthenticationMethodActionRequest extends Message {
  static override className = 'UserAuthenticationMethodActionRequest';
  static override wireOrder = [5, 6, 2, 4, 3];

  methodId = int64('methodId', 2);
  email = bool('email', 3);
  otp = bool('otp', 4);
  enteredCode = text('enteredCode', 5);
  sendChallenge = bool('sendChallenge', 6);
}

/** Sets up codes by mail for other users. */
export class UserEmailAuthenticationForUserRequest extends Message {
  static override className = 'UserEmailAuthenticationForUserRequest';
  static override wireOrder = [4, 5, 2, 3];

  userIds = unordered(Int64, 'userIds', 2);
  autoSend = bool('autoSend', 3);
  /** Tells the users about it. */
  sendInfo = bool('sendInfo', 4);
  resetDevices = bool('resetDevices', 5);
}

/** The users for whom it failed; none is the good case. */
export class UserEmailAuthenticationForUserResponse extends Message {
  static override className = 'UserEmailAuthenticationForUserResponse';
  static override wireOrder = [3, 2];

  noEmailAddress = unordered(Int64, 'noEmailAddress', 2);
  insufficientRights = unordered(Int64, 'insufficientRights', 3);
}

/** A named text with a version; what it means is up to the client. */
export class UserSettingNodeContent extends Message {
  static override className = 'UserSettingNodeContent';

  nodeName = text('nodeName', 2);
  version = int64('version', 3);
  content = text('content', 4);
}

/** Begins or ends to watch nodes; further requests can follow on the open subscription. */
export class UserSettingNodeRequest extends Message {
  static override className = 'UserSettingNodeRequest';
  static override wireOrder = [5, 3, 2, 4];

  userId = int64('userId', 2);
  nodeType = one(UserSettingNodeType, 'nodeType', 3);
  /** Each with the version that is already at hand. */
  subscribeNodeNames = map(Int64, 'subscribeNodeNames', 4);
  unsubscribe = unordered(Text, 'unsubscribe', 5);
}

export class UserSettingNodeResponse extends Message {
  static override className = 'UserSettingNodeResponse';
  static override wireOrder = [3, 4, 2];

  userId = int64('userId', 2);
  nodeType = one(UserSettingNodeType, 'nodeType', 3);
  updates = list(UserSettingNodeContent, 'updates', 4);
}

export class UserSettingNodeUpdateRequest extends Message {
  static override className = 'UserSettingNodeUpdateRequest';
  static override wireOrder = [4, 7, 5, 6, 3, 2];

  userId = int64('userId', 2);
  nodeType = one(UserSettingNodeType, 'nodeType', 3);
  nodeName = text('nodeName', 4);
  /** The version that the new text replaces; any newer one is a conflict. */
  previousVersion = int64('previousVersion', 5);
  storeInProfile = bool('storeInProfile', 6);
  newContent = text('newContent', 7);
}

export class UserSettingNodeUpdateResponse extends Message {
  static override className = 'UserSettingNodeUpdateResponse';
  static override wireOrder = [2, 5, 4, 3, 6];

  result = one(SettingnodeUpdateSuccessStatus, 'result', 2);
  userId = int64('userId', 3);
  nodeType = one(UserSettingNodeType, 'nodeType', 4);
  nodeName = text('nodeName', 5);
  newVersion = int64('newVersion', 6);
}

contents({
  700: RouteBuddyListRequest,
  701: RouteBuddyListResponse,
  702: RouteBuddyListUpdateRequest,
  703: RouteBuddyListUpdateResponse,
  704: UserAuthenticationMethodActionRequest,
  705: UserEmailAuthenticationForUserRequest,
  706: UserEmailAuthenticationForUserResponse,
  707: UserSettingNodeRequest,
  708: UserSettingNodeResponse,
  709: UserSettingNodeUpdateRequest,
  710: UserSettingNodeUpdateResponse,
});
