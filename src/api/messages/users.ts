import {
  bool,
  contents,
  date,
  entities,
  enumeration,
  Int64,
  id,
  int32,
  int64,
  list,
  type MemberOf,
  Message,
  one,
  optionalBool,
  optionalInt64,
  Text,
  text,
} from '../codec/fields';
import { UserChatStatus } from './call-signals';
import { Company, Person, Tenant } from './contacts';

export type RouteBuddyListType = MemberOf<typeof RouteBuddyListType>;
export const RouteBuddyListType = enumeration('RouteBuddyListType', [
  'CompanyByGroups',
  'CompanyByLocation',
  'Groups',
  'Location',
  'OnlyBuddies',
]);

export type ChatBuddyListType = MemberOf<typeof ChatBuddyListType>;
export const ChatBuddyListType = enumeration('ChatBuddyListType', [
  'OnlyBuddies',
  'Groups',
  'CompanyByGroups',
  'CompanyByLocation',
]);

export type ChatBuddyListVisibilityType = MemberOf<typeof ChatBuddyListVisibilityType>;
export const ChatBuddyListVisibilityType = enumeration('ChatBuddyListVisibilityType', [
  'OnlyBuddies',
  'Groups',
  'Company',
]);

export type UserChatVisibility = MemberOf<typeof UserChatVisibility>;
export const UserChatVisibility = enumeration('UserChatVisibility', ['None', 'InternalBuddies', 'Buddies']);

export type UiMode = MemberOf<typeof UiMode>;
export const UiMode = enumeration('UiMode', ['Default', 'ToggleSimple', 'LockedSimple']);

export type UserRight = MemberOf<typeof UserRight>;
export const UserRight = enumeration('UserRight', [
  'AccessAddressBookPage',
  'AccessBaseData',
  'AccessCategoriesPage',
  'AccessChatRooms',
  'AccessCompanyPage',
  'AccessDialplanPage',
  'AccessDivisionPage',
  'AccessFax2Mail',
  'AccessGroupPage',
  'AccessHolidayCollectionPage',
  'AccessRolePage',
  'AccessTeamPage',
  'AccessTenantPage',
  'AccessUserPage',
  'AccessVoipAutoconfigDevicePage',
  'AccessVoipFrontend',
  'AccessVoipQueues',
  'AdminAllMailUsers',
  'AdminAllPresenceSettings',
  'AdminBridgeDevice',
  'AdminCallJournal',
  'AdminCompanyGroups',
  'AdminCompanyMailUsers',
  'AdminCompanyPresenceSettings',
  'AdminConferenceDevice',
  'AdminGroupPresenceSettings',
  'AdminOwnAddressBooks',
  'AdminOwnCallCenterConfig',
  'AdminOwnCompanys',
  'AdminOwnMfaMethods',
  'AdminRoutePrivateIdentity',
  'AdminSalesRefCompanys',
  'AdminSalesTeamCompanys',
  'AdminScriptDevice',
  'AdminSipClient',
  'AdminTenantMailUsers',
  'AdminTenantPresenceSettings',
  'AdminVoipRouteSettings',
  'Administrator',
  'BookIntoTeamOwn',
  'CreateChatRooms',
  'CreatePublicAddressBooks',
  'CreateUsers',
  'CreateVoipAutoconfigDevices',
  'EditOwnVoipProfiles',
  'EmbeddedApp',
  'ExtendBusyReworking',
  'ExtendBusyReworkingOnce',
  'LocalAddressbookIntegration',
  'ReadAllAddressBooks',
  'ReadAllCompanys',
  'ReadAllIvrConfigurations',
  'ReadAllNumberLists',
  'ReadAllVoipAutoconfigDevices',
  'ReadAllVoipCalls',
  'ReadAllVoipSoundFiles',
  'ReadCallJournal',
  'ReadCallbackRequests',
  'ReadCompanyIvrConfigurations',
  'ReadCompanyMfaMethods',
  'ReadCompanyVoipCalls',
  'ReadCompanyVoipDevices',
  'ReadGroupActiveCalls',
  'ReadGroupVoipCalls',
  'ReadGroupVoipDevices',
  'ReadGroupVoipRoutes',
  'ReadOtherCompanyRoles',
  'ReadOwnAuthenticatedDevices',
  'ReadOwnChatRooms',
  'ReadOwnGroups',
  'ReadOwnMfaMethods',
  'ReadOwnTeams',
  'ReadOwnVoipDevices',
  'ReadPersonVoipSoundFiles',
  'ReadRedirectsOfCompanyVoipRoutes',
  'ReadRedirectsOfGroupVoipRoutes',
  'ReadRedirectsOfOwnVoipRoutes',
  'ReadSalesRefCompanys',
  'ReadTenantAutomaticCallbackRequest',
  'ReadTenantDialplans',
  'ReadTenantGroups',
  'ReadTenantIvrConfigurations',
  'ReadTenantNumberBlocks',
  'ReadTenantNumberLists',
  'ReadTenantTeams',
  'ReadTenantUsers',
  'ReadTenantVoipAutoconfigDevices',
  'ReadTenantVoipCalls',
  'ReadTenantVoipDevices',
  'ReadTenantVoipSoundFiles',
  'SendProblemReports',
  'StartBusyReworking',
  'StopBusyReworking',
  'Unknown',
  'User',
  'VideoCalls',
  'VoipVipFeatures',
  'WebRTC',
  'WriteAllUsers',
  'WriteGroupUsers',
  'WriteOwnCompany',
  'WriteOwnCompanyUsers',
  'WriteTenantUsers',
  'XmppSend',
]);

export class User extends Message {
  static override className = 'User';
  static override wireOrder = [
    15, 16, 19, 35, 17, 23, 31, 21, 18, 14, 30, 5, 3, 2, 13, 32, 6, 10, 4, 25, 26, 27, 8, 29, 28, 22, 34, 7,
    11, 12, 9, 20, 33,
  ];

  id = int64('id', 2);
  loginName = text('ln', 3);
  plaintextAlternateLoginNames = text('paln', 4);
  alternateLoginNames = list(Text, 'aln', 5);
  externalLoginName = text('eln', 6);
  externalLoginOnly = bool('elo', 7);
  requireMultiFactorAuthentication = bool('mfa', 8);
  personId = int64('pe', 9);
  settings = one(Settings, 's', 10);
  companyId = int64('co', 11);
  tenantId = int64('te', 12);
  banned = bool('ban', 13);
  approved = bool('app', 14);
  mailUser = bool('mu', 15);
  rootUser = bool('ru', 16);
  unpersonalizedAccount = bool('ua', 17);
  createdAt = date('crat', 18);
  lastModifiedByUserId = int64('lmb', 34);
  lastModifiedByUserAt = date('lmba', 35);
  lastModifiedAt = date('lmat', 19);
  registeredOn = date('ron', 20);
  regConfirmedOn = date('con', 21);
  regIp = text('rip', 22);
  passwordResetDate = date('prd', 23);
  test = bool('test', 25);
  chatName = text('cn', 26);
  chatDomainId = int64('dom', 27);
  groupsIds = list(Int64, 'gr', 28);
  readGroupsIds = list(Int64, 'rgr', 29);
  rolesIds = list(Int64, 'rol', 30);
  visibleBillingTypesIds = list(Int64, 'vbt', 31);
  timedProfilesIds = list(Int64, 'tp', 32);
  lastPasswordUse = date('lu', 33);
}

export class UserRow extends Message {
  static override className = 'UserRow';

  tenant = one(Tenant, 'tenant', 2);
  company = one(Company, 'company', 3);
  person = one(Person, 'person', 4);
  user = one(User, 'user', 5);
  chatId = text('chatId', 6);
  mfaActive = optionalBool('mfaActive', 7);
  mfaIssues = list(Text, 'mfaIssues', 8);
}

export class UserAppKey extends Message {
  static override className = 'UserAppKey';

  id = int64('id', 2);
  userId = int64('u', 3);
  name = text('n', 4);
  active = bool('a', 5);
  webdav = bool('wd', 6);
  exports = bool('exp', 7);
  ftp = bool('ftp', 8);
  ldap = bool('ldap', 9);
  ldapAuthOnly = bool('ldapa', 10);
  xmpp = bool('xmpp', 11);
  apiv1 = bool('apiv1', 12);
  provisioning = bool('prov', 13);
  backendApiv2 = bool('be', 14);
  createdAt = date('ca', 15);
  lastUse = date('lu', 16);
}

export class UserAppKeyDetails extends Message {
  static override className = 'UserAppKeyDetails';
  static override wireOrder = [3, 4, 2];

  userAppKey = one(UserAppKey, 'userAppKey', 2);
  allowApiV2AppKeys = bool('allowApiV2AppKeys', 3);
  serializedId = id('serializedId', 4);

  get id() {
    return this.serializedId;
  }
}

export class UserAppKeyRow extends Message {
  static override className = 'UserAppKeyRow';
}

export class UserAuthenticatedDevice extends Message {
  static override className = 'UserAuthenticatedDevice';

  id = int64('id', 2);
  deviceId = int64('did', 3);
  userId = int64('u', 4);
  mfaChecked = bool('mc', 5);
  rememberMe = bool('rm', 6);
  sequenceNumber = int64('sn', 7);
  sequenceLastUpdateAt = date('slu', 8);
  createdIp = text('cip', 9);
  createdAt = date('ca', 10);
  createdUserAgent = text('cua', 11);
  domain = text('d', 12);
  lastLoginIp = text('lip', 13);
  lastLoginAt = date('ll', 14);
  lastOnlineAt = date('la', 15);
  lastLoginUserAgent = text('lua', 16);
  lastLoginClientInfo = text('ci', 17);
  lastLoginDeviceType = text('ldt', 18);
  lastLoginExecutedOn = text('lde', 19);
  lastLoginClientVersion = text('ldv', 20);
  creationCause = text('cc', 21);
  trusted = bool('tr', 22);
}

export class UserAuthenticatedDeviceDetails extends Message {
  static override className = 'UserAuthenticatedDeviceDetails';

  userAuthenticatedDevice = one(UserAuthenticatedDevice, 'userAuthenticatedDevice', 2);
  currentDevice = bool('currentDevice', 3);
  serializedId = id('serializedId', 4);

  get id() {
    return this.serializedId;
  }
}

export class UserAuthenticatedDeviceRow extends Message {
  static override className = 'UserAuthenticatedDeviceRow';
}

export class UserAuthenticatedDeviceRequest extends Message {
  static override className = 'UserAuthenticatedDeviceRequest';
  static override wireOrder = [5, 4, 3, 2];

  userId = int64('userId', 2);
  online = optionalBool('online', 3);
  pushRegistration = optionalBool('pushRegistration', 4);
  deviceIds = list(Int64, 'deviceIds', 5);
}

export class UserEmailAuthenticationMethod extends Message {
  static override className = 'UserEmailAuthenticationMethod';
  static override wireOrder = [7, 6, 5, 2, 3, 4];

  id = int64('id', 2);
  userId = int64('userId', 3);
  email = text('email', 4);
  active = bool('active', 5);
  autoSend = bool('autoSend', 6, true);
  codeLength = int32('codeLength', 7, 6);
}

export class UserEmailAuthenticationMethodDetails extends Message {
  static override className = 'UserEmailAuthenticationMethodDetails';
  static override wireOrder = [2, 6, 3, 5];

  userEmailAuthenticationMethod = one(UserEmailAuthenticationMethod, 'userEmailAuthenticationMethod', 2);
  challengeStateOpen = bool('challengeStateOpen', 3);
  lastChallengeSendDate = date('lastChallengeSendDate', 6);
  serializedId = id('serializedId', 5);

  get id() {
    return this.serializedId;
  }
}

export class UserOtpAuthenticationMethod extends Message {
  static override className = 'UserOtpAuthenticationMethod';

  id = int64('id', 2);
  userId = int64('u', 3);
  name = text('n', 4);
  type = text('typ', 5, 'TOTP');
  active = bool('a', 6);
  createdAt = date('ca', 7);
  hashFunction = text('hf', 8, 'SHA1');
  codeLength = int32('cl', 9, 6);
  hotpCounter = int64('counter', 10);
  timePeriodSeconds = int32('tps', 11, 30);
  discrepancy = int32('d', 12, 1);
}

export class UserOtpAuthenticationMethodDetails extends Message {
  static override className = 'UserOtpAuthenticationMethodDetails';
  static override wireOrder = [3, 2, 6, 7, 4];

  userOtpAuthenticationMethod = one(UserOtpAuthenticationMethod, 'us', 2);
  qrCodeDataUrl = text('qr', 3);
  supportedHashMethods = list(Text, 'shm', 4);
  sharedSecret = text('ss', 7);
  serializedId = id('serializedId', 6);

  get id() {
    return this.serializedId;
  }
}

export class UserOtpAuthenticationMethodRequest extends Message {
  static override className = 'UserOtpAuthenticationMethodRequest';

  userId = int64('userId', 2);
  otpType = text('otpType', 3);
}

export class QuickDialKeySetting extends Message {
  static override className = 'QuickDialKeySetting';

  contactId = optionalInt64('cid', 2);
  contactNumberType = text('cnt', 3);
  displayName = text('displayName', 4);
  forwardCallToTargetNumber = text('fct', 5);
  keycode = text('keycode', 6);
  routeId = optionalInt64('rid', 7);
  silentEmergencyCallActiveRouteId = optionalInt64('secarid', 8);
  silentEmergencyCallSoundFileId = optionalInt64('secsfid', 9);
  silentEmergencyCallTargetNumber = text('sectn', 10);
  targetNumber = text('targetNumber', 11);
  teamBookingDeviceId = optionalInt64('tbdid', 12);
  teamBookingTeamId = optionalInt64('tbtid', 13);
}

export class Settings extends Message {
  static override className = 'Settings';

  id = int64('id', 2);
  userInterfaceLanguage = text('userInterfaceLanguage', 3);
  timezone = text('timezone', 4);
  defaultTaskViewConfigId = int64('defaultTaskViewConfigId', 5);
  homeTaskViewConfigId = int64('homeTaskViewConfigId', 6);
  preferredTeamId = int64('preferredTeamId', 7);
  autoNewTaskTypeId = int64('autoNewTaskTypeId', 8);
  signature = text('signature', 9);
  coordinationDefaultExpandAll = bool('coordinationDefaultExpandAll', 10);
  coordinationReceiveNotificationOnCreate = bool('coordinationReceiveNotificationOnCreate', 11);
  coordinationReceiveNotificationOnUpdate = bool('coordinationReceiveNotificationOnUpdate', 12);
  coordinationReceiveNotificationOnClose = bool('coordinationReceiveNotificationOnClose', 13);
  coordinationReceiveNotificationOnDelete = bool('coordinationReceiveNotificationOnDelete', 14);
  coordinationReceiveNotificationOnGreen = bool('coordinationReceiveNotificationOnGreen', 15);
  coordinationReceiveNotificationOnYellow = bool('coordinationReceiveNotificationOnYellow', 16);
  coordinationReceiveNotificationOnRed = bool('coordinationReceiveNotificationOnRed', 17);
  coordinationReceiveDailySummary = bool('coordinationReceiveDailySummary', 18);
  coordinationAgentSelectionAsPopup = bool('coordinationAgentSelectionAsPopup', 19);
  voipForwardBackOnIdleMsec = int64('voipForwardBackOnIdleMsec', 20);
  voipForwardBackOnUnreachable = bool('voipForwardBackOnUnreachable', 21);
  voipForwardIgnoreDnd = bool('voipForwardIgnoreDnd', 22);
  voipForwardIgnoreRedirect = bool('voipForwardIgnoreRedirect', 23);
  voipForwardActionOnTalkingInt = int64('voipForwardActionOnTalkingInt', 24);
  voipAutoAnswerDialout = bool('voipAutoAnswerDialout', 25);
  voipAutoAnswerCatch = bool('voipAutoAnswerCatch', 26);
  voipAskForDialout = bool('voipAskForDialout', 27);
  voipDialoutWithDialplan = bool('voipDialoutWithDialplan', 28);
  pin = text('pin', 29);
  sortRoutesByLastName = bool('sortRoutesByLastName', 30);
  sortPersonsByLastName = bool('sortPersonsByLastName', 31);
  chatBuddyListType = one(ChatBuddyListType, 'chatBuddyListType', 32);
  routeBuddyListType = one(RouteBuddyListType, 'routeBuddyListType', 33);
  chatBuddyListVisibilityType = one(ChatBuddyListVisibilityType, 'chatBuddyListVisibilityType', 34);
  overrideChatStatusWhileTalkingOffline = bool('overrideChatStatusWhileTalkingOffline', 35);
  overrideChatStatusWhileTalking = text('overrideChatStatusWhileTalking', 36);
  overrideChatStatusWhileDnd = text('overrideChatStatusWhileDnd', 37);
  overrideChatStatusWhileDndWithMessage = bool('overrideChatStatusWhileDndWithMessage', 38);
  pushChatStatus = one(UserChatStatus, 'pushChatStatus', 39);
  pushChatStatusMessage = text('pushChatStatusMessage', 40);
  pushMissedCallsDnd = bool('pushMissedCallsDnd', 41);
  xmppAvatarChange = bool('xmppAvatarChange', 42);
  openVoipRoutesExtended = bool('openVoipRoutesExtended', 43);
  quickDialKeys = list(QuickDialKeySetting, 'quickDialKeys', 44);
  mailQuota = int64('mailQuota', 45);
  mailGreyListing = bool('mailGreyListing', 46);
  mailPrimaryAddress = text('mailPrimaryAddress', 47);
  uiMode = one(UiMode, 'uiMode', 48);
}

contents({
  740: UserAuthenticatedDeviceRequest,
  741: UserOtpAuthenticationMethodDetails,
  742: UserOtpAuthenticationMethodRequest,
});

entities({
  765: User,
  766: UserRow,
  767: UserAppKey,
  768: UserAppKeyDetails,
  769: UserAppKeyRow,
  770: UserAuthenticatedDevice,
  771: UserAuthenticatedDeviceDetails,
  772: UserAuthenticatedDeviceRow,
  773: UserEmailAuthenticationMethodDetails,
  774: UserOtpAuthenticationMethod,
});
