import { AddressBook } from '#api/messages/address-books';
import {
  AutoconfigDevice,
  AutoconfigDeviceDetails,
  AutoconfigDeviceRow,
  AutoconfigDeviceSetting,
  ProvisioningStateFilter,
} from '#api/messages/autoconfig-devices';
import { Company, Person } from '#api/messages/contacts';
import { SipPhone } from '#api/messages/devices';
import { AutoconfigDeviceFieldList } from '#api/messages/field-lists';
import { Group, Location } from '#api/messages/organisation';
import { Route } from '#api/messages/routes';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, field, key } from '#ui/forms/contract/fields';

const { BooleanNotNull, DateTimeNull, LookupNull, StringNull } = FieldTypes;
const read = ['ApiDetails', 'ApiDetailsAdministrator'] as const;
const write = ['ApiWrite', 'ApiWriteAdministrator'] as const;
const listed = ['ApiList', ...read] as const;
const onlyRead = field(StringNull(), ...listed);
const moment = field(DateTimeNull, ...listed);

const settingFields = describeFields(
  AutoconfigDeviceSetting,
  {},
  {
    key: FieldTypes.StringNotNull(100),
    value: StringNull(),
  },
);

const phoneFields = describeFields(
  AutoconfigDevice,
  AutoconfigDeviceFieldList,
  {
    id: key,
    name: field(StringNull(100), ...listed, ...write),
    personId: field(LookupNull(Person), ...listed, ...write),
    locationId: field(LookupNull(Location), ...listed, ...write),
    groupId: field(LookupNull(Group), ...listed, 'ApiWriteAdministrator', 'ApiWriteGroup'),
    templateDeviceId: field(LookupNull(AutoconfigDevice), ...read, ...write),
    deviceType: field(FieldTypes.StringNotNull(100), ...listed, ...write),
    macaddress: field(StringNull(17), ...read, ...write),
    comment: field(StringNull(4000, { multiline: true }), ...listed, ...write),
    hotdesking: field(BooleanNotNull, ...listed, 'ApiWriteAdministrator', 'ApiWriteHotdesking'),
    hotdeskingId: field(StringNull(100), ...read, 'ApiWriteAdministrator', 'ApiWriteHotdesking'),
    sipPhonesIds: field(FieldTypes.List(LookupNull(SipPhone)), 'ApiListAccessVoipDevice', ...read, ...write),
    addressbookId: field(
      LookupNull(AddressBook),
      ...(['ApiDetailsLdap', 'ApiDetailsAdministrator', 'ApiWriteLdap'] as const),
    ),
    test: field(BooleanNotNull, ...read, 'ApiWriteAdministrator'),
    registered: field(BooleanNotNull, ...listed),
    status: onlyRead,
    fetchDate: moment,
    uuidCreationDate: moment,
    fetchUserAgent: onlyRead,
    fetchConfiguredFirmwareVersion: onlyRead,
    installedFirmwareVersion: onlyRead,
    firmwareUpdatePending: field(FieldTypes.BooleanNull, ...listed),
    firmwareOutdated: field(FieldTypes.BooleanNull, ...listed),
    customStringFields: field(FieldTypes.Map(StringNull(), StringNull()), ...read, ...write),
    customBoolFields: field(FieldTypes.Map(StringNull(), FieldTypes.BooleanNull), ...read, ...write),
    customDateFields: field(FieldTypes.Map(StringNull(), FieldTypes.DayNull), ...read, ...write),
    customSettingFields: field(FieldTypes.List(FieldTypes.InlineNotNull(settingFields)), ...read, ...write),
  },
  {
    orderFields: [
      ...['comment', 'deviceType', 'fetchDate', 'firmwareOutdated', 'id', 'installedFirmwareVersion'],
      ...['location.name', 'macaddress', 'name', 'person.sortName,macaddress', 'registered'],
      'person.company.name,person.company.companyNumber,person.sortName,macaddress',
    ],
  },
);

export const phoneRowFields = describeFields(
  AutoconfigDeviceRow,
  AutoconfigDeviceFieldList,
  {
    autoconfigDevice: FieldTypes.InlineNotNull(phoneFields),
    companyId: field(FieldTypes.LookupNotNull(Company), 'ApiListAdministrator', 'ApiListTenant'),
    provisioningState: field(
      FieldTypes.EnumNull(ProvisioningStateFilter, 'autoconfigDevice.provisioningState.'),
      'ApiList',
    ),
    uuidResetDateUntil: field(DateTimeNull, 'ApiList'),
    macAddressBeautified: field(StringNull(), 'ApiList'),
  },
  { orderFields: phoneFields.orderFields },
);

export const phoneDetailsFields = describeFields(AutoconfigDeviceDetails, AutoconfigDeviceFieldList, {
  autoconfigDevice: FieldTypes.InlineNotNull(phoneFields),
  macAddressBeautified: field(StringNull(), ...read),
  provisioningState: field(
    FieldTypes.EnumNull(ProvisioningStateFilter, 'autoconfigDevice.provisioningState.'),
    ...read,
  ),
  uuidResetDateUntil: field(DateTimeNull, ...read),
  setRandomPhonePasswords: field(BooleanNotNull, ...read, ...write),
  addSipPhoneForRouteIds: field(FieldTypes.Set(LookupNull(Route)), ...read, ...write),
});
