import { TeamDetailsClientService, TeamRowClientService } from '#api/clients/entities';
import { Company, Person, Tenant } from '#api/messages/contacts';
import { Device } from '#api/messages/devices';
import { TeamFieldList } from '#api/messages/field-lists';
import { Division, Team, TeamDetails, TeamRequest, TeamRow } from '#api/messages/organisation';
import { Route } from '#api/messages/routes';
import { entityScreen } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, field, key, unique } from '#ui/forms/contract/fields';
import type { ContactFilter } from '../contract/contact-filter';
import { tenantColumn, tenantOfRow } from '../shared/tenant-column';
import { TeamBookingComponent } from './team-booking.component';

const { BooleanNotNull: flag, InlineNotNull, LookupNull, Set: SetOf, StringNull } = FieldTypes;
const forForms = ['ApiDetails', 'ApiDetailsTenant', 'ApiWrite', 'ApiWriteTenant'] as const;

const teamFields = describeFields(
  Team,
  TeamFieldList,
  {
    id: key,
    companyId: unique(
      FieldTypes.LookupNotNull(Company),
      ...(['ApiDetailsTenant', 'ApiListAll', 'ApiListTenant', 'ApiWriteTenant'] as const),
    ),
    name: unique(FieldTypes.StringNotNull(300)),
    description: StringNull(600),
    email: StringNull(100, { contentType: 'Email' }),
    voipTeam: flag,
    parallelRing: field(flag, ...forForms),
    preventLastBookOut: field(flag, ...forForms),
    teamNumber: field(StringNull(20), ...forForms),
    personsIds: field(SetOf(LookupNull(Person)), ...forForms),
    divisionsIds: field(SetOf(LookupNull(Division)), 'ApiDetails', 'ApiDetailsTenant'),
    devicesIds: field(SetOf(LookupNull(Device)), ...forForms),
    routesIds: field(SetOf(LookupNull(Route)), ...forForms),
  },
  {
    orderFields: [
      ...[
        'company.name',
        'company.name,name',
        'company.tenant.name',
        'company.tenant.name,company.name,name',
      ],
      ...['description', 'email', 'id', 'name', 'parallelRing', 'preventLastBookOut', 'voipTeam'],
    ],
  },
);

const order = { orderFields: teamFields.orderFields };
const team = InlineNotNull(teamFields);
const teamRowFields = describeFields(TeamRow, TeamFieldList, { team, tenant: tenantOfRow }, order);
const teamDetailsFields = describeFields(
  TeamDetails,
  TeamFieldList,
  { team, routesFromRingIds: field(SetOf(LookupNull(Route)), 'ApiDetails', 'ApiDetailsTenant') },
  order,
);

export interface TeamFilter {
  readonly tenantId?: number;
  readonly companyId?: number;
  readonly personId?: number;
  /** The company of this person. */
  readonly companyByPersonId?: number;
  readonly voipTeam?: boolean;
}

/** Employees who share calls. */
export const teamScreen = entityScreen({
  entityName: 'Team',
  iconCssClass: 'icon-team',
  titleKey: 'navigation.access.team',
  service: TeamRowClientService,
  fields: teamRowFields,
  details: { service: TeamDetailsClientService, fields: teamDetailsFields },
  columns: [
    'team.name',
    { field: 'team.companyId', orderField: 'company.name,name', right: 'ReadTenantTeams' },
    { field: 'team.description', onlyInTable: true, hideIfEmpty: true },
    { field: 'team.email', onlyInTable: true, hideIfEmpty: true },
    { field: 'team.voipTeam', onlyInTable: true },
    tenantColumn('company.tenant.name,company.name,name'),
  ],
  filter: {} as TeamFilter,
  quickFilter: {
    name: 'personId',
    options: [
      { value: undefined, labelKey: 'generic.all' },
      { value: undefined, isOwnPerson: true, labelKey: 'generic.mine' },
    ],
  },
  filterFields: [
    { name: 'tenantId', type: LookupNull(Tenant), right: 'ReadAllCompanys' },
    {
      name: 'companyId',
      type: LookupNull(Company),
      right: 'ReadTenantTeams',
      lookupFilter: ({ tenantId }) => ({ tenantId }),
    },
    { name: 'personId', type: LookupNull(Person), lookupFilter: ({ tenantId }) => ({ tenantId }) },
    {
      name: 'voipTeam',
      type: FieldTypes.BooleanNull,
      labelKey: 'team.voipTeam',
      options: [
        { value: true, labelKey: 'team.filter.voip' },
        { value: false, labelKey: 'team.filter.others' },
      ],
    },
  ],
  request: (filter) => TeamRequest.of(filter),
  form: [
    {
      fields: [
        ...(['team.companyId', 'team.name', 'team.description', 'team.teamNumber', 'team.email'] as const),
        ...(['team.voipTeam', 'team.parallelRing', 'team.preventLastBookOut'] as const),
      ],
    },
    {
      fields: [
        {
          field: 'team.personsIds',
          lookupFilter: (form) =>
            ({
              listType: 'Person',
              personType: 'Employees',
              onlyEmployees: true,
              companyIds: [form.current().team?.companyId ?? 0],
            }) satisfies ContactFilter,
        },
        ...(['team.devicesIds', 'team.routesIds', 'team.divisionsIds'] as const),
        { field: 'routesFromRingIds', disabled: () => true },
      ],
    },
    { visible: (form) => form.showsOne(), fields: [TeamBookingComponent] },
  ],
  newInstance: (_, { companyId, voipTeam }) => TeamDetails.of({ team: Team.of({ companyId, voipTeam }) }),
});
