import { TenantClientService } from '#api/clients/entities';
import {
  Tenant,
  TenantRequest,
  TwoFactorAuthenticationPolicy,
  TwoFactorEmailAuthenticationPolicy,
} from '#api/messages/contacts';
import { TenantFieldList } from '#api/messages/field-lists';
import { BillingType } from '#api/messages/master-data';
import {
  customFieldDescriptionFields,
  customStringFieldDescriptionFields,
} from '#ui/forms/contract/custom-field-definitions';
import { entityScreen } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, field, key, unique } from '#ui/forms/contract/fields';
import { customFieldsOf, namesCustomFields } from './custom-fields';

const forDetails = ['ApiDetails', 'ApiDetailsConfidential'] as const;
const forAll = [...forDetails, 'ApiList', 'ApiListConfidential'] as const;
const texts = field(
  FieldTypes.List(FieldTypes.InlineNull(customStringFieldDescriptionFields)),
  ...forDetails,
);
const others = field(FieldTypes.List(FieldTypes.InlineNull(customFieldDescriptionFields)), ...forDetails);

export const tenantFields = describeFields(
  Tenant,
  TenantFieldList,
  {
    id: key,
    name: unique(FieldTypes.StringNotNull(100), ...forAll),
    taxNumber: unique(FieldTypes.StringNull(100), ...forAll),
    mailDomains: unique(FieldTypes.StringNull(0, { multiline: true }), ...forAll),
    branches: field(FieldTypes.StringNull(0, { multiline: true }), ...forDetails),
    companyBillingFields: field(FieldTypes.BooleanNotNull, ...forDetails),
    userDefaultVisibleBillingTypesIds: field(
      FieldTypes.Set(FieldTypes.LookupNull(BillingType)),
      ...forDetails,
    ),
    twoFactorAuthenticationPolicy: field(
      FieldTypes.EnumNotNull(TwoFactorAuthenticationPolicy, 'TwoFactorAuthenticationPolicy.'),
      ...(['ApiRead2faPolicy', 'ApiWrite2faPolicy'] as const),
    ),
    twoFactorEmailAuthenticationPolicy: field(
      FieldTypes.EnumNotNull(TwoFactorEmailAuthenticationPolicy, 'TwoFactorEmailAuthenticationPolicy.'),
      ...(['ApiRead2faPolicy', 'ApiWrite2faPolicy'] as const),
    ),
    personCustomStringFields: texts,
    personCustomDateFields: others,
    personCustomBoolFields: others,
    companyCustomStringFields: texts,
    companyCustomDateFields: others,
    companyCustomBoolFields: others,
    contractCustomStringFields: texts,
    contractCustomDateFields: others,
    contractCustomBoolFields: others,
  },
  { orderFields: ['id', 'name', 'taxNumber', 'mailDomains'] },
);

const customListsOf = <Owner extends string>(owner: Owner) =>
  [`${owner}CustomStringFields`, `${owner}CustomDateFields`, `${owner}CustomBoolFields`] as const;
const ofPersons = customListsOf('person');
const ofCompanies = customListsOf('company');
const ofContracts = customListsOf('contract');

/** The units to which companies belong. */
export const tenantScreen = entityScreen({
  entityName: 'Tenant',
  iconCssClass: 'icon-tenant',
  titleKey: 'navigation.access.tenant',
  service: TenantClientService,
  fields: tenantFields,
  columns: [
    'name',
    { field: 'taxNumber', onlyInTable: true, hideIfEmpty: true },
    { field: 'mailDomains', onlyInTable: true },
  ],
  request: () => new TenantRequest(),
  form: [
    {
      tabKey: 'generic.mainData',
      fields: [
        ...(['name', 'taxNumber', 'mailDomains', 'branches', 'companyBillingFields'] as const),
        'userDefaultVisibleBillingTypesIds',
      ],
    },
    {
      tabKey: 'generic.mainData',
      titleKey: 'tenant.secondFactor',
      fields: ['twoFactorAuthenticationPolicy', 'twoFactorEmailAuthenticationPolicy'],
    },
    {
      tabKey: 'generic.customFields',
      titleKey: 'generic.persons',
      fields: customFieldsOf(...ofPersons),
    },
    {
      tabKey: 'generic.customFields',
      titleKey: 'generic.companies',
      fields: customFieldsOf(...ofCompanies),
    },
    {
      tabKey: 'generic.customFields',
      titleKey: 'tenant.contracts',
      fields: customFieldsOf(...ofContracts),
    },
  ],
  ...namesCustomFields(...ofPersons, ...ofCompanies, ...ofContracts),
});
