/** How a company is organised, and the master data that only its administration sees. */
import { isA, isBoolean } from '../contract/api-client';
import { AddressBookDeleteInfoResponse, AddressBookInfoResponse } from '../messages/address-books';
import { DocumentRequest } from '../messages/documents';
import { BankRequest, CampaignRequest, TariffRequest } from '../messages/master-data';
import { NumberBlockRequest } from '../messages/numbers';
import { DivisionRequest, HolidayCollectionRequest, HolidayRequest } from '../messages/organisation';
import { RoleRequest } from '../messages/roles';
import { UserAppKeyRequest } from '../messages/user-security';
import { PersonalIvrConfigurationSoundFileRequest } from '../messages/voice-menus';
import { VoipCallRowRequest } from '../messages/voip-calls';
import { ClientService } from './client-service';
import { entityClient, entityReader } from './entity-client';

const addressBookActions = '/crm/addressBookAction/query';

/** What is done with all contacts of an address book at once. */
export class AddressBookActionClientService extends ClientService {
  readonly name = 'AddressBookActionClientService';
  readonly info = this.single(addressBookActions, isA(AddressBookInfoResponse));
  readonly observeinfo = this.observed(addressBookActions, isA(AddressBookInfoResponse));
  /** Answers whether it has begun. */
  readonly delete = this.single(addressBookActions, isBoolean);
  readonly deleteInfo = this.single(addressBookActions, isA(AddressBookDeleteInfoResponse));
}

export class BankClientService extends entityClient('BankClientService', BankRequest, '/access/bank') {}

export class CampaignClientService extends entityClient(
  'CampaignClientService',
  CampaignRequest,
  '/crm/campaign',
) {}

export class CampaignRowClientService extends entityReader(
  'CampaignRowClientService',
  CampaignRequest,
  '/crm/campaign/rowQuery',
) {}

export class DivisionClientService extends entityClient(
  'DivisionClientService',
  DivisionRequest,
  '/access/division',
) {}

export class DocumentClientService extends entityReader(
  'DocumentClientService',
  DocumentRequest,
  '/data/document/query',
) {}

export class HolidayClientService extends entityClient(
  'HolidayClientService',
  HolidayRequest,
  '/billing/holiday',
) {}

export class HolidayCollectionClientService extends entityClient(
  'HolidayCollectionClientService',
  HolidayCollectionRequest,
  '/billing/holidayCollection',
) {}

export class HolidayCollectionRowClientService extends entityReader(
  'HolidayCollectionRowClientService',
  HolidayCollectionRequest,
  '/billing/holidayCollection/rowQuery',
) {}

export class NumberBlockDetailsClientService extends entityClient(
  'NumberBlockDetailsClientService',
  NumberBlockRequest,
  '/voip/numberBlock/details',
) {}

export class NumberBlockRowClientService extends entityReader(
  'NumberBlockRowClientService',
  NumberBlockRequest,
  '/voip/numberBlock/rowQuery',
) {}

export class PersonalIvrConfigurationSoundFileDetailsClientService extends entityClient(
  'PersonalIvrConfigurationSoundFileDetailsClientService',
  PersonalIvrConfigurationSoundFileRequest,
  '/voip/personalIvrConfigurationSoundFile/details',
) {}

export class RoleClientService extends entityClient('RoleClientService', RoleRequest, '/access/role') {}

export class RoleDetailsClientService extends entityClient(
  'RoleDetailsClientService',
  RoleRequest,
  '/access/role/details',
) {}

export class TariffClientService extends entityClient(
  'TariffClientService',
  TariffRequest,
  '/billing/tariff',
) {}

export class UserAppKeyClientService extends entityClient(
  'UserAppKeyClientService',
  UserAppKeyRequest,
  '/access/userAppKey',
) {}

export class UserAppKeyDetailsClientService extends entityClient(
  'UserAppKeyDetailsClientService',
  UserAppKeyRequest,
  '/access/userAppKey/details',
) {}

export class UserAppKeyRowClientService extends entityReader(
  'UserAppKeyRowClientService',
  UserAppKeyRequest,
  '/access/userAppKey/rowQuery',
) {}

export class VoipCallRowClientService extends entityReader(
  'VoipCallRowClientService',
  VoipCallRowRequest,
  '/voip/voipCall/rowQuery',
) {}
