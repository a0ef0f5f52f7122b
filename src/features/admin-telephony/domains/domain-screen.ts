import { VoipDomainDetailsClientService, VoipDomainRowClientService } from '#api/clients/entities';
import { Company, Tenant } from '#api/messages/contacts';
import { VoipDomainFieldList } from '#api/messages/field-lists';
import { Tariff } from '#api/messages/master-data';
import { HolidayCollection } from '#api/messages/organisation';
import { VoipDomain, VoipDomainDetails, VoipDomainRequest, VoipDomainRow } from '#api/messages/voip-domains';
import { tenantColumn, tenantOfRow } from '#features/admin-organisation/shared/tenant-column';
import { entityScreen } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, field, key } from '#ui/forms/contract/fields';
import { neighbours } from '../neighbours';
import { type Reference, ReferredNumberComponent } from '../shared/referred-number.component';
import { timedDialplanFields, timedDialplans, timeValidators } from '../shared/timed';
import { DefaultReworkingComponent } from './default-reworking.component';
import { retentionFields } from './retention';
import { RetentionEditComponent } from './retention-edit.component';

const { IntNotNull, LookupNull, StringNull } = FieldTypes;
const details = ['ApiDetailsRead', 'ApiDetailsWrite'] as const;
const listed = ['ApiList', ...details] as const;
const days = field(IntNotNull({ min: 0 }), ...details);

const voipDomainFields = describeFields(
  VoipDomain,
  VoipDomainFieldList,
  {
    id: key,
    companyId: field(FieldTypes.LookupNotNull(Company), ...listed, 'ApiListTenant'),
    name: field(FieldTypes.StringNotNull(100), ...listed),
    defaultCountryCode: field(StringNull(10), ...listed),
    dialPrefix: field(StringNull(10), ...listed),
    holidayCollectionId: field(LookupNull(HolidayCollection), ...details),
    timezone: field(StringNull(100, { contentType: 'TimeZone' }), ...listed),
    reworkingExtensionIncrementally: field(FieldTypes.BooleanNull, ...details),
    reworkingExtensionMs: field(FieldTypes.IntNull({ min: 0 }), ...details),
    minimumOnlineAccounts: days,
    tariffId: field(LookupNull(Tariff), ...details, 'ApiListAdministrator'),
    discountId: field(LookupNull({ className: 'Discount' }), ...details, 'ApiListAdministrator'),
    retainCallRecordingDays: days,
    retainVoiceBoxMessageDays: days,
    retainFaxMessageDays: days,
    retainVoipCallDays: days,
    retainChatMessageDays: days,
    timedDialplans: field(FieldTypes.List(FieldTypes.InlineNotNull(timedDialplanFields)), ...details),
  },
  {
    orderFields: [
      ...['company.name', 'defaultCountryCode', 'dialPrefix', 'id', 'name', 'tariff.name', 'timezone'],
      'company.tenant.name',
    ],
  },
);

interface DomainFilter {
  readonly tenantId?: number;
  readonly companyId?: number;
}

/** What a company has agreed on for its telephony. */
export const domainScreen = entityScreen({
  entityName: 'VoipDomain',
  iconCssClass: 'icon-globe',
  neighbours,
  service: VoipDomainRowClientService,
  fields: describeFields(
    VoipDomainRow,
    VoipDomainFieldList,
    { voipDomain: FieldTypes.InlineNotNull(voipDomainFields), tenant: tenantOfRow },
    { orderFields: voipDomainFields.orderFields },
  ),
  details: {
    service: VoipDomainDetailsClientService,
    fields: describeFields(VoipDomainDetails, VoipDomainFieldList, {
      voipDomain: FieldTypes.InlineNotNull(voipDomainFields),
      tenantId: field(FieldTypes.LookupNotNull(Tenant), 'ApiDetailsReadTenant'),
    }),
  },
  columns: [
    'voipDomain.name',
    'voipDomain.companyId',
    { field: 'voipDomain.defaultCountryCode', onlyInTable: true, hideIfEmpty: true },
    { field: 'voipDomain.dialPrefix', onlyInTable: true, hideIfEmpty: true },
    { field: 'voipDomain.timezone', onlyInTable: true },
    { field: 'voipDomain.tariffId', onlyInTable: true, hideIfEmpty: true },
    { field: 'voipDomain.discountId', onlyInTable: true, hideIfEmpty: true },
    tenantColumn('company.tenant.name'),
  ],
  filter: {} as DomainFilter,
  filterFields: [
    {
      name: 'companyId',
      type: LookupNull(Company),
      lookupFilter: ({ tenantId }) => ({ tenantId, companyType: 'HasVoipDomain' }),
    },
  ],
  request: (filter) => VoipDomainRequest.of(filter),
  form: [
    {
      tabKey: 'voipDomain.tab.general',
      fields: [
        { field: 'tenantId', visible: (form) => !form.modify() },
        'voipDomain.companyId',
        'voipDomain.name',
        'voipDomain.defaultCountryCode',
        'voipDomain.dialPrefix',
        'voipDomain.holidayCollectionId',
        'voipDomain.timezone',
      ],
    },
    {
      tabKey: 'voipDomain.tab.general',
      fields: [
        {
          field: 'voipDomain.reworkingExtensionIncrementally',
          options: () => [
            { value: true, labelKey: 'voipDomain.reworkingExtensionIncrementally.incremental' },
            { value: false, labelKey: 'voipDomain.reworkingExtensionIncrementally.reset' },
          ],
        },
        {
          field: 'voipDomain.reworkingExtensionMs',
          inputs: { factor: 1000, unitKey: 'unit.seconds' },
        },
        DefaultReworkingComponent,
        { field: 'voipDomain.minimumOnlineAccounts', inputs: { hideEmptyValue: 0 } },
        'voipDomain.tariffId',
        {
          field: 'voipDomain.discountId',
          component: ReferredNumberComponent,
          inputs: {
            reference: {
              className: 'Discount',
              service: VoipDomainRowClientService,
              fieldList: 'ApiListAdministrator',
              idOf: ({ voipDomain }) => voipDomain?.discountId,
            } satisfies Reference,
          },
        },
      ],
    },
    {
      tabKey: 'voipDomain.tab.retention',
      fields: retentionFields.map((name) => ({
        field: `voipDomain.${name}` as const,
        component: RetentionEditComponent,
      })),
    },
    {
      tabKey: 'voipDomain.tab.dialplans',
      visible: (form) => form.field('voipDomain.timedDialplans').visible(),
      fields: [timedDialplans('voipDomain.timedDialplans')],
    },
  ],
  customValidatorByFieldName: timeValidators('voipDomain.timedDialplans'),
});
