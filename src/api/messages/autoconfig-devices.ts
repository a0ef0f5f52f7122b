/** Desk phones that fetch their settings from the server, and what their keys do. */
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
  map,
  mapByNumber,
  OptionalBool,
  OptionalInt64,
  one,
  optionalBool,
  Text,
  Time,
  text,
  unordered,
} from '../codec/fields';

/** What can be done to a phone from the administration; 0 stands for nothing. */
export type AutoconfigDeviceButtonType = MemberOf<typeof AutoconfigDeviceButtonType>;
export const AutoconfigDeviceButtonType = enumeration('AutoconfigDeviceButtonType', {
  Unlock: 1,
  EnableHotdesking: 2,
  DisableProvisioning: 3,
  Reregister: 4,
  SetRandomPhonePasswords: 5,
  OverwritePhonePasswords: 6,
  ResetAccountPasswords: 7,
  FixLineKeys: 8,
  SendProvisioningUrl: 9,
  AssignButtonsForGroups: 10,
  AssignButtonsForGroupsAndProfiles: 11,
  TriggerSettingsUpdateWithReboot: 12,
  InitializeButtons: 13,
  TriggerSettingsUpdate: 14,
});

export type ButtonConfigurationAction = MemberOf<typeof ButtonConfigurationAction>;
export const ButtonConfigurationAction = enumeration('ButtonConfigurationAction', [
  'Meta',
  'MoveUp',
  'MoveDown',
  'Delete',
]);

/** Which phones a list shows. */
export type FirmwareStateFilter = MemberOf<typeof FirmwareStateFilter>;
export const FirmwareStateFilter = enumeration('FirmwareStateFilter', ['All', 'Outdated', 'UpdatePending']);

/** Whether the phone's encryption is up to date. */
export type DeviceSSLSupportState = MemberOf<typeof DeviceSSLSupportState>;
export const DeviceSSLSupportState = enumeration('DeviceSSLSupportState', [
  'Current',
  'Outdated',
  'Unsupported',
]);

/** Whether a phone may fetch its settings; `Executable` lasts for a while only. */
export type ProvisioningStateFilter = MemberOf<typeof ProvisioningStateFilter>;
export const ProvisioningStateFilter = enumeration('ProvisioningStateFilter', [
  'All',
  'Executable',
  'Locked',
  'Disabled',
  'NoMAC',
]);

export class AutoconfigDevice extends Message {
  static override className = 'AutoconfigDevice';
  static override wireOrder = [
    13, 25, 37, 14, 35, 4, 28, 10, 31, 2, 24, 12, 9, 39, 11, 34, 7, 5, 26, 18, 33, 36, 29, 6, 32, 19, 3, 8,
    30, 15, 21,
  ];

  id = int64('id', 2);
  personId = int64('pid', 3);
  locationId = int64('loc', 4);
  /** Another phone whose settings it takes over. */
  templateDeviceId = int64('tid', 5);
  name = text('na', 6);
  hotdesking = bool('hd', 7);
  comment = text('com', 8);
  deviceType = text('dt', 9);
  macaddress = text('md', 10);
  test = bool('test', 11);
  /** The accounts with which it registers. */
  sipPhonesIds = list(OptionalInt64, 'sp', 12);
  registering = bool('rgg', 13);
  registered = bool('rgd', 14);
  status = text('sta', 15);
  sslSupportState = one(DeviceSSLSupportState, 'sls', 39, 'Current');
  rpsPin = text('rps', 37);
  uuidCreationDate = date('ucd', 18);
  uuidResetDate = date('urd', 19);
  fetchDate = date('fd', 21);
  fetchUserAgent = text('fua', 32);
  fetchConfiguredFirmwareVersion = text('fcfv', 33);
  installedFirmwareVersion = text('ifv', 34);
  /** Unknown until the phone has reported its firmware. */
  firmwareUpdatePending = optionalBool('fup', 35);
  firmwareOutdated = optionalBool('fod', 36);
  hotdeskingId = text('hdid', 24);
  groupId = int64('gr', 25);
  addressbookId = int64('ab', 26);
  /** By the name of the custom field. */
  customDateFields = map(Time, 'cdf', 28);
  customBoolFields = map(OptionalBool, 'cbf', 29);
  customStringFields = map(Text, 'csf', 30);
  /** Free settings of the phone. */
  customSettingFields = list(AutoconfigDeviceSetting, 'dcf', 31);
}

export class AutoconfigDeviceSetting extends Message {
  static override className = 'AutoconfigDeviceSetting';
  static override wireOrder = [3, 4, 2];

  key = text('key', 2);
  orderInt = int32('orderInt', 3);
  value = text('value', 4);
}

/** An action that the server offers for a phone. */
export class AutoconfigDeviceButton extends Message {
  static override className = 'AutoconfigDeviceButton';
  static override wireOrder = [2, 4, 3, 5];

  buttonType = one(AutoconfigDeviceButtonType, 'buttonType', 2);
  label = text('label', 3);
  description = text('description', 4);
  /** What to ask before it is done. */
  confirmation = text('confirmation', 5);
}

/** A column that the server adds to the list. */
export class AutoconfigDeviceCustomColumn extends Message {
  static override className = 'AutoconfigDeviceCustomColumn';
  static override wireOrder = [5, 2, 4, 3];

  label = text('label', 2);
  value = text('value', 3);
  orderField = text('orderField', 4);
  notContainsOption = bool('notContainsOption', 5);
}

export class AutoconfigDeviceRow extends Message {
  static override className = 'AutoconfigDeviceRow';

  autoconfigDevice = one(AutoconfigDevice, 'au', 2);
  companyId = int64('cId', 3);
  provisioningState = one(ProvisioningStateFilter, 'ps', 4);
  /** Until then the phone may fetch its settings. */
  uuidResetDateUntil = date('urdu', 5);
  macAddressBeautified = text('mb', 6);
  customColumns = list(AutoconfigDeviceCustomColumn, 'cf', 7);
  /** A picture of the model, below the address of the server. */
  relativeLightModeImageUrl = text('limg', 8);
  relativeDarkModeImageUrl = text('dimg', 9);
  supportsRedirection = bool('srs', 10);
  serializedId = id('serializedId', 11);

  get id() {
    return this.serializedId;
  }
}

export class AutoconfigDeviceDetails extends Message {
  static override className = 'AutoconfigDeviceDetails';

  autoconfigDevice = one(AutoconfigDevice, 'au', 2);
  /** The names of the models by their keys. */
  deviceTypes = map(Text, 'dts', 3);
  macAddressBeautified = text('macb', 4);
  provisioningState = one(ProvisioningStateFilter, 'ps', 5);
  uuidResetDateUntil = date('urdu', 6);
  numberOfButtonConfigurations = int32('bc', 7);
  buttons = list(AutoconfigDeviceButton, 'btns', 8);
  supportsCustomSettings = bool('cs', 9);
  setRandomPhonePasswords = bool('rpp', 10);
  addSipPhoneForRouteIds = list(OptionalInt64, 'asIds', 11);
  relativeLightModeImageUrl = text('limg', 12);
  relativeDarkModeImageUrl = text('dimg', 13);
  /** What the server stored last, beside what the form holds. */
  originalCustomStringFieldValues = map(Text, 'ocsf', 14);
  originalCustomBoolFieldValues = map(OptionalBool, 'ocbf', 15);
  originalCustomDateFieldValues = map(Time, 'ocdf', 16);
  originalCustomSettings = list(AutoconfigDeviceSetting, 'ocss', 17);
  hasForeignCompanySipPhones = bool('hfcs', 18);
  supportsRedirection = bool('srs', 19);
  serializedId = id('serializedId', 20);

  get id() {
    return this.serializedId;
  }
}

export class AutoconfigDeviceRequest extends Message {
  static override className = 'AutoconfigDeviceRequest';

  tenantId = int64('tid', 2);
  companyId = int64('cid', 3);
  personId = int64('pid', 4);
  locationId = int64('lid', 5);
  groupId = int64('gid', 6);
  provisioningState = one(ProvisioningStateFilter, 'ps', 7);
  firmwareState = one(FirmwareStateFilter, 'fs', 8);
  deviceType = text('dt', 9);
  sslSupportState = one(DeviceSSLSupportState, 'ss', 10);
}

/** Does one of two things to all the phones. */
export class AutoconfigDeviceDetailsActionRequest extends Message {
  static override className = 'AutoconfigDeviceDetailsActionRequest';
  static override wireOrder = [16, 18, 17];

  autoconfigDeviceIds = unordered(Int64, 'autoconfigDeviceIds', 16);
  buttonAction = one(AutoconfigDeviceButtonType, 'buttonAction', 17);
  copyButtonConfigurationsFrom = int64('copyButtonConfigurationsFrom', 18);
}

export class AutoconfigDeviceDetailsActionResponse extends Message {
  static override className = 'AutoconfigDeviceDetailsActionResponse';

  /** The reason by phone, a translation key or plain text; blank is a success. */
  failures = mapByNumber(Text, 'failures', 16);
}

/** The keys of one phone. */
export class ButtonConfigurationRequest extends Message {
  static override className = 'ButtonConfigurationRequest';

  autoconfigDeviceId = int64('autoconfigDeviceId', 2);
}

export class ButtonConfigurationActionRequest extends Message {
  static override className = 'ButtonConfigurationActionRequest';
  static override wireOrder = [4, 3, 2];

  autoconfigDeviceId = int64('autoconfigDeviceId', 2);
  buttonConfigurationId = int64('buttonConfigurationId', 3);
  action = one(ButtonConfigurationAction, 'action', 4);
}

export class ButtonConfigurationActionResponse extends Message {
  static override className = 'ButtonConfigurationActionResponse';
}

/** What the keys of a phone can do, the answer to the action `Meta`. */
export class ButtonConfigurationMetaResponse extends Message {
  static override className = 'ButtonConfigurationMetaResponse';
  static override tag = { dr: 'ButtonConfigurationMetaResponse' };

  personId = int64('pid', 2);
  parentSipPhoneIds = unordered(OptionalInt64, 'ps', 3);
  buttonTypes = list(ButtonTypeMeta, 'bts', 4);
  warnings = list(Text, 'ws', 5);
  warningDescriptions = list(Text, 'wds', 6);
  errors = list(Text, 'es', 7);
  errorDescriptions = list(Text, 'eds', 8);
  /** Which types a key can have, by a regular expression for its name. */
  buttonTypesByKeyRegex = map(ButtonTypes, 'btm', 9);
}

/** Says which fields of a key count; the form empties the others. */
export class ButtonTypeMeta extends Message {
  static override className = 'ButtonTypeMeta';

  buttonType = text('buttonType', 2);
  label = text('label', 3);
  hasNameField = bool('hasNameField', 4);
  hasSipPhoneField = bool('hasSipPhoneField', 5);
  hasRouteField = bool('hasRouteField', 6);
  hasTeamField = bool('hasTeamField', 7);
  hasGroupField = bool('hasGroupField', 8);
  hasNumberField = bool('hasNumberField', 9);
}

export class ButtonTypes extends Message {
  static override className = 'ButtonTypes';

  buttonTypes = list(Text, 'buttonTypes', 2);
}

export class ButtonConfiguration extends Message {
  static override className = 'ButtonConfiguration';

  id = int64('id', 2);
  autoconfigDeviceId = int64('aid', 3);
  key = text('ke', 4);
  name = text('na', 5);
  sipPhoneId = int64('sid', 6);
  routeId = int64('rid', 7);
  teamId = int64('tid', 8);
  groupId = int64('gid', 9);
  number = text('nu', 10);
  buttonType = text('bt', 11);
}

contents({
  980: AutoconfigDeviceRow,
  981: AutoconfigDeviceDetails,
  982: AutoconfigDeviceRequest,
  983: AutoconfigDeviceDetailsActionRequest,
  984: AutoconfigDeviceDetailsActionResponse,
  985: ButtonConfigurationRequest,
  986: ButtonConfigurationActionRequest,
  987: ButtonConfigurationActionResponse,
  988: ButtonConfigurationMetaResponse,
});

entities({ 1005: AutoconfigDevice, 1006: ButtonConfiguration });
