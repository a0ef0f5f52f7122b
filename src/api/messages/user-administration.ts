/** Logins as administrators see and change them, one by one or many at once. */
import {
  bool,
  contents,
  Int64,
  id,
  int64,
  list,
  Message,
  map,
  mapByNumber,
  OptionalInt64,
  one,
  optionalBool,
  Text,
  text,
  unordered,
} from '../codec/fields';
import { Address, Company, Person, Tenant } from './contacts';
import {
  UserAuthenticatedDevice,
  UserEmailAuthenticationMethod,
  UserOtpAuthenticationMethod,
} from './user-security';
import { User } from './users';

/** Filters for a list of users, and what comes with a change, such as the passwords. */
export class UserRequest extends Message {
  static override className = 'UserRequest';
  static override tag = { dr: 'UserRequest' };

  companyIds = list(Int64, 'cIds', 2);
  personIds = list(Int64, 'pIds', 3);
  newPassword = text('npw', 4);
  oldPassword = text('opw', 5);
  filterForOwnUser = bool('ffou', 6);
  roleIds = list(Int64, 'rIds', 7);
  groupIds = list(Int64, 'gIds', 8);
  companyNumberStartsWith = text('cns', 9);
  /** A filter that is missing lets everything through, from here to `groupAffiliation`. */
  withEmployee = optionalBool('weu', 10);
  banned = optionalBool('bu', 11);
  approved = optionalBool('au', 12);
  mail = optionalBool('mu', 13);
  unpersonalized = optionalBool('uu', 14);
  test = optionalBool('tu', 15);
  groupAffiliation = optionalBool('ga', 16);
  withPersonRouteQuickdials = bool('prq', 17);
  createForPersonId = int64('cfp', 18);
  resetOtherDevicesWithPasswordChange = bool('rp', 19, true);
  mfaActive = optionalBool('mfaA', 20);
  mfaEmailActive = optionalBool('mfaE', 21);
  newMailPassword = text('nmpw', 22);
  queryUserMfaFields = bool('qmfa', 23);
  locationIds = list(Int64, 'lIds', 24);
  multiselect = optionalBool('ms', 25);
}

/** A login with all that belongs to it, and what the asking user may do with it. */
export class UserResponse extends Message {
  static override className = 'UserResponse';
  static override wireOrder = [
    20, 16, 27, 18, 17, 28, 15, 13, 26, 8, 9, 3, 24, 2, 7, 19, 6, 25, 12, 11, 10, 23, 30, 21, 14, 29, 5, 22,
    4,
  ];

  tenant = one(Tenant, 'te', 2);
  company = one(Company, 'co', 3);
  user = one(User, 'us', 4);
  person = one(Person, 'pe', 5);
  personAddress = one(Address, 'peA', 6);
  issueDeviceWarning = bool('idw', 7);
  readMfaEmailAllowed = bool('mfaea', 11);
  readMfaOtpAllowed = bool('mfata', 12);
  writeMfaEmailAllowed = bool('mfawea', 15);
  writeMfaOtpAllowed = bool('mfawta', 16);
  emailAuthMethods = list(UserEmailAuthenticationMethod, 'mfaem', 13);
  otpAuthMethods = list(UserOtpAuthenticationMethod, 'mfatm', 14);
  authenticationMethodMandatory = bool('amm', 20);
  authenticatedDeviceEnabled = bool('ade', 17);
  authenticatedDevices = list(UserAuthenticatedDevice, 'ads', 18);
  mailServerConfigured = bool('msc', 19);
  /** What is wrong with the second factors, in words. */
  mfaIssues = list(Text, 'mfai', 21);
  mfaEmailAuthenticationMethodsAllowed = bool('mfaema', 22);
  mfaDelegatedAllowed = bool('mfada', 23);
  adminUserAllowed = bool('aua', 24);
  passwordRules = text('pwr', 25);
  blocked = bool('bk', 26);
  copyProfilesAllowed = bool('cpa', 27);
  userLinesReadAllowed = bool('ulr', 28);
  /** The phones that can be set up, with their labels. */
  deviceTypes = map(Text, 'dt', 29);
  canSendPvx2Invite = bool('csi', 30);
  entityName = text('entityName', 8);
  fullDisplay = text('fullDisplay', 9);
  serializedId = id('serializedId', 10);

  get id() {
    return this.serializedId;
  }
}

/** Does to all these users whatever is set. */
export class UserResponseActionRequest extends Message {
  static override className = 'UserResponseActionRequest';
  static override tag = { dr: 'UserResponseActionRequest' };

  userIds = unordered(OptionalInt64, 'uIds', 2);
  resetPassword = bool('rp', 3);
  /** With `resetPassword`: the old one stops working at once. */
  invalidateCurrentPassword = bool('icp', 4);
  mfaDelegate = bool('mfad', 5);
  copyProfile = one(UserCopyProfile, 'cp', 6);
  createChatUsersForDomainId = int64('cudId', 7);
  createPrivateAddressbooks = bool('pab', 8);
  deleteApiKeysCti = bool('dac', 9);
  deleteApiKeysFastrel = bool('dau', 10);
  deleteApiKeysOther = bool('dao', 11);
  createAutoConfigDevice = one(UserCreateAutoConfigDevice, 'cad', 12);
  createBridgeDevice = one(UserCreateBridgeDevice, 'cd', 13);
  createInterconnectDevice = one(UserCreateInterconnectDevice, 'cid', 14);
  sendPvx2Invite = bool('sci', 15);
  copyClientSettings = one(UserCopyClientSettings, 'ccs', 16);
}

export class UserResponseActionResponse extends Message {
  static override className = 'UserResponseActionResponse';

  /** What went wrong, by user; an empty text is a success. */
  userIds = mapByNumber(Text, 'userIds', 2);
}

export class UserCopyProfile extends Message {
  static override className = 'UserCopyProfile';
  static override wireOrder = [5, 4, 3, 2];

  templateUserId = int64('templateUserId', 2);
  createDefaultProfiles = bool('createDefaultProfiles', 3);
  overwriteExistingProfiles = bool('overwriteExistingProfiles', 4);
  deleteExistingProfiles = bool('deleteExistingProfiles', 5);
}

export class UserCopyClientSettings extends Message {
  static override className = 'UserCopyClientSettings';

  templateUserId = int64('templateUserId', 2);
  /** The pieces of settings to copy. */
  nodeNames = unordered(Text, 'nodeNames', 3);
}

export class UserCreateAutoConfigDevice extends Message {
  static override className = 'UserCreateAutoConfigDevice';
  static override tag = { dr: 'UserCreateAutoConfigDevice' };

  label = text('al', 2);
  deviceType = text('at', 3);
  accountsForPersonRoutes = bool('pr', 4);
  accountsForGroupRoutes = bool('gra', 5);
  accountsForGroupRouteIds = unordered(OptionalInt64, 'grIds', 6);
  buttonsFromGroups = bool('bg', 7);
  buttonsFromProfiles = bool('bp', 8);
}

export class UserCreateBridgeDevice extends Message {
  static override className = 'UserCreateBridgeDevice';
  static override wireOrder = [5, 3, 4, 2];

  label = text('label', 2);
  accountsForPersonRoutes = bool('accountsForPersonRoutes', 3);
  accountsForGroupRoutes = bool('accountsForGroupRoutes', 4);
  accountsForGroupRouteIds = unordered(OptionalInt64, 'accountsForGroupRouteIds', 5);
}

export class UserCreateInterconnectDevice extends Message {
  static override className = 'UserCreateInterconnectDevice';
  static override tag = { dr: 'UserCreateInterconnectDevice' };
  static override wireOrder = [6, 2, 4, 5, 7, 3];

  originalSipClientId = int64('osId', 2);
  label = text('al', 3);
  accountsForPersonRoutes = bool('pr', 4);
  accountsForGroupRoutes = bool('gra', 5);
  accountsForGroupRouteIds = unordered(OptionalInt64, 'grIds', 6);
  markDnd = bool('md', 7);
}

contents({
  780: UserRequest,
  781: UserResponse,
  782: UserResponseActionRequest,
  783: UserResponseActionResponse,
  784: UserCreateAutoConfigDevice,
  785: UserCreateInterconnectDevice,
});
