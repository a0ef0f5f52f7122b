import { GroupClientService } from '#api/clients/entities';
import { Company, Person, Tenant } from '#api/messages/contacts';
import { GroupFieldList } from '#api/messages/field-lists';
import { Group, GroupRequest } from '#api/messages/organisation';
import { User } from '#api/messages/users';
import { entityScreen } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, field, key, unique } from '#ui/forms/contract/fields';
import { callJournalFields, callJournalGroup } from '../call-journal';
import { telephonyLists } from '../telephony-lists';
import { createRooms } from './create-rooms';

const { BooleanNotNull: flag, LookupNull, Set: SetOf, StringNull } = FieldTypes;
const forForms = [
  ...(['ApiDetails', 'ApiDetailsAll', 'ApiDetailsTenant'] as const),
  ...(['ApiWrite', 'ApiWriteAll', 'ApiWriteTenant'] as const),
];

const groupFields = describeFields(
  Group,
  GroupFieldList,
  {
    id: key,
    tenantId: unique(FieldTypes.LookupNotNull(Tenant), 'ApiDetailsAll', 'ApiListAll', 'ApiWriteAll'),
    companyId: unique(
      LookupNull(Company),
      ...(['ApiDetails', 'ApiDetailsAll', 'ApiDetailsTenant', 'ApiListAll'] as const),
      ...(['ApiListTenant', 'ApiWriteAll', 'ApiWriteTenant'] as const),
    ),
    name: unique(FieldTypes.StringNotNull(80)),
    description: StringNull(255),
    usersIds: field(SetOf(LookupNull(User)), ...forForms),
    callJournalReferenceOptions: StringNull(0, { multiline: true }),
    callJournalSettings: field(FieldTypes.List(FieldTypes.InlineNull(callJournalFields)), ...forForms),
    everyoneCanJoin: flag,
    instantMessagingGroup: flag,
  },
  {
    orderFields: [
      ...['company.companyNumber', 'company.name', 'company.name,company.companyNumber,name', 'description'],
      ...['everyoneCanJoin', 'id', 'instantMessagingGroup', 'name', 'tenant.name', 'tenant.name,name'],
    ],
  },
);

export interface GroupFilter {
  readonly tenantId?: number;
  readonly companyId?: number;
  readonly personId?: number;
}

/** Users who belong together. */
export const groupScreen = entityScreen({
  entityName: 'Group',
  iconCssClass: 'icon-group',
  titleKey: 'navigation.access.group',
  service: GroupClientService,
  fields: groupFields,
  columns: [
    'name',
    { field: 'description', onlyInTable: true, hideIfEmpty: true },
    { field: 'companyId', orderField: 'company.name,company.companyNumber,name' },
    { field: 'everyoneCanJoin', onlyInTable: true, hideIfEmpty: true },
    { field: 'instantMessagingGroup', onlyInTable: true, hideIfEmpty: true },
    { field: 'tenantId', orderField: 'tenant.name,name', onlyInTable: true, right: 'ReadAllCompanys' },
  ],
  filter: {} as GroupFilter,
  filterFields: [
    { name: 'tenantId', type: LookupNull(Tenant), right: 'ReadAllCompanys' },
    {
      name: 'companyId',
      type: LookupNull(Company),
      right: 'ReadTenantGroups',
      lookupFilter: ({ tenantId }) => ({ tenantId }),
    },
    { name: 'personId', type: LookupNull(Person), lookupFilter: ({ tenantId }) => ({ tenantId }) },
  ],
  request: (filter) => GroupRequest.of(filter),
  form: [
    {
      fields: [
        'tenantId',
        { field: 'companyId', lookupFilter: (form) => ({ tenantId: form.current().tenantId }) },
        'name',
        { field: 'description', multiline: true },
        ...(['usersIds', 'everyoneCanJoin', 'instantMessagingGroup'] as const),
      ],
    },
    callJournalGroup,
    ...telephonyLists({
      Route: ({ id }) => ({ groupId: id }),
      Device: ({ id }) => ({ groupIds: [id] }),
      AutoconfigDevice: ({ id }) => ({ groupId: id }),
    }),
  ],
  newInstance: (_, { companyId, tenantId }) => Group.of({ companyId, tenantId }),
  onBeforeUpdateSend({ updateData }, form) {
    const { callJournalSettings = [] } = updateData as Partial<Group>;
    for (const settings of callJournalSettings) {
      if (settings && !settings.groupId) settings.groupId = form.objects()[0]?.id ?? 0;
    }
  },
  actions: [
    {
      labelKey: 'group.create-chat-room.create-button',
      iconCssClass: 'icon-room',
      right: 'CreateChatRooms',
      confirmKey: 'group.create-chat-room.question',
      run: (api, _, form) => createRooms(api, form.objects()),
    },
  ],
});
