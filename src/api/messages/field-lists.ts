/**
 * The groups of fields that data access can name for each kind of entity. The prefix tells the kind of access; which
 * fields a group holds is the server's to say.
 */
import { enumeration, type MemberOf } from '../codec/fields';

export type AddressBookFieldList = MemberOf<typeof AddressBookFieldList>;
export const AddressBookFieldList = enumeration('AddressBookFieldList', [
  'ApiDetails',
  'ApiDetailsNotPrivate',
  'ApiList',
  'ApiWrite',
  'ApiWriteAdminCompanyNotPrivate',
  'ApiWriteContactPrefix',
  'ApiWriteNotPrivate',
]);

export type AutoconfigDeviceFieldList = MemberOf<typeof AutoconfigDeviceFieldList>;
export const AutoconfigDeviceFieldList = enumeration('AutoconfigDeviceFieldList', [
  'ApiDetails',
  'ApiDetailsAdministrator',
  'ApiDetailsLdap',
  'ApiList',
  'ApiListAccessVoipDevice',
  'ApiListAdministrator',
  'ApiListTenant',
  'ApiPreview',
  'ApiWrite',
  'ApiWriteAdministrator',
  'ApiWriteGroup',
  'ApiWriteHotdesking',
  'ApiWriteLdap',
]);

export type CallPositionAnnouncementFieldList = MemberOf<typeof CallPositionAnnouncementFieldList>;
export const CallPositionAnnouncementFieldList = enumeration('CallPositionAnnouncementFieldList', [
  'ApiDetails',
  'ApiDetailsAll',
  'ApiDetailsTenant',
  'ApiList',
  'ApiListAll',
  'ApiListTenant',
  'ApiWrite',
  'ApiWriteAll',
  'ApiWriteTenant',
]);

export type CategoryFieldList = MemberOf<typeof CategoryFieldList>;
export const CategoryFieldList = enumeration('CategoryFieldList', [
  'ApiDetails',
  'ApiDetailsAll',
  'ApiList',
  'ApiListAll',
  'ApiWrite',
  'ApiWriteAll',
]);

export type ConferenceRoomProfileFieldList = MemberOf<typeof ConferenceRoomProfileFieldList>;
export const ConferenceRoomProfileFieldList = enumeration('ConferenceRoomProfileFieldList', [
  'ApiDetails',
  'ApiDetailsAll',
  'ApiDetailsTenant',
  'ApiList',
  'ApiListAll',
  'ApiListTenant',
]);

export type ContactFieldList = MemberOf<typeof ContactFieldList>;
export const ContactFieldList = enumeration('ContactFieldList', [
  'ApiDetails',
  'ApiDetailsBillingFields',
  'ApiDetailsConfidential',
  'ApiDetailsEmployeeHrFields',
  'ApiDetailsEmployeeNumber',
  'ApiDetailsSharedHrFields',
  'ApiDetailsTenant',
  'ApiDetailsTimedDialplans',
  'ApiDetailsWrittenBy',
  'ApiList',
  'ApiListConfidential',
  'ApiListEmployeeNumber',
  'ApiListSharedHrFields',
  'ApiListTenant',
  'ApiReadCompany2faPolicy',
  'ApiWrite',
  'ApiWriteAddressBook',
  'ApiWriteBillingFields',
  'ApiWriteCompany',
  'ApiWriteCompany2faPolicy',
  'ApiWriteCompanyNumber',
  'ApiWriteConfidential',
  'ApiWriteEmployee',
  'ApiWriteEmployeeHrFields',
  'ApiWriteEmployeeNumber',
  'ApiWriteSharedHrFields',
  'ApiWriteSuperordinateCompany',
  'ApiWriteTimedDialplans',
  'ApiWriteVip',
]);

export type DeviceFieldList = MemberOf<typeof DeviceFieldList>;
export const DeviceFieldList = enumeration('DeviceFieldList', [
  'ApiListRead',
  'ApiListSettings',
  'ApiRead',
  'ApiReadAll',
  'ApiReadConfExtended',
  'ApiReadConfSimple',
  'ApiReadForwardMessages',
  'ApiReadOrigSipClient',
  'ApiReadOrigSipClientNone',
  'ApiReadPersonalIvr',
  'ApiWrite',
  'ApiWriteAcd',
  'ApiWriteAdvancedSipPhone',
  'ApiWriteAll',
  'ApiWriteAnsweringMachineMessages',
  'ApiWriteConfExtended',
  'ApiWriteConfSimple',
  'ApiWriteDeviceCaps',
  'ApiWriteDomain',
  'ApiWriteForwardMessages',
  'ApiWriteGroup',
  'ApiWriteGroupCall',
  'ApiWriteOrigSipClient',
  'ApiWriteOrigSipClientNone',
  'ApiWritePersonalIvr',
]);

export type GroupFieldList = MemberOf<typeof GroupFieldList>;
export const GroupFieldList = enumeration('GroupFieldList', [
  'ApiDetails',
  'ApiDetailsAll',
  'ApiDetailsTenant',
  'ApiList',
  'ApiListAll',
  'ApiListTenant',
  'ApiWrite',
  'ApiWriteAll',
  'ApiWriteTenant',
]);

export type HolidayCollectionFieldList = MemberOf<typeof HolidayCollectionFieldList>;
export const HolidayCollectionFieldList = enumeration('HolidayCollectionFieldList', [
  'ApiDetailsRead',
  'ApiDetailsWrite',
  'ApiDetailsWriteTenant',
  'ApiList',
  'ApiListAll',
]);

export type NumberBlockFieldList = MemberOf<typeof NumberBlockFieldList>;
export const NumberBlockFieldList = enumeration('NumberBlockFieldList', [
  'ApiDetails',
  'ApiDetailsAll',
  'ApiDetailsProvider',
  'ApiDetailsRouting',
  'ApiDetailsTenant',
  'ApiList',
  'ApiListAll',
  'ApiListProvider',
  'ApiListRouting',
  'ApiListTenant',
  'ApiWrite',
]);

export type NumberListFieldList = MemberOf<typeof NumberListFieldList>;
export const NumberListFieldList = enumeration('NumberListFieldList', [
  'ApiDetails',
  'ApiDetailsCompany',
  'ApiDetailsTenant',
  'ApiList',
  'ApiListAll',
  'ApiWrite',
  'ApiWriteAll',
  'ApiWriteCompany',
  'ApiWriteParents',
  'ApiWriteTenant',
]);

export type PersonalIvrConfigurationFieldList = MemberOf<typeof PersonalIvrConfigurationFieldList>;
export const PersonalIvrConfigurationFieldList = enumeration('PersonalIvrConfigurationFieldList', [
  'ApiDetails',
  'ApiList',
  'ApiWrite',
  'ApiWriteAll',
  'ApiWriteCompany',
  'ApiWriteTenant',
]);

export type RouteFieldList = MemberOf<typeof RouteFieldList>;
export const RouteFieldList = enumeration('RouteFieldList', [
  'ApiListAccessAdminRouteList',
  'ApiListAll',
  'ApiListBigAdmin',
  'ApiListCallRecording',
  'ApiListDevices',
  'ApiListRead',
  'ApiListRedirs',
  'ApiListTenant',
  'ApiRead',
  'ApiReadAdminAllVoipRoutes',
  'ApiReadAll',
  'ApiReadAnsweringMachine',
  'ApiReadBigAdmin',
  'ApiReadCallRecording',
  'ApiReadRedirs',
  'ApiWrite',
  'ApiWriteAdvancedACD',
  'ApiWriteAll',
  'ApiWriteBigAdmin',
  'ApiWriteCallPositions',
  'ApiWriteCallRecording',
  'ApiWriteGroup',
  'ApiWriteGroupCall',
  'ApiWritePrivateIdentity',
  'ApiWriteRedirs',
  'ApiWriteReworkTime',
  'ApiWriteSettings',
  'ApiWriteSettingsAndAdminAll',
  'ApiWriteSettingsAndAdvancedACD',
  'ApiWriteVoipDomain',
  'ApiWriteWaitIvr',
]);

export type SettingsFieldList = MemberOf<typeof SettingsFieldList>;
export const SettingsFieldList = enumeration('SettingsFieldList', [
  'ApiDetails',
  'ApiDetailsConfidential',
  'ApiDetailsExternalDialout',
  'ApiDetailsMail',
  'ApiDetailsRoot',
  'ApiDetailsVoipVipFeatures',
  'ApiList',
  'ApiOwn',
  'ApiWrite',
  'ApiWriteCompany',
]);

export type SoundFileFieldList = MemberOf<typeof SoundFileFieldList>;
export const SoundFileFieldList = enumeration('SoundFileFieldList', [
  'ApiDetails',
  'ApiDetailsFull',
  'ApiList',
  'ApiListAll',
  'ApiListFull',
  'ApiWrite',
  'ApiWriteAll',
  'ApiWriteFull',
  'ApiWriteTenant',
]);

export type TeamFieldList = MemberOf<typeof TeamFieldList>;
export const TeamFieldList = enumeration('TeamFieldList', [
  'ApiDetails',
  'ApiDetailsTenant',
  'ApiList',
  'ApiListAll',
  'ApiListTenant',
  'ApiWrite',
  'ApiWriteTenant',
]);

export type TenantFieldList = MemberOf<typeof TenantFieldList>;
export const TenantFieldList = enumeration('TenantFieldList', [
  'ApiDetails',
  'ApiDetailsConfidential',
  'ApiList',
  'ApiListConfidential',
  'ApiRead2faPolicy',
  'ApiWrite2faPolicy',
]);

export type TimedSoundFileFieldList = MemberOf<typeof TimedSoundFileFieldList>;
export const TimedSoundFileFieldList = enumeration('TimedSoundFileFieldList', [
  'ApiDetails',
  'ApiDetailsFull',
  'ApiList',
  'ApiListFull',
  'ApiWrite',
  'ApiWriteFull',
]);

export type UserFieldList = MemberOf<typeof UserFieldList>;
export const UserFieldList = enumeration('UserFieldList', [
  'ApiCreate',
  'ApiDetails',
  'ApiDetailsAdministrator',
  'ApiDetailsAll',
  'ApiDetailsConfidential',
  'ApiDetailsExternalDialout',
  'ApiDetailsMail',
  'ApiDetailsMfa',
  'ApiDetailsRoot',
  'ApiDetailsTenant',
  'ApiDetailsVoipVipFeatures',
  'ApiDetailsWriteAllowed',
  'ApiExternalLogin',
  'ApiList',
  'ApiListAdmin',
  'ApiListAll',
  'ApiListMfa',
  'ApiListTenant',
  'ApiWrite',
  'ApiWriteAdministrator',
  'ApiWriteCompany',
  'ApiWriteCompanyNotOwn',
  'ApiWriteExternalDialout',
  'ApiWriteExternalLogin',
  'ApiWriteGroups',
  'ApiWriteMail',
  'ApiWriteNotOwn',
  'ApiWriteOwn',
  'ApiWriteVoipVipFeatures',
]);

export type VoipDomainFieldList = MemberOf<typeof VoipDomainFieldList>;
export const VoipDomainFieldList = enumeration('VoipDomainFieldList', [
  'ApiDetailsRead',
  'ApiDetailsReadTenant',
  'ApiDetailsWrite',
  'ApiList',
  'ApiListAdministrator',
  'ApiListTenant',
]);

export type AutomaticCallbackRequestFieldList = MemberOf<typeof AutomaticCallbackRequestFieldList>;
export const AutomaticCallbackRequestFieldList = enumeration('AutomaticCallbackRequestFieldList', [
  'ApiDetails',
  'ApiList',
]);
