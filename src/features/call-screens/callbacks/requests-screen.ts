import { AutomaticCallbackRequestClientService } from '#api/clients/entities';
import {
  AutomaticCallbackRequest,
  AutomaticCallbackRequestRequest,
  CallbackRequestAutomaticMode,
  CallbackRequestAutomaticSource,
} from '#api/messages/callbacks';
import { Company, Person, Tenant } from '#api/messages/contacts';
import { Device } from '#api/messages/devices';
import { AutomaticCallbackRequestFieldList } from '#api/messages/field-lists';
import { Route } from '#api/messages/routes';
import { VoipDomain } from '#api/messages/voip-domains';
import { environment } from '#foundation/contract/client';
import { entityScreen } from '#ui/forms/contract/entity-screen';
import { type FieldType, FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, field, key } from '#ui/forms/contract/fields';
import { CallbackCodesComponent } from './callback-codes.component';

const shown = (type: FieldType) => field(type, 'ApiDetails', 'ApiList');

/** "None" is what the server says of a request that is not complete; nobody chooses it. */
const withoutNone = (type: object, prefix: string) =>
  Object.keys(type)
    .filter((name) => name !== 'kind' && name !== 'None')
    .map((value) => ({ value, labelKey: prefix + value }));

const callbackRequestFields = describeFields(
  AutomaticCallbackRequest,
  AutomaticCallbackRequestFieldList,
  {
    id: key,
    voipDomainId: shown(FieldTypes.LookupNotNull(VoipDomain)),
    createTime: shown(FieldTypes.DateTimeNotNull),
    mode: shown(FieldTypes.EnumNotNull(CallbackRequestAutomaticMode, 'CallbackRequestAutomaticMode.')),
    sourceType: shown(
      FieldTypes.EnumNotNull(CallbackRequestAutomaticSource, 'CallbackRequestAutomaticSource.'),
    ),
    sourceDeviceId: shown(FieldTypes.LookupNull(Device)),
    sourceUuid: field(FieldTypes.StringNull(), 'ApiDetails'),
    sourceRouteId: shown(FieldTypes.LookupNull(Route)),
    sourcePersonId: shown(FieldTypes.LookupNull(Person)),
    targetPersonId: shown(FieldTypes.LookupNull(Person)),
    targetRouteId: shown(FieldTypes.LookupNull(Route)),
    targetNumber: shown(FieldTypes.StringNull()),
    scheduleTime: shown(FieldTypes.DateTimeNull),
    expires: field(FieldTypes.DateTimeNull, 'ApiDetails'),
    attemptCount: shown(FieldTypes.IntNotNull()),
    lastAttemptTime: shown(FieldTypes.DateTimeNull),
  },
  {
    orderFields: [
      ...['attemptCount', 'createTime', 'expires', 'id', 'lastAttemptTime', 'mode', 'scheduleTime'],
      ...['sourceType', 'voipDomain.name'],
    ],
  },
);

interface CallbackFilter {
  readonly tenantId?: number;
  readonly companyId?: number;
}

export const callbackRequestsScreen = entityScreen({
  entityName: 'AutomaticCallbackRequest',
  iconCssClass: 'icon-callback',
  titleKey: 'automaticCallbackRequest.title',
  service: AutomaticCallbackRequestClientService,
  fields: callbackRequestFields,
  aboveList: environment.production ? undefined : CallbackCodesComponent,
  columns: [
    ...(['createTime', 'mode', 'sourceType', 'sourcePersonId', 'sourceRouteId', 'sourceDeviceId'] as const),
    ...(['targetPersonId', 'targetRouteId', 'targetNumber', 'scheduleTime'] as const),
    ...(['attemptCount', 'lastAttemptTime', 'voipDomainId'] as const),
  ],
  filter: {} as CallbackFilter,
  filterFields: [
    {
      name: 'tenantId',
      type: FieldTypes.LookupNull(Tenant),
      right: 'ReadTenantAutomaticCallbackRequest',
    },
    {
      name: 'companyId',
      type: FieldTypes.LookupNull(Company),
      right: 'ReadTenantAutomaticCallbackRequest',
      lookupFilter: ({ tenantId }) => ({ tenantId, companyType: 'HasVoipDomain' }),
    },
  ],
  request: (filter) => AutomaticCallbackRequestRequest.of(filter),
  form: [
    {
      fields: [
        'voipDomainId',
        'createTime',
        {
          field: 'mode',
          options: () => withoutNone(CallbackRequestAutomaticMode, 'CallbackRequestAutomaticMode.'),
        },
      ],
    },
    {
      fields: [
        {
          field: 'sourceType',
          options: () => withoutNone(CallbackRequestAutomaticSource, 'CallbackRequestAutomaticSource.'),
        },
        ...(['sourceDeviceId', 'sourceUuid', 'sourceRouteId', 'sourcePersonId'] as const),
      ],
    },
    { fields: ['targetPersonId', 'targetRouteId', 'targetNumber'] },
    { fields: ['scheduleTime', 'expires', 'attemptCount', 'lastAttemptTime'] },
  ],
  newInstance: () =>
    Object.assign(AutomaticCallbackRequest.of({ createTime: new Date() }), {
      mode: undefined,
      sourceType: undefined,
    }),
});
