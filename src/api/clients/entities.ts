/** Every entity that the server stores, with the paths where it is read and changed. */
import { isA, isText } from '../contract/api-client';
import { AddressBookRequest } from '../messages/address-books';
import {
  AutoconfigDeviceDetailsActionResponse,
  AutoconfigDeviceRequest,
  ButtonConfigurationActionResponse,
  ButtonConfigurationMetaResponse,
  ButtonConfigurationRequest,
} from '../messages/autoconfig-devices';
import {
  CallCenterConfigRequest,
  LiveCallStatsRequest,
  VoipCallRecentStatsResponse,
} from '../messages/call-statistics';
import { AutomaticCallbackRequestRequest } from '../messages/callbacks';
import { ChangeLogEntryRequest } from '../messages/client-updates';
import { ContactRequest, PersonCreateUserResponse, PersonJidResponse } from '../messages/contact-requests';
import { TenantRequest } from '../messages/contacts';
import { DaoFetchResponse, FieldErrors } from '../messages/data-access';
import {
  ConferenceRoomProfileRequest,
  DeviceDetailsActionResponse,
  DeviceRequest,
} from '../messages/device-administration';
import { DocumentRequest } from '../messages/documents';
import { BankAccountRequest, BillingTypeRequest, CategoryRequest } from '../messages/master-data';
import { DialplanEntryRequest, DialplanRequest, NumberListRequest } from '../messages/numbers';
import { GroupActionResponse, GroupRequest, LocationRequest, TeamRequest } from '../messages/organisation';
import {
  OutgoingFaxMessageActionResponse,
  OutgoingFaxMessageRequest,
  OutgoingFaxMessageSendResponse,
} from '../messages/outgoing-faxes';
import { RouteActionResponse, RouteRequest } from '../messages/route-administration';
import {
  CallPositionAnnouncementRequest,
  CallPositionGroupRequest,
  PositionAnnouncementSoundFileRequest,
  SoundFileRequest,
  TimedSoundFileRequest,
} from '../messages/sound-files';
import { UserRequest, UserResponseActionResponse } from '../messages/user-administration';
import { ResetAuthenticatedDevicesResponse } from '../messages/user-security';
import {
  PersonalIvrConfigurationRequest,
  PersonalIvrConfigurationSoundFileRequest,
  ScriptTemplateRequest,
} from '../messages/voice-menus';
import { VoipCallRequest } from '../messages/voip-calls';
import { VoipDomainRequest } from '../messages/voip-domains';
import { entityClient, entityReader } from './entity-client';

export class AddressBookClientService extends entityClient(
  'AddressBookClientService',
  AddressBookRequest,
  '/crm/addressBook',
) {}

export class AddressBookRowClientService extends entityReader(
  'AddressBookRowClientService',
  AddressBookRequest,
  '/crm/addressBook/rowQuery',
) {}

export class AutoconfigDeviceClientService extends entityClient(
  'AutoconfigDeviceClientService',
  AutoconfigDeviceRequest,
  '/voip/autoconfigDevice',
) {}

export class AutoconfigDeviceDetailsClientService extends entityClient(
  'AutoconfigDeviceDetailsClientService',
  AutoconfigDeviceRequest,
  '/voip/autoconfigDevice/details',
) {
  readonly performAction = this.single(
    '/voip/autoconfigDevice/action',
    isA(AutoconfigDeviceDetailsActionResponse),
  );
}

export class AutoconfigDeviceRowClientService extends entityReader(
  'AutoconfigDeviceRowClientService',
  AutoconfigDeviceRequest,
  '/voip/autoconfigDevice/rowQuery',
) {}

export class AutomaticCallbackRequestClientService extends entityClient(
  'AutomaticCallbackRequestClientService',
  AutomaticCallbackRequestRequest,
  '/voip/automaticCallbackRequest',
) {}

export class BankAccountClientService extends entityClient(
  'BankAccountClientService',
  BankAccountRequest,
  '/access/bankAccount',
) {}

export class BankAccountDetailsClientService extends entityClient(
  'BankAccountDetailsClientService',
  BankAccountRequest,
  '/access/bankAccount/details',
) {}

export class BillingTypeClientService extends entityClient(
  'BillingTypeClientService',
  BillingTypeRequest,
  '/billing/billingType',
) {}

const buttonAction = '/voip/buttonConfiguration/action';

export class ButtonConfigurationClientService extends entityClient(
  'ButtonConfigurationClientService',
  ButtonConfigurationRequest,
  '/voip/buttonConfiguration',
) {
  readonly performAction = this.single(buttonAction, isA(ButtonConfigurationActionResponse));
  readonly getMeta = this.single(buttonAction, isA(ButtonConfigurationMetaResponse));
}

export class CallCenterConfigClientService extends entityClient(
  'CallCenterConfigClientService',
  CallCenterConfigRequest,
  '/voip/callCenterConfig',
) {}

export class CallPositionAnnouncementClientService extends entityClient(
  'CallPositionAnnouncementClientService',
  CallPositionAnnouncementRequest,
  '/voip/callPositionAnnouncement',
) {}

export class CallPositionGroupClientService extends entityClient(
  'CallPositionGroupClientService',
  CallPositionGroupRequest,
  '/voip/callPositionGroup',
) {}

export class CategoryClientService extends entityClient(
  'CategoryClientService',
  CategoryRequest,
  '/crm/category',
) {}

export class ChangeLogEntryClientService extends entityReader(
  'ChangeLogEntryClientService',
  ChangeLogEntryRequest,
  '/misc/changeLogEntry/query',
) {}

export class ConferenceRoomProfileClientService extends entityClient(
  'ConferenceRoomProfileClientService',
  ConferenceRoomProfileRequest,
  '/voip/conferenceRoomProfile',
) {}

const contacts = '/access/contact/query';
const contactCustom = '/access/contact/custom/query';

export class ContactClientService extends entityClient(
  'ContactClientService',
  ContactRequest,
  '/access/contact',
) {
  readonly getPersonJids = this.single(contactCustom, isA(PersonJidResponse));
  readonly createUsers = this.single(contactCustom, isA(PersonCreateUserResponse));
  readonly fetch = this.single(contacts, isA(DaoFetchResponse));
  readonly observeFetch = this.observed(contacts, isA(DaoFetchResponse));
  readonly bidiObserveFetch = this.bidirectional(contacts, isA(DaoFetchResponse));
}

export class DeviceClientService extends entityClient('DeviceClientService', DeviceRequest, '/voip/device') {}

export class DeviceDetailsClientService extends entityClient(
  'DeviceDetailsClientService',
  DeviceRequest,
  '/voip/device/details',
) {
  readonly performActions = this.single('/voip/device/action', isA(DeviceDetailsActionResponse));
}

export class DeviceRowClientService extends entityReader(
  'DeviceRowClientService',
  DeviceRequest,
  '/voip/device/rowQuery',
) {}

export class DialplanClientService extends entityClient(
  'DialplanClientService',
  DialplanRequest,
  '/voip/dialplan',
) {}

export class DialplanDetailsClientService extends entityClient(
  'DialplanDetailsClientService',
  DialplanRequest,
  '/voip/dialplan/details',
) {}

export class DialplanEntryClientService extends entityClient(
  'DialplanEntryClientService',
  DialplanEntryRequest,
  '/voip/dialplanEntry',
) {}

export class DocumentRowClientService extends entityReader(
  'DocumentRowClientService',
  DocumentRequest,
  '/data/document/rowQuery',
) {}

export class GroupClientService extends entityClient('GroupClientService', GroupRequest, '/access/group') {
  readonly performActions = this.single('/access/group/action', isA(GroupActionResponse));
}

export class LiveCallStatsClientService extends entityReader(
  'LiveCallStatsClientService',
  LiveCallStatsRequest,
  '/meta/liveCallStats/query',
) {}

export class LocationClientService extends entityClient(
  'LocationClientService',
  LocationRequest,
  '/access/location',
) {}

export class NumberListClientService extends entityClient(
  'NumberListClientService',
  NumberListRequest,
  '/voip/numberList',
) {}

export class OutgoingFaxMessageClientService extends entityClient(
  'OutgoingFaxMessageClientService',
  OutgoingFaxMessageRequest,
  '/voip/outgoingFaxMessage',
  '/voip/outgoingFaxMessage/details/update',
) {
  readonly performActions = this.single(
    '/voip/outgoingFaxMessage/action',
    isA(OutgoingFaxMessageActionResponse),
  );
  /** Answers errors by field when the fax was refused. */
  readonly send = this.single(
    '/voip/outgoingFaxMessage/send',
    isA(FieldErrors, OutgoingFaxMessageSendResponse),
  );
}

export class PersonalIvrConfigurationClientService extends entityClient(
  'PersonalIvrConfigurationClientService',
  PersonalIvrConfigurationRequest,
  '/voip/personalIvrConfiguration',
) {}

export class PersonalIvrConfigurationSoundFileClientService extends entityClient(
  'PersonalIvrConfigurationSoundFileClientService',
  PersonalIvrConfigurationSoundFileRequest,
  '/voip/personalIvrConfigurationSoundFile',
) {}

export class PositionAnnouncementSoundFileClientService extends entityClient(
  'PositionAnnouncementSoundFileClientService',
  PositionAnnouncementSoundFileRequest,
  '/voip/positionAnnouncementSoundFile',
) {}

export class RouteClientService extends entityClient('RouteClientService', RouteRequest, '/voip/route') {
  readonly performActions = this.single('/voip/route/action', isA(RouteActionResponse));
}

export class RouteDetailsClientService extends entityClient(
  'RouteDetailsClientService',
  RouteRequest,
  '/voip/route/details',
) {}

export class RouteRowClientService extends entityReader(
  'RouteRowClientService',
  RouteRequest,
  '/voip/route/rowQuery',
) {}

export class ScriptTemplateClientService extends entityClient(
  'ScriptTemplateClientService',
  ScriptTemplateRequest,
  '/voip/scriptTemplate',
) {}

export class SoundFileClientService extends entityClient(
  'SoundFileClientService',
  SoundFileRequest,
  '/voip/soundFile',
) {}

export class TeamClientService extends entityClient('TeamClientService', TeamRequest, '/access/team') {}
export class TeamDetailsClientService extends entityClient(
  'TeamDetailsClientService',
  TeamRequest,
  '/access/team/details',
) {}

export class TeamRowClientService extends entityReader(
  'TeamRowClientService',
  TeamRequest,
  '/access/team/rowQuery',
) {}

export class TenantClientService extends entityClient(
  'TenantClientService',
  TenantRequest,
  '/access/tenant',
) {}

export class TimedSoundFileClientService extends entityClient(
  'TimedSoundFileClientService',
  TimedSoundFileRequest,
  '/voip/timedSoundFile',
) {}

const userAction = '/access/user/action';

export class UserClientService extends entityClient('UserClientService', UserRequest, '/access/user') {
  readonly performActions = this.single(userAction, isA(UserResponseActionResponse));
  readonly resetAuthenticatedDevices = this.single(userAction, isA(ResetAuthenticatedDevicesResponse));
  /** Answers the password. */
  readonly generateUserAppKeyPassword = this.single(userAction, isText);
}

export class UserRowClientService extends entityReader(
  'UserRowClientService',
  UserRequest,
  '/access/user/rowQuery',
) {}

const recentStats = '/voip/stats/recent';

export class VoipCallClientService extends entityReader(
  'VoipCallClientService',
  VoipCallRequest,
  '/voip/call/query',
) {
  readonly recentStats = this.single(recentStats, isA(VoipCallRecentStatsResponse));
  readonly observeRecentStats = this.observed(recentStats, isA(VoipCallRecentStatsResponse));
  readonly bidiObserveRecentStats = this.bidirectional(recentStats, isA(VoipCallRecentStatsResponse));
}

export class VoipDomainClientService extends entityClient(
  'VoipDomainClientService',
  VoipDomainRequest,
  '/voip/voipDomain',
) {}

export class VoipDomainDetailsClientService extends entityClient(
  'VoipDomainDetailsClientService',
  VoipDomainRequest,
  '/voip/voipDomain/details',
) {}

export class VoipDomainRowClientService extends entityReader(
  'VoipDomainRowClientService',
  VoipDomainRequest,
  '/voip/voipDomain/rowQuery',
) {}
