/** What users may do: rights, and the roles that bundle them. */
import {
  contents,
  date,
  entities,
  enumeration,
  id,
  int64,
  list,
  type MemberOf,
  Message,
  map,
  one,
  optionalBool,
  Text,
  text,
  unordered,
} from '../codec/fields';

/** Most names say what may be done, how widely, and with what. */
export type UserRight = MemberOf<typeof UserRight>;
/**
 * The names stand in order of character codes, capitals before small letters, which is why
 * `AdminVoipRouteSettings` comes before `Administrator` and `Unknown` sits near the end.
 * `RightsGroup` and `UserRightIncludes` refer to these members, while a `Role` holds its rights as
 * plain text.
 */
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

export class Role extends Message {
  static override className = 'Role';

  id = int64('id', 2);
  tenantId = int64('tenantId', 3);
  companyId = int64('companyId', 4);
  name = text('name', 5);
  description = text('description', 6);
  lastModifiedByUserId = int64('lmb', 7);
  lastModifiedAt = date('lmat', 8);
  /** The names of the rights, also of those that this client does not know. */
  rights = unordered(Text, 'rights', 9);
}

/** Whoever has the one right has the others too. */
export class UserRightIncludes extends Message {
  static override className = 'UserRightIncludes';

  /**
   * The right that brings the others with it; the relation reads from here to `included`, not
   * back.
   */
  userRight = one(UserRight, 'userRight', 2);
  included = list(UserRight, 'included', 3);
}

/** One thing that can be allowed: altogether, or as widely as one of the last five rights says. */
export class RightsGroup extends Message {
  static override className = 'RightsGroup';

  category = text('category', 2);
  /**
   * Both `name` and `label` can be keys into `descriptionByUserRight` of `RoleDetails`, so
   * altering either one here can lose the description.
   */
  name = text('name', 3);
  label = text('label', 4);
  right = one(UserRight, 'right', 5);
  /**
   * From here the scopes narrow: all, tenant, company, group, own. `ReadAllVoipCalls`,
   * `ReadTenantVoipCalls`, `ReadCompanyVoipCalls` and `ReadGroupVoipCalls` make such a series, and
   * as `UserRight` has no `ReadOwnVoipCalls`, a series can have gaps.
   */
  allRight = one(UserRight, 'allRight', 6);
  tenantRight = one(UserRight, 'tenantRight', 7);
  companyRight = one(UserRight, 'companyRight', 8);
  groupRight = one(UserRight, 'groupRight', 9);
  ownRight = one(UserRight, 'ownRight', 10);
}

/** A role with all that its form shows. */
export class RoleDetails extends Message {
  static override className = 'RoleDetails';

  role = one(Role, 'rl', 2);
  rightsGroups = list(RightsGroup, 'rg', 3);
  /**
   * Keyed by the name of a right, so the texts in `rights` of the role can be looked up directly.
   */
  labelByUserRight = map(Text, 'url', 4);
  /** By the name of a right, or by the name or label of a group. */
  descriptionByUserRight = map(Text, 'urd', 5);
  /**
   * A list, not a map: to learn what a right brings with it, search for the entry with that
   * `userRight`.
   */
  includes = list(UserRightIncludes, 'uri', 6);
  /**
   * The values are text, so a right found here has to be matched by its name, as with `rights` of
   * the role.
   */
  rightToApplyByGroup = map(Text, 'r2g', 7);
  serializedId = id('serializedId', 8);

  /**
   * This is the serialized id of the details, not the `int64` id of the role, which is `role.id`.
   * With a getter alone it can't be assigned; set `serializedId` instead.
   */
  get id() {
    return this.serializedId;
  }
}

export class RoleRequest extends Message {
  static override className = 'RoleRequest';
  /**
   * These are field numbers: `metaData`, `companyId`, `tenantId`, `defaultRoles`, `twoLetterLang`.
   * The order follows neither the numbers nor the declarations, so renumbering a field means
   * changing this list too.
   */
  static override wireOrder = [5, 3, 2, 6, 4];

  tenantId = int64('tenantId', 2);
  companyId = int64('companyId', 3);
  defaultRoles = optionalBool('defaultRoles', 6);
  /** The language of the labels. */
  twoLetterLang = text('twoLetterLang', 4);
  metaData = optionalBool('metaData', 5);
}

// `RightsGroup` and `UserRightIncludes` have no number of their own, as they travel inside
// `RoleDetails`.
contents({ 1260: RoleDetails, 1261: RoleRequest });

// `Role` is registered as an entity, although it also occurs within `RoleDetails`. Both
// registrations run when the module is loaded, so an `import type` of these classes does not bring
// them about.
entities({ 1285: Role });
