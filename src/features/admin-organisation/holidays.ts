import {
  HolidayClientService,
  HolidayCollectionClientService,
  HolidayCollectionRowClientService,
} from '#api/clients/organisation';
import { Company } from '#api/messages/contacts';
import { HolidayCollectionFieldList } from '#api/messages/field-lists';
import {
  Holiday,
  HolidayCollection,
  HolidayCollectionRequest,
  HolidayCollectionRow,
  HolidayRequest,
} from '#api/messages/organisation';
import { entityScreen } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, field, key, unique } from '#ui/forms/contract/fields';
import { holidayApp } from './contract/apps';
import { tenantColumn, tenantOfRow } from './shared/tenant-column';

const forTenants = ['ApiDetailsRead', 'ApiDetailsWriteTenant', 'ApiList', 'ApiListAll'] as const;

const collectionFields = describeFields(
  HolidayCollection,
  HolidayCollectionFieldList,
  {
    id: key,
    name: unique(FieldTypes.StringNotNull(100)),
    parentCollectionsIds: field(
      FieldTypes.Set(FieldTypes.LookupNull(HolidayCollection)),
      ...(['ApiDetailsRead', 'ApiDetailsWrite', 'ApiDetailsWriteTenant'] as const),
    ),
    companyId: unique(FieldTypes.LookupNull(Company), ...forTenants),
    globalDefault: field(FieldTypes.BooleanNotNull, ...forTenants),
  },
  {
    orderFields: [
      'company.name',
      'company.tenant.name',
      'company.tenant.name,company.name',
      'globalDefault',
      'id',
      'name',
    ],
  },
);

interface CollectionFilter {
  readonly holidayCollectionId?: number;
}

/** Calendars of holidays, which can build on each other. */
export const holidayCollectionScreen = entityScreen({
  entityName: 'HolidayCollection',
  iconCssClass: 'icon-calendar',
  titleKey: 'navigation.billing.holidayCollection',
  service: HolidayCollectionRowClientService,
  fields: describeFields(
    HolidayCollectionRow,
    HolidayCollectionFieldList,
    { holidayCollection: FieldTypes.InlineNotNull(collectionFields), tenant: tenantOfRow },
    { orderFields: collectionFields.orderFields },
  ),
  details: { service: HolidayCollectionClientService, fields: collectionFields },
  columns: [
    'holidayCollection.name',
    { field: 'holidayCollection.companyId', orderField: 'company.name' },
    { field: 'holidayCollection.globalDefault', hideIfEmpty: true },
    tenantColumn('company.tenant.name,company.name'),
  ],
  singleSelection: true,
  request: () => new HolidayCollectionRequest(),
  form: [
    { fields: ['name', 'companyId', 'parentCollectionsIds', 'globalDefault'] },
    {
      visible: (form) => form.showsOne(),
      fields: [{ list: holidayApp, filter: ({ id }) => ({ holidayCollectionId: id }) }],
    },
  ],
});

/** The days of one calendar. */
export const holidayScreen = entityScreen({
  entityName: 'Holiday',
  iconCssClass: 'icon-calendar',
  service: HolidayClientService,
  fields: describeFields(
    Holiday,
    { ApiDetails: 'ApiDetails', ApiList: 'ApiList' },
    {
      id: key,
      name: FieldTypes.StringNotNull(100),
      date: unique(FieldTypes.DayNotNull, 'ApiDetails', 'ApiList'),
      holidayCollectionId: unique(FieldTypes.LookupNotNull(HolidayCollection), 'ApiDetails'),
    },
    { orderFields: ['date', 'id', 'name'] },
  ),
  editInPlace: true,
  columns: ['name', 'date'],
  filter: {} as CollectionFilter,
  request: (filter) => HolidayRequest.of(filter),
  form: [{ fields: ['name', 'date'] }],
  newInstance: (_, filter) => Holiday.of(filter),
});
