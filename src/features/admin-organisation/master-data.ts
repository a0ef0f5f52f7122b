import {
  BankAccountClientService,
  BankAccountDetailsClientService,
  BillingTypeClientService,
} from '#api/clients/entities';
import {
  BankClientService,
  CampaignClientService,
  CampaignRowClientService,
  DivisionClientService,
  TariffClientService,
} from '#api/clients/organisation';
import { Company, Tenant } from '#api/messages/contacts';
import {
  Bank,
  BankAccount,
  BankAccountDetails,
  BankAccountRequest,
  BillingType,
  BillingTypeRequest,
  Campaign,
  CampaignRow,
  IntervalType,
  Tariff,
} from '#api/messages/master-data';
import { Division, Team } from '#api/messages/organisation';
import {
  type Reference,
  ReferredNumberComponent,
} from '#features/admin-telephony/shared/referred-number.component';
import { entityScreen } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, field, key, unique, usualLists } from '#ui/forms/contract/fields';
import { tenantColumn, tenantOfRow } from './shared/tenant-column';
import { nameValidators, translatedName } from './translated-name';

const {
  BooleanNotNull: flag,
  I18N,
  InlineNotNull,
  LookupNotNull,
  LookupNull,
  StringNotNull,
  StringNull,
} = FieldTypes;
const divisionLists = ['ApiList', 'ApiListTenant'] as const;

export const divisionScreen = entityScreen({
  entityName: 'Division',
  iconCssClass: 'icon-division',
  titleKey: 'navigation.access.division',
  service: DivisionClientService,
  fields: describeFields(
    Division,
    divisionLists,
    {
      id: key,
      tenantId: field(LookupNotNull(Tenant), 'ApiListTenant'),
      name: I18N,
      description: I18N,
      teamId: LookupNull(Team),
    },
    { orderFields: ['description', 'id', 'name', 'tenant.name'] },
  ),
  columns: ['name', 'description', 'tenantId'],
  form: [
    {
      fields: [
        'tenantId',
        translatedName,
        'description',
        { field: 'teamId', lookupFilter: (form) => ({ tenantId: form.current().tenantId || undefined }) },
      ],
    },
  ],
  customValidatorByFieldName: nameValidators,
});

export const billingTypeScreen = entityScreen({
  entityName: 'BillingType',
  iconCssClass: 'icon-billing',
  service: BillingTypeClientService,
  fields: describeFields(
    BillingType,
    usualLists,
    {
      id: key,
      tenantId: LookupNotNull(Tenant),
      name: I18N,
      intervalType: FieldTypes.EnumNotNull(IntervalType, 'IntervalType.'),
    },
    { orderFields: ['id', 'intervalType', 'intervalType,name,id', 'name', 'name,id', 'tenant.name'] },
  ),
  columns: ['name', 'intervalType', 'tenantId'],
  request: () => new BillingTypeRequest(),
  form: [{ fields: ['tenantId', translatedName, 'intervalType'] }],
  customValidatorByFieldName: nameValidators,
});

const text = StringNull(0, { emptyAllowed: false });
export const bankScreen = entityScreen({
  entityName: 'Bank',
  iconCssClass: 'icon-bank',
  service: BankClientService,
  fields: describeFields(
    Bank,
    usualLists,
    { id: key, name: StringNotNull(), bankCode: text, swift: text },
    { orderFields: ['bankCode', 'id', 'name', 'swift'] },
  ),
  columns: ['name', 'bankCode', 'swift'],
  form: [{ fields: ['name', 'bankCode', 'swift'] }],
});

const bankAccountFields = describeFields(
  BankAccount,
  usualLists,
  {
    id: key,
    companyId: LookupNotNull(Company),
    name: StringNull(50),
    accountNumber: StringNull(25),
    bankCode: StringNull(25),
    bankName: StringNull(50),
    iban: StringNull(34),
    swift: StringNull(11),
  },
  {
    orderFields: [
      ...[
        'accountNumber',
        'bankCode',
        'bankName',
        'company.companyNumber',
        'company.name',
        'iban',
        'id',
        'name',
      ],
      ...['company.name,company.companyNumber,name', 'swift'],
    ],
  },
);

/** The bank is chosen from the list of banks, or written in by hand. */
export const bankAccountScreen = entityScreen({
  entityName: 'BankAccount',
  iconCssClass: 'icon-bank',
  service: BankAccountClientService,
  fields: bankAccountFields,
  details: {
    service: BankAccountDetailsClientService,
    fields: describeFields(BankAccountDetails, usualLists, {
      bankAccount: InlineNotNull(bankAccountFields),
      selectBank: flag,
      ignoreValidationErrors: flag,
      bankId: LookupNull(Bank),
    }),
  },
  columns: ['name', 'companyId', 'iban', 'bankName', 'swift', 'accountNumber', 'bankCode'],
  filter: {} as { readonly companyId?: number },
  filterFields: [{ name: 'companyId', type: LookupNull(Company) }],
  request: (filter) => BankAccountRequest.of(filter),
  form: [
    { fields: ['bankAccount.companyId', 'bankAccount.name', 'bankAccount.iban'] },
    {
      fields: [
        { field: 'selectBank', visible: (form) => form.modify() },
        { field: 'bankId', visible: (form) => form.modify() && !!form.value('selectBank') },
        ...(['bankName', 'bankCode', 'swift', 'accountNumber'] as const).map((name) => ({
          field: `bankAccount.${name}` as const,
          visible: (form: { modify(): boolean; value(path: string): unknown }) =>
            !(form.modify() && form.value('selectBank')) || name === 'accountNumber',
        })),
        { field: 'ignoreValidationErrors', visible: (form) => form.modify() },
      ],
    },
  ],
  newInstance: (_, { companyId }) => BankAccountDetails.of({ bankAccount: BankAccount.of({ companyId }) }),
});

export const tariffScreen = entityScreen({
  entityName: 'Tariff',
  iconCssClass: 'icon-note',
  service: TariffClientService,
  fields: describeFields(
    Tariff,
    usualLists,
    {
      id: key,
      productId: unique(LookupNull({ className: 'Product' }), 'ApiDetails', 'ApiList'),
      productGroupId: unique(LookupNull({ className: 'ProductGroup' }), 'ApiDetails', 'ApiList'),
      intervalId: LookupNotNull({ className: 'Interval' }),
      companyId: LookupNull(Company),
      name: unique(StringNotNull(128), 'ApiDetails', 'ApiList'),
      version: unique(FieldTypes.IntNotNull(), 'ApiDetails', 'ApiList'),
      displayName: StringNull(128, { emptyAllowed: false }),
      flatCharge: FieldTypes.FloatNotNull(),
      currencySymbol: StringNotNull(4, { emptyAllowed: true }),
    },
    {
      orderFields: [
        'displayName',
        'flatCharge',
        'id',
        'interval.type',
        'name',
        'product.name',
        'productGroup.name',
        'version',
      ],
    },
  ),
  columns: [
    'name',
    { field: 'displayName', hideIfEmpty: true },
    'version',
    'flatCharge',
    'currencySymbol',
    { field: 'companyId', hideIfEmpty: true },
  ],
  form: [
    { fields: ['companyId', 'name', 'displayName', 'version', 'flatCharge', 'currencySymbol'] },
    {
      fields: (
        [
          ['productId', 'Product'],
          ['productGroupId', 'ProductGroup'],
          ['intervalId', 'Interval'],
        ] as const
      ).map(([field, className]) => ({
        field,
        component: ReferredNumberComponent,
        inputs: {
          reference: {
            className,
            service: TariffClientService,
            idOf: (tariff) => tariff[field],
          } satisfies Reference,
        },
      })),
    },
  ],
});

const campaignFields = describeFields(
  Campaign,
  usualLists,
  {
    id: key,
    teamId: unique(LookupNotNull(Team), 'ApiDetails', 'ApiList'),
    name: unique(StringNotNull(100), 'ApiDetails', 'ApiList'),
    description: field(StringNull(300, { emptyAllowed: false }), 'ApiDetails'),
    activeFlag: flag,
    beginDate: FieldTypes.DayNull,
    endDate: FieldTypes.DayNull,
  },
  {
    orderFields: [
      ...['activeFlag', 'beginDate', 'description', 'endDate', 'id', 'name', 'team.company.tenant.name'],
      ...['team.company.tenant.name,name', 'team.name'],
    ],
  },
);

export const campaignScreen = entityScreen({
  entityName: 'Campaign',
  iconCssClass: 'icon-campaign',
  service: CampaignRowClientService,
  fields: describeFields(
    CampaignRow,
    usualLists,
    { campaign: InlineNotNull(campaignFields), tenant: tenantOfRow },
    { orderFields: campaignFields.orderFields },
  ),
  details: { service: CampaignClientService, fields: campaignFields },
  columns: [
    'campaign.name',
    'campaign.teamId',
    'campaign.activeFlag',
    { field: 'campaign.beginDate', hideIfEmpty: true },
    { field: 'campaign.endDate', hideIfEmpty: true },
    tenantColumn('team.company.tenant.name,name'),
  ],
  form: [{ fields: ['teamId', 'name', 'description', 'activeFlag', 'beginDate', 'endDate'] }],
});
