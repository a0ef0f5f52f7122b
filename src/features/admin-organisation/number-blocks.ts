import { NumberBlockDetailsClientService, NumberBlockRowClientService } from '#api/clients/organisation';
import { Company, Tenant } from '#api/messages/contacts';
import { NumberBlockFieldList } from '#api/messages/field-lists';
import { NumberBlock, NumberBlockDetails, NumberBlockRequest, NumberBlockRow } from '#api/messages/numbers';
import { Location } from '#api/messages/organisation';
import { OutgoingRoute } from '#api/messages/routes';
import { entityScreen } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, field, key } from '#ui/forms/contract/fields';
import { tenantColumn, tenantOfRow } from './shared/tenant-column';

const { BooleanNotNull: flag, DateTimeNull: time, InlineNotNull, LookupNull, StringNull } = FieldTypes;
const forAll = [
  ...(['ApiDetails', 'ApiDetailsAll', 'ApiDetailsTenant'] as const),
  ...(['ApiList', 'ApiListAll', 'ApiListTenant', 'ApiWrite'] as const),
];
const provider = ['ApiDetailsProvider', 'ApiListProvider'] as const;
const routing = ['ApiDetailsRouting', 'ApiListRouting'] as const;

const numberBlockFields = describeFields(
  NumberBlock,
  NumberBlockFieldList,
  {
    id: key,
    companyId: field(FieldTypes.LookupNotNull(Company), ...forAll),
    locationId: field(LookupNull(Location), ...forAll),
    numberblock: field(FieldTypes.StringNotNull(0, { multiline: true }), ...forAll),
    comment: field(StringNull(0, { multiline: true }), ...forAll),
    destinations: field(FieldTypes.Set(StringNull()), 'ApiDetails', 'ApiWrite'),
    allowedAsPreferredId: field(flag, ...forAll),
    allowedAsNetworkProvidedNumber: field(flag, ...forAll),
    routeFrom: field(time, ...forAll),
    routeUntil: field(time, ...forAll),
    dontRoute: field(flag, ...forAll),
    providerName: field(StringNull(), ...provider),
    accountId: field(StringNull(), ...provider),
    origin: field(StringNull(), ...provider),
    success: field(flag, ...provider),
    targetInstance: field(StringNull(), ...routing),
    outgoingRoutesIds: field(FieldTypes.Set(LookupNull(OutgoingRoute)), ...routing),
  },
  { orderFields: ['company.name', 'id', 'numberblock'] },
);

const numberBlock = InlineNotNull(numberBlockFields);

/** Most companies don't need it, so it only takes room where it says something. */
const filled = <Name extends string>(name: Name) => ({
  field: `numberBlock.${name}` as const,
  onlyInTable: true,
  hideIfEmpty: true,
});

interface NumberBlockFilter {
  readonly tenantId?: number;
  readonly companyId?: number;
}

/** The phone numbers that a company has from its provider. */
export const numberBlockScreen = entityScreen({
  entityName: 'NumberBlock',
  iconCssClass: 'icon-keypad',
  service: NumberBlockRowClientService,
  fields: describeFields(
    NumberBlockRow,
    NumberBlockFieldList,
    { numberBlock, tenant: tenantOfRow },
    numberBlockFields,
  ),
  details: {
    service: NumberBlockDetailsClientService,
    fields: describeFields(NumberBlockDetails, NumberBlockFieldList, { numberBlock }, numberBlockFields),
  },
  columns: [
    'numberBlock.numberblock',
    'numberBlock.companyId',
    { field: 'numberBlock.locationId', orderField: false },
    tenantColumn(''),
    { field: 'numberBlock.comment', onlyInTable: true },
    { field: 'numberBlock.allowedAsPreferredId', onlyInTable: true },
    { field: 'numberBlock.allowedAsNetworkProvidedNumber', onlyInTable: true },
    ...(['routeFrom', 'routeUntil', 'dontRoute'] as const).map(filled),
    ...(
      ['providerName', 'accountId', 'origin', 'success', 'targetInstance', 'outgoingRoutesIds'] as const
    ).map(filled),
  ],
  filter: {} as NumberBlockFilter,
  filterFields: [
    { name: 'tenantId', type: LookupNull(Tenant), right: 'ReadTenantNumberBlocks' },
    { name: 'companyId', type: LookupNull(Company), right: 'ReadTenantNumberBlocks' },
  ],
  request: (filter) => NumberBlockRequest.of(filter),
  form: [
    {
      fields: [
        'numberBlock.companyId',
        {
          field: 'numberBlock.locationId',
          lookupFilter: (form) => ({ companyId: form.current().numberBlock?.companyId }),
        },
        { field: 'numberBlock.numberblock', labelDescriptionKey: 'numberBlock.numberblock.hint' },
        'numberBlock.comment',
        { field: 'numberBlock.destinations', visible: (form) => form.mode() === 'Create' },
      ],
    },
    {
      fields: [
        ...(['numberBlock.allowedAsPreferredId', 'numberBlock.allowedAsNetworkProvidedNumber'] as const),
        ...(['numberBlock.routeFrom', 'numberBlock.routeUntil', 'numberBlock.dontRoute'] as const),
      ],
    },
    {
      titleKey: 'numberBlock.provider',
      visible: (form) => {
        const { showProviderFields, showRoutingFields } = form.base();
        return showProviderFields || showRoutingFields;
      },
      fields: [
        ...(['numberBlock.providerName', 'numberBlock.accountId', 'numberBlock.origin'] as const),
        ...(['numberBlock.success', 'numberBlock.targetInstance', 'numberBlock.outgoingRoutesIds'] as const),
      ],
    },
  ],
  newInstance: (_, { companyId }) => NumberBlockDetails.of({ numberBlock: NumberBlock.of({ companyId }) }),
  titleOf: ({ numberBlock }) => numberBlock?.numberblock?.split('\n')[0],
});
