import { NumberListClientService } from '#api/clients/entities';
import { Company, Person, Tenant } from '#api/messages/contacts';
import { NumberListFieldList } from '#api/messages/field-lists';
import { NumberList, NumberListRequest, NumberListType } from '#api/messages/numbers';
import { entityScreen } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, field, key } from '#ui/forms/contract/fields';
import { NumberListTypeComponent } from './number-list-type.component';

const forReaders = ['ApiDetails', 'ApiDetailsCompany', 'ApiDetailsTenant', 'ApiList', 'ApiListAll'] as const;
const listType = FieldTypes.EnumNotNull(NumberListType, 'NumberListType.');

const numberListFields = describeFields(
  NumberList,
  NumberListFieldList,
  {
    id: key,
    name: FieldTypes.StringNotNull(100),
    tenantId: field(FieldTypes.LookupNull(Tenant), 'ApiDetailsTenant', 'ApiListAll', 'ApiWriteAll'),
    companyId: field(
      FieldTypes.LookupNull(Company),
      ...(['ApiDetailsCompany', 'ApiDetailsTenant', 'ApiList', 'ApiListAll'] as const),
      ...(['ApiWriteAll', 'ApiWriteTenant'] as const),
    ),
    personId: field(
      FieldTypes.LookupNull(Person),
      ...forReaders,
      ...(['ApiWriteAll', 'ApiWriteCompany', 'ApiWriteTenant'] as const),
    ),
    numberListType: listType,
    parentsIds: field(FieldTypes.Set(FieldTypes.LookupNull(NumberList)), ...forReaders, 'ApiWriteParents'),
    plaintextNumbers: FieldTypes.StringNotNull(0, { multiline: true }),
    numbers: field(
      FieldTypes.Set(FieldTypes.StringNull()),
      'ApiDetails',
      'ApiDetailsCompany',
      'ApiDetailsTenant',
    ),
  },
  {
    orderFields: [
      ...['company.companyNumber', 'company.name', 'company.name,company.companyNumber', 'id', 'name'],
      ...['numberListType', 'numbersSort', 'person.firstName', 'person.lastName'],
      ...['person.lastName,person.firstName', 'tenant.name'],
    ],
  },
);

interface NumberListFilter {
  readonly numberListType?: NumberListType;
  readonly tenantId?: number;
  readonly companyId?: number;
  readonly personId?: number;
}

/** Numbers that lines turn away or let through first. */
export const numberListScreen = entityScreen({
  entityName: 'NumberList',
  iconCssClass: 'icon-numbers',
  service: NumberListClientService,
  fields: numberListFields,
  columns: [
    'name',
    { field: 'numberListType', selfExplaining: true },
    { field: 'plaintextNumbers', orderField: 'numbersSort', selfExplaining: true },
    { field: 'personId', orderField: 'person.lastName,person.firstName', hideIfEmpty: true },
    { field: 'companyId', orderField: 'company.name,company.companyNumber' },
    { field: 'tenantId', right: 'ReadAllNumberLists' },
    { field: 'parentsIds', orderField: false, onlyInTable: true, hideIfEmpty: true },
  ],
  filter: {} as NumberListFilter,
  quickFilter: {
    name: 'numberListType',
    options: [
      { value: undefined, labelKey: 'generic.all' },
      { value: 'Block', labelKey: 'NumberListType.Block' },
      { value: 'Vip', labelKey: 'NumberListType.Vip' },
    ],
  },
  filterFields: [
    { name: 'tenantId', type: FieldTypes.LookupNull(Tenant), right: 'ReadAllNumberLists' },
    { name: 'companyId', type: FieldTypes.LookupNull(Company), right: 'ReadTenantNumberLists' },
    {
      name: 'personId',
      type: FieldTypes.LookupNull(Person),
      lookupFilter: ({ tenantId }) => ({ tenantId }),
    },
  ],
  request: (filter) => NumberListRequest.of(filter),
  form: [
    {
      fields: [
        'tenantId',
        { field: 'companyId', lookupFilter: (form) => ({ tenantId: form.current().tenantId }) },
        { field: 'personId', lookupFilter: (form) => ({ companyIds: [form.current().companyId] }) },
        'name',
        { field: 'numberListType', component: NumberListTypeComponent },
        'parentsIds',
        { field: 'plaintextNumbers', labelDescriptionKey: 'numberList.plaintextNumbers.hint' },
      ],
    },
  ],
  newInstance: (_, filter) => NumberList.of(filter),
});
