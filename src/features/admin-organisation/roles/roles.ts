import { RoleClientService } from '#api/clients/organisation';
import { Company, Tenant } from '#api/messages/contacts';
import { Role, RoleDetails, RoleRequest } from '#api/messages/roles';
import { User } from '#api/messages/users';
import { TranslateHelper } from '#foundation/i18n/locale';
import { entityScreen } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, field, key, unique } from '#ui/forms/contract/fields';
import { RoleRightsComponent } from './role-rights.component';
import { RoleWriter } from './role-writer';

const lists = ['ApiDetails', 'ApiList', 'ApiWrite', 'ApiWriteCompany', 'ApiWriteTenant'] as const;
const forWriters = ['ApiDetails', 'ApiWrite', 'ApiWriteCompany', 'ApiWriteTenant'] as const;

const roleFields = describeFields(
  Role,
  lists,
  {
    id: key,
    tenantId: field(FieldTypes.LookupNull(Tenant), 'ApiDetails', 'ApiList', 'ApiWriteTenant'),
    companyId: field(FieldTypes.LookupNull(Company), 'ApiDetails', 'ApiList', 'ApiWriteCompany'),
    name: unique(FieldTypes.StringNotNull(80), 'ApiList', ...forWriters),
    description: field(FieldTypes.StringNull(255, { emptyAllowed: false }), 'ApiList', ...forWriters),
    lastModifiedAt: field(FieldTypes.DateTimeNull, 'ApiDetails'),
    lastModifiedByUserId: field(FieldTypes.LookupNull(User), 'ApiDetails'),
    rights: field(FieldTypes.Set(FieldTypes.StringNull()), ...forWriters),
  },
  { orderFields: ['company.name', 'description', 'id', 'name', 'tenant.name'] },
);

const roleDetailsFields = describeFields(RoleDetails, lists, {
  role: FieldTypes.InlineNotNull(roleFields),
  rightToApplyByGroup: field(FieldTypes.Map(FieldTypes.StringNull(), FieldTypes.StringNull()), 'ApiWrite'),
});

interface RoleFilter {
  readonly tenantId?: number;
  readonly companyId?: number;
  readonly defaultRoles?: boolean;
}

/** Bundles of rights, which users get with their roles. */
export const roleScreen = entityScreen({
  entityName: 'Role',
  iconCssClass: 'icon-role',
  titleKey: 'navigation.access.role',
  service: RoleClientService,
  fields: roleFields,
  details: { service: RoleWriter, fields: roleDetailsFields },
  columns: [
    'name',
    { field: 'description', hideIfEmpty: true },
    'companyId',
    { field: 'tenantId', onlyInTable: true },
  ],
  filter: {} as RoleFilter,
  filterFields: [
    { name: 'tenantId', type: FieldTypes.LookupNull(Tenant), right: 'ReadAllCompanys' },
    {
      name: 'companyId',
      type: FieldTypes.LookupNull(Company),
      right: 'ReadOtherCompanyRoles',
      lookupFilter: ({ tenantId }) => ({ tenantId }),
    },
    {
      name: 'defaultRoles',
      type: FieldTypes.BooleanNull,
      labelKey: 'role.defaultRoles',
      options: [{ value: true }, { value: false }],
    },
  ],
  request: (filter) =>
    RoleRequest.of({ ...filter, metaData: true, twoLetterLang: TranslateHelper.globalLanguage }),
  form: [
    {
      fields: [
        'role.tenantId',
        {
          field: 'role.companyId',
          lookupFilter: (form) => ({ tenantId: form.current().role?.tenantId || undefined }),
        },
        'role.name',
        { field: 'role.description', multiline: true },
      ],
    },
    { fields: [RoleRightsComponent] },
    {
      visible: (form) => form.mode() === 'View',
      fields: ['role.lastModifiedAt', 'role.lastModifiedByUserId'],
    },
  ],
  copied: { 'role.rights': true },
  newInstance: (_, { companyId, tenantId }) => RoleDetails.of({ role: Role.of({ companyId, tenantId }) }),
});
