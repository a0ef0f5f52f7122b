/** Logins, with all that their users have set. */
import {
  bool,
  contents,
  date,
  entities,
  enumeration,
  int64,
  list,
  type MemberOf,
  Message,
  OptionalInt64,
  one,
  optionalBool,
  optionalInt64,
  Text,
  text,
} from '../codec/fields';
import { UserChatStatus } from './call-signals';
import { Company, Person, Tenant } from './contacts';

/** A login, mostly of one person. */
export class User extends Message {
  static override className = 'User';
  static override wireOrder = [
    15, 16, 19, 35, 17, 23, 31, 21, 18, 14, 30, 5, 3, 2, 13, 32, 6, 10, 4, 25, 26, 27, 8, 29, 28, 22, 34, 7,
    11, 12, 9, 20, 33,
  ];

  id = int64('id', 2);
  loginName = text('ln', 3);
  /** The same as `alternateLoginNames`, in the one text that forms edit. */
  plaintextAlternateLoginNames = text('paln', 4);
  alternateLoginNames = list(Text, 'aln', 5);
  /** The name with another provider. */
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
  groupsIds = list(OptionalInt64, 'gr', 28);
  readGroupsIds = list(OptionalInt64, 'rgr', 29);
  rolesIds = list(OptionalInt64, 'rol', 30);
  visibleBillingTypesIds = list(OptionalInt64, 'vbt', 31);
  timedProfilesIds = list(OptionalInt64, 'tp', 32);
  lastPasswordUse = date('lu', 33);
}

export class UserRow extends Message {
  static override className = 'UserRow';
  static override derivedId = 9;

  tenant = one(Tenant, 'tenant', 2);
  company = one(Company, 'company', 3);
  person = one(Person, 'person', 4);
  user = one(User, 'user', 5);
  chatId = text('chatId', 6);
  mfaActive = optionalBool('mfaActive', 7);
  mfaIssues = list(Text, 'mfaIssues', 8);

  get id() {
    return this.user?.id;
  }

  /** A row has no id of its own, whatever the server sends. */
  get serializedId() {
    return this.id;
  }

  set serializedId(_) {}
}

/** Switches to a profile at this time on certain days. */
export class TimedProfile extends Message {
  static override className = 'TimedProfile';

  id = int64('id', 2);
  profileId = int64('pr', 3);
  active = bool('ac', 4, true);
  time = date('ti', 5);
  dayTypeMo = bool('mo', 6);
  dayTypeTu = bool('tu', 7);
  dayTypeWe = bool('we', 8);
  dayTypeTh = bool('th', 9);
  dayTypeFr = bool('fr', 10);
  dayTypeSa = bool('sa', 11);
  dayTypeSu = bool('su', 12);
  dayTypeHoliday = bool('ho', 13);
  userId = int64('userId', 14);
}

/** The first target that is set says what the key does: dial, book into a team, forward, call for help. */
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

export type ChatBuddyListType = MemberOf<typeof ChatBuddyListType>;
export const ChatBuddyListType = enumeration('ChatBuddyListType', [
  'OnlyBuddies',
  'Groups',
  'CompanyByGroups',
  'CompanyByLocation',
]);

export type RouteBuddyListType = MemberOf<typeof RouteBuddyListType>;
export const RouteBuddyListType = enumeration('RouteBuddyListType', [
  'CompanyByGroups',
  'CompanyByLocation',
  'Groups',
  'Location',
  'OnlyBuddies',
]);

/** Who finds this user in the presence list. */
export type ChatBuddyListVisibilityType = MemberOf<typeof ChatBuddyListVisibilityType>;
export const ChatBuddyListVisibilityType = enumeration('ChatBuddyListVisibilityType', [
  'OnlyBuddies',
  'Groups',
  'Company',
]);

/** Who sees a detail of this user. */
export type UserChatVisibility = MemberOf<typeof UserChatVisibility>;
export const UserChatVisibility = enumeration('UserChatVisibility', ['None', 'InternalBuddies', 'Buddies']);

/** Whether the simple interface can be left again. */
export type UiMode = MemberOf<typeof UiMode>;
export const UiMode = enumeration('UiMode', ['Default', 'ToggleSimple', 'LockedSimple']);

/** What a user has set. Changes name each field, as in `settings.pin`. */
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
  /** Brings a forwarded call back when nobody answers for so long; 0 leaves it there. */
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
  realNameVisibility = one(UserChatVisibility, 'realNameVisibility', 35);
  organizationVisibility = one(UserChatVisibility, 'organizationVisibility', 36);
  photoVisibility = one(UserChatVisibility, 'photoVisibility', 37);
  /** The server spells it so. */
  addressVisibity = one(UserChatVisibility, 'addressVisibity', 38);
  emailVisibility = one(UserChatVisibility, 'emailVisibility', 39);
  websiteVisibility = one(UserChatVisibility, 'websiteVisibility', 40);
  phone1Visibility = one(UserChatVisibility, 'phone1Visibility', 41);
  phone2Visibility = one(UserChatVisibility, 'phone2Visibility', 42);
  phone3Visibility = one(UserChatVisibility, 'phone3Visibility', 43);
  phonePrivateVisibility = one(UserChatVisibility, 'phonePrivateVisibility', 44);
  mobile1Visibility = one(UserChatVisibility, 'mobile1Visibility', 45);
  mobile2Visibility = one(UserChatVisibility, 'mobile2Visibility', 46);
  mobilePrivateVisibility = one(UserChatVisibility, 'mobilePrivateVisibility', 47);
  faxVisibility = one(UserChatVisibility, 'faxVisibility', 48);
  overrideChatStatusWhileTalkingOffline = bool('overrideChatStatusWhileTalkingOffline', 49);
  /** The status that others see while this user is on a call. */
  overrideChatStatusWhileTalking = text('overrideChatStatusWhileTalking', 50);
  overrideChatStatusWhileDnd = text('overrideChatStatusWhileDnd', 51);
  overrideChatStatusWhileDndWithMessage = bool('overrideChatStatusWhileDndWithMessage', 52);
  pushChatStatus = one(UserChatStatus, 'pushChatStatus', 53);
  pushChatStatusMessage = text('pushChatStatusMessage', 54);
  pushMissedCallsDnd = bool('pushMissedCallsDnd', 55);
  xmppAvatarChange = bool('xmppAvatarChange', 56);
  openVoipRoutesExtended = bool('openVoipRoutesExtended', 57);
  quickDialKeys = list(QuickDialKeySetting, 'quickDialKeys', 58);
  mailQuota = int64('mailQuota', 59);
  mailGreyListing = bool('mailGreyListing', 60);
  mailPrimaryAddress = text('mailPrimaryAddress', 61);
  uiMode = one(UiMode, 'uiMode', 62);
}

contents({ 740: UserRow });

entities({ 765: User, 766: TimedProfile });
