import {
  AutoconfigDeviceDetailsClientService,
  AutoconfigDeviceRowClientService,
} from '#api/clients/entities';
import {
  AutoconfigDevice,
  AutoconfigDeviceDetails,
  AutoconfigDeviceRequest,
  DeviceSSLSupportState,
  FirmwareStateFilter,
  type ProvisioningStateFilter,
} from '#api/messages/autoconfig-devices';
import { Company, Person, Tenant } from '#api/messages/contacts';
import { Location } from '#api/messages/organisation';
import { entityScreen } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import type { FormState } from '#ui/forms/contract/form-state';
import { phoneKeyApp } from '../contract/apps';
import { neighbours } from '../neighbours';
import { isMacAddress, macSeparators } from './mac-address';
import { phoneActions } from './phone-actions';
import { PhoneCredentialsComponent } from './phone-credentials.component';
import { phoneDetailsFields, phoneRowFields } from './phone-fields';
import { PhoneLinesComponent } from './phone-lines.component';
import { PhoneModelComponent } from './phone-model.component';
import { PhonePictureComponent } from './phone-picture.component';
import { ForeignAccountsComponent, ProvisioningCellComponent } from './provisioning.component';

interface PhoneFilter {
  readonly state?: ProvisioningStateFilter;
  readonly firmwareState?: FirmwareStateFilter;
  readonly sslSupportState?: DeviceSSLSupportState;
  readonly tenantId?: number;
  readonly companyId?: number;
  readonly personId?: number;
  readonly locationId?: number;
  readonly groupId?: number;
}

type Form = FormState<AutoconfigDeviceDetails>;
const isViewed = (form: Form) => !form.modify();
const isNew = (form: Form) => form.mode() === 'Create';
const ofCompany = ({ companyId, tenantId }: PhoneFilter) => ({
  tenantId,
  companyIds: companyId ? [companyId] : undefined,
});

/** Desk phones that fetch their settings from the server. */
export const phoneScreen = entityScreen({
  entityName: 'AutoconfigDevice',
  iconCssClass: 'icon-device',
  neighbours,
  service: AutoconfigDeviceRowClientService,
  fields: phoneRowFields,
  details: { service: AutoconfigDeviceDetailsClientService, fields: phoneDetailsFields },
  columns: [
    { field: 'autoconfigDevice.personId', orderField: 'person.sortName,macaddress' },
    {
      field: 'companyId',
      orderField: 'person.company.name,person.company.companyNumber,person.sortName,macaddress',
      right: 'ReadTenantVoipAutoconfigDevices',
      visible: ({ companyId, personId }) => !companyId && !personId,
      onlyInTable: true,
    },
    { field: 'autoconfigDevice.name', onlyInTable: true },
    { field: 'autoconfigDevice.deviceType', selfExplaining: true },
    {
      field: 'macAddressBeautified',
      labelKey: 'field.macaddress',
      orderField: 'macaddress',
      selfExplaining: true,
      // They begin alike.
      width: 152,
    },
    { field: 'autoconfigDevice.locationId', onlyInTable: true },
    { field: 'provisioningState', cell: ProvisioningCellComponent, orderField: false },
    { field: 'autoconfigDevice.registered', onlyInTable: true },
    { field: 'autoconfigDevice.installedFirmwareVersion', onlyInTable: true },
  ],
  // What matters less comes after what the company wants to see.
  moreColumns: ({ customColumns = [] }) => [
    ...customColumns.map(({ label = '', orderField }, i) => ({
      field: `customColumns[${i}].value`,
      labelKey: label,
      orderField: orderField ?? (false as const),
      onlyInTable: true,
    })),
    { field: 'autoconfigDevice.firmwareOutdated', onlyInTable: true, hideIfEmpty: true },
    { field: 'autoconfigDevice.fetchDate', onlyInTable: true },
    { field: 'autoconfigDevice.groupId', orderField: false, onlyInTable: true, hideIfEmpty: true },
    { field: 'autoconfigDevice.hotdesking', orderField: false, onlyInTable: true, hideIfEmpty: true },
    { field: 'autoconfigDevice.comment', onlyInTable: true, hideIfEmpty: true },
  ],
  filter: { firmwareState: 'All' } as PhoneFilter,
  quickFilter: {
    name: 'state',
    options: [
      { value: undefined, labelKey: 'generic.all' },
      ...(['Executable', 'Locked', 'Disabled', 'NoMAC'] as const).map((value) => ({
        value,
        labelKey: `autoconfigDevice.provisioningState.${value}`,
      })),
    ],
  },
  filterFields: [
    { name: 'firmwareState', type: FieldTypes.EnumNotNull(FirmwareStateFilter, 'FirmwareStateFilter.') },
    { name: 'sslSupportState', type: FieldTypes.EnumNull(DeviceSSLSupportState, 'DeviceSSLSupportState.') },
    { name: 'tenantId', type: FieldTypes.LookupNull(Tenant), right: 'ReadAllVoipAutoconfigDevices' },
    {
      name: 'companyId',
      type: FieldTypes.LookupNull(Company),
      right: 'ReadTenantVoipAutoconfigDevices',
      lookupFilter: ({ tenantId }) => ({ tenantId, companyType: 'HasVoipDomain' }),
    },
    { name: 'personId', type: FieldTypes.LookupNull(Person), lookupFilter: ofCompany },
    {
      name: 'locationId',
      type: FieldTypes.LookupNull(Location),
      lookupFilter: ({ companyId }) => ({ companyId }),
    },
  ],
  request: ({ state, ...same }) => AutoconfigDeviceRequest.of({ ...same, provisioningState: state }),
  form: [
    {
      fields: [
        PhonePictureComponent,
        PhoneCredentialsComponent,
        'autoconfigDevice.personId',
        {
          field: 'addSipPhoneForRouteIds',
          labelKey: 'autoconfigDevice.ringsFor',
          component: PhoneLinesComponent,
          visible: isNew,
        },
        'autoconfigDevice.groupId',
        'autoconfigDevice.locationId',
        'autoconfigDevice.name',
        { field: 'autoconfigDevice.deviceType', component: PhoneModelComponent },
        {
          field: 'autoconfigDevice.macaddress',
          visible: (form) => form.modify(),
          inputs: { ignored: macSeparators },
        },
        { field: 'macAddressBeautified', labelKey: 'field.macaddress', visible: isViewed },
      ],
    },
    {
      fields: [
        'autoconfigDevice.comment',
        'autoconfigDevice.hotdesking',
        'autoconfigDevice.hotdeskingId',
        'autoconfigDevice.templateDeviceId',
        {
          field: 'autoconfigDevice.sipPhonesIds',
          inputs: { showPopupButton: true },
          lookupFilter: (form) => ({ personId: form.value('autoconfigDevice.personId') }),
        },
        ForeignAccountsComponent,
        { field: 'addSipPhoneForRouteIds', visible: (form) => !isNew(form) },
        { field: 'setRandomPhonePasswords', visible: isNew },
        'autoconfigDevice.addressbookId',
      ],
    },
    {
      titleKey: 'autoconfigDevice.state',
      visible: isViewed,
      fields: [
        'provisioningState',
        'uuidResetDateUntil',
        'autoconfigDevice.registered',
        'autoconfigDevice.status',
        'autoconfigDevice.fetchDate',
        'autoconfigDevice.fetchUserAgent',
        'autoconfigDevice.fetchConfiguredFirmwareVersion',
        'autoconfigDevice.installedFirmwareVersion',
        'autoconfigDevice.firmwareUpdatePending',
      ],
    },
    {
      visible: (form) =>
        !form.multiselect() &&
        form
          .objects()
          .every(
            ({ autoconfigDevice, supportsCustomSettings }) =>
              supportsCustomSettings || autoconfigDevice?.customSettingFields?.length,
          ),
      foldKeys: 'app.autoconfigDevice.customSettings',
      fields: ['autoconfigDevice.customSettingFields'],
    },
    {
      visible: (form) => form.showsOne() && (form.objects()[0]?.numberOfButtonConfigurations ?? 0) > 0,
      fields: [{ list: phoneKeyApp, filter: ({ id }) => ({ autoconfigDeviceId: id }) }],
    },
  ],
  customValidatorByFieldName: {
    // A phone that was stored with another one can still be changed otherwise.
    'autoconfigDevice.macaddress': (address, _phone, _path, stored) =>
      !address || address === stored || isMacAddress(`${address}`.replace(macSeparators, ''))
        ? undefined
        : 'autoconfigDevice.macaddress.wrong',
  },
  customFoldKeys: 'app.autoconfigDevice.customFields',
  copied: {
    'autoconfigDevice.macaddress': false,
    'autoconfigDevice.hotdeskingId': false,
    'autoconfigDevice.sipPhonesIds': false,
  },
  newInstance: (_, { groupId, personId }) =>
    AutoconfigDeviceDetails.of({ autoconfigDevice: AutoconfigDevice.of({ groupId, personId }) }),
  titleOf: ({ autoconfigDevice, macAddressBeautified }) => autoconfigDevice?.name || macAddressBeautified,
  actions: phoneActions,
});
