import {
  DialplanClientService,
  DialplanDetailsClientService,
  DialplanEntryClientService,
} from '#api/clients/entities';
import { Company } from '#api/messages/contacts';
import {
  Dialplan,
  DialplanDetails,
  DialplanEntry,
  DialplanEntryRequest,
  DialplanRequest,
  ParentDialplan,
} from '#api/messages/numbers';
import { Route } from '#api/messages/routes';
import { entityScreen } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, field, key, unique, usualLists } from '#ui/forms/contract/fields';
import { dialplanEntryApp } from './contract/apps';
import { DialPlanCompanyComponent } from './dial-plan-company.component';
import { DialplanUsagesComponent } from './dial-plan-usages.component';

const text = (maxLength: number) => FieldTypes.StringNull(maxLength, { emptyAllowed: false });

const parentFields = describeFields(ParentDialplan, {}, { parentId: FieldTypes.LookupNotNull(Dialplan) });

const dialplanFields = describeFields(
  Dialplan,
  usualLists,
  {
    id: key,
    companyId: unique(FieldTypes.LookupNull(Company), 'ApiDetails', 'ApiList'),
    name: unique(FieldTypes.StringNotNull(100), 'ApiDetails', 'ApiList'),
    description: text(4000),
    parentDialplans: FieldTypes.List(FieldTypes.InlineNull(parentFields)),
    parentsFirst: FieldTypes.BooleanNotNull,
    continueAfterParent: field(FieldTypes.BooleanNotNull, 'ApiDetails'),
    quickAssign: field(FieldTypes.BooleanNotNull, 'ApiDetails'),
  },
  {
    orderFields: [
      ...['company.name', 'company.tenant.name', 'continueAfterParent', 'description', 'id', 'name'],
      'parentsFirst',
    ],
  },
);

/** Rules for dialled numbers: what becomes of them, and which line takes the call. */
export const dialplanScreen = entityScreen({
  entityName: 'Dialplan',
  iconCssClass: 'icon-dialplan',
  service: DialplanClientService,
  fields: dialplanFields,
  details: {
    service: DialplanDetailsClientService,
    fields: describeFields(DialplanDetails, usualLists, {
      dialplan: FieldTypes.InlineNotNull(dialplanFields),
    }),
  },
  columns: [
    'name',
    { field: 'description', hideIfEmpty: true, selfExplaining: true },
    { field: 'companyId', visible: ({ companyId }) => !companyId },
    { field: 'parentsFirst', onlyInTable: true },
  ],
  filter: {} as { readonly companyId?: number },
  filterFields: [{ name: 'companyId', type: FieldTypes.LookupNull(Company), right: 'ReadTenantDialplans' }],
  request: (filter) => DialplanRequest.of(filter),
  form: [
    {
      fields: [
        { field: 'dialplan.companyId', component: DialPlanCompanyComponent },
        'dialplan.name',
        'dialplan.description',
        'dialplan.parentsFirst',
        'dialplan.continueAfterParent',
        'dialplan.quickAssign',
        'dialplan.parentDialplans',
        DialplanUsagesComponent,
      ],
    },
    {
      visible: (form) => form.showsOne(),
      fields: [{ list: dialplanEntryApp, filter: ({ id }) => ({ dialplanId: id }) }],
    },
  ],
});

/** The rules of one plan, which are tried one after the other. */
export const dialplanEntryScreen = entityScreen({
  entityName: 'DialplanEntry',
  editInPlace: true,
  iconCssClass: 'icon-dialplan',
  service: DialplanEntryClientService,
  fields: describeFields(
    DialplanEntry,
    usualLists,
    {
      id: key,
      dialplanId: FieldTypes.LookupNotNull(Dialplan),
      plaintextDestinations: FieldTypes.StringNotNull(32_672, { multiline: true }),
      longest: FieldTypes.BooleanNotNull,
      finished: FieldTypes.BooleanNotNull,
      matches: text(255),
      replace: text(255),
      description: text(255),
      routeViaId: FieldTypes.LookupNull(Route),
    },
    {
      orderFields: [
        ...['description', 'dialplan.name', 'finished', 'id', 'longest', 'matches'],
        ...['plaintextDestinations', 'replace'],
      ],
    },
  ),
  columns: [
    { field: 'plaintextDestinations', hideIfEmpty: true },
    'longest',
    'finished',
    { field: 'matches', hideIfEmpty: true },
    { field: 'replace', hideIfEmpty: true },
    { field: 'description', hideIfEmpty: true, selfExplaining: true },
    { field: 'routeViaId', hideIfEmpty: true },
  ],
  filter: {} as { readonly dialplanId?: number },
  request: (filter) => DialplanEntryRequest.of(filter),
  newInstance: (_, filter) => DialplanEntry.of(filter),
  titleOf: ({ plaintextDestinations }) => plaintextDestinations?.trim().split('\n').join(', '),
  form: [
    {
      fields: [
        { field: 'plaintextDestinations', labelDescriptionKey: 'dialplanEntry.plaintextDestinations.hint' },
        'longest',
        'finished',
        'matches',
        'replace',
        'routeViaId',
        'description',
      ],
    },
  ],
});
