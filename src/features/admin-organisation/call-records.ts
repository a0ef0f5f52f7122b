import { VoipCallRowClientService } from '#api/clients/organisation';
import {
  CallClosedReason,
  type CallParticipant,
  CallTargetDevice,
  CallTargetDeviceParticipationStatus,
  CallTargetRoute,
  RedirectReasonType,
} from '#api/messages/active-calls';
import { VoipCallFilterDirectionType, type VoipCallPersonalDirectionType } from '#api/messages/call-history';
import { Company, Person } from '#api/messages/contacts';
import { Device } from '#api/messages/devices';
import { Group, Location } from '#api/messages/organisation';
import { Route } from '#api/messages/routes';
import { VoipCall, VoipCallRow, VoipCallRowRequest } from '#api/messages/voip-calls';
import { environment } from '#foundation/environment';
import { entityScreen, type FilterField } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, field, key } from '#ui/forms/contract/fields';
import { DurationTextHelper } from '#ui/forms/fields/duration-text';
import { CalledCellComponent, CallerCellComponent } from './call-party-cells.component';
import { CallStationsComponent } from './call-stations.component';

const {
  BooleanNotNull: flag,
  DateTimeNull: time,
  InlineNotNull,
  IntNotNull,
  LookupNull,
  StringNull,
} = FieldTypes;
const lists = ['ApiDetails', 'ApiDetailsConfidential', 'ApiList'] as const;
const forForms = ['ApiDetails', 'ApiDetailsConfidential'] as const;
const text = field(StringNull(100), ...forForms);
const technical = field(StringNull(100), 'ApiDetailsConfidential');

const targetDeviceFields = describeFields(CallTargetDevice, lists, {
  id: key,
  displayName: StringNull(100),
  deviceId: LookupNull(Device),
  status: field(
    FieldTypes.EnumNotNull(CallTargetDeviceParticipationStatus, 'CallTargetDeviceParticipationStatus.'),
    ...forForms,
  ),
  starttime: field(time, ...forForms),
  acktime: field(time, ...forForms),
  endtime: field(time, ...forForms),
  closeReason: text,
  closeReasonInfo: field(StringNull(255), ...forForms),
  requestUri: technical,
  peerHostPort: technical,
  userAgent: technical,
  toUri: technical,
  toDisplayName: technical,
});

const targetRouteFields = describeFields(CallTargetRoute, lists, {
  routeId: LookupNull(Route),
  personId: LookupNull(Person),
  companyId: LookupNull(Company),
  resolvedName: StringNull(100),
  internalRingDuration: field(IntNotNull(), ...forForms),
  dialedNumber: text,
  redirectReason: FieldTypes.EnumNotNull(RedirectReasonType, 'VoipCall.routeRedirectReason.'),
  info: text,
  starttime: field(time, ...forForms),
  acktime: field(time, ...forForms),
  endtime: field(time, ...forForms),
  targetDevices: FieldTypes.Set(InlineNotNull(targetDeviceFields)),
});

const callFields = describeFields(VoipCall, lists, {
  id: key,
  starttime: time,
  ack: time,
  endtime: time,
  duration: IntNotNull(),
  waitDuration: IntNotNull(),
  internalRingDuration: IntNotNull(),
  internalTalkingDuration: IntNotNull(),
  dialedNumber: StringNull(),
  callClosedReason: FieldTypes.EnumNull(CallClosedReason, 'CallClosedReason.'),
  missed: flag,
  targets: field(FieldTypes.List(InlineNotNull(targetRouteFields)), ...forForms),
});

const nameOf = (party: CallParticipant | undefined) =>
  party?.displayName || party?.externalNumber || party?.internalNumber || '';

interface CallFilter {
  readonly personalDirectionType?: VoipCallPersonalDirectionType;
  readonly startDate?: Date;
  readonly endDate?: Date;
  readonly companyId?: number;
  readonly personId?: number;
  readonly groupIds?: number[];
  readonly groupDirection?: string;
  readonly deviceId?: number;
  readonly deviceDirection?: string;
  readonly routeId?: number;
  readonly routeDirection?: string;
  readonly locationId?: number;
  readonly projectCode?: string;
}

const direction = FieldTypes.EnumNull(VoipCallFilterDirectionType, 'voipCall.filter.direction.');
/** A call has no last group. */
const { LastTarget: _, ...ofGroups } = VoipCallFilterDirectionType;
const groupDirection = FieldTypes.EnumNull(ofGroups, 'voipCall.filter.direction.');
const seconds = { duration: 'seconds' };

/** Only tried out so far. */
const finerFilter: readonly FilterField<CallFilter>[] = [
  { name: 'endDate', type: FieldTypes.DateNull, labelKey: 'voipCall.filter.endDate' },
  { name: 'companyId', type: LookupNull(Company), right: 'ReadTenantVoipCalls' },
  { name: 'personId', type: LookupNull(Person), right: 'ReadCompanyVoipCalls' },
  {
    name: 'groupIds',
    type: FieldTypes.Set(LookupNull(Group)),
    labelKey: 'generic.groups',
    right: 'ReadGroupVoipCalls',
  },
  { name: 'groupDirection', type: groupDirection, right: 'ReadGroupVoipCalls' },
  { name: 'deviceId', type: LookupNull(Device) },
  { name: 'deviceDirection', type: direction },
  { name: 'routeId', type: LookupNull(Route) },
  { name: 'routeDirection', type: direction },
  { name: 'locationId', type: LookupNull(Location) },
  { name: 'projectCode', type: StringNull(), labelKey: 'callJournal.projectCode.label' },
];

/** The calls as the server has recorded them, with every line and device that they were offered to. */
export const callRecordScreen = entityScreen({
  entityName: 'VoipCall',
  iconCssClass: 'icon-phone',
  service: VoipCallRowClientService,
  fields: describeFields(VoipCallRow, lists, { voipCall: InlineNotNull(callFields) }, { orderFields: [] }),
  columns: [
    { field: 'voipCall.starttime', width: 144 },
    {
      field: 'voipCall.duration',
      value: ({ voipCall }) => DurationTextHelper.format((voipCall?.duration ?? 0) * 1000),
      alignRight: true,
      onlyInTable: true,
    },
    {
      field: 'voipCall.dialedNumber',
      labelKey: 'voipCall.from',
      value: ({ sourceParticipant }) => nameOf(sourceParticipant),
      cell: CallerCellComponent,
    },
    {
      field: 'voipCall.targets',
      labelKey: 'voipCall.to',
      value: ({ targetParticipants }) => (targetParticipants ?? []).map(nameOf).join(', '),
      cell: CalledCellComponent,
    },
  ],
  singleSelection: true,
  filter: { personalDirectionType: 'Mine' } as CallFilter,
  quickFilter: {
    name: 'personalDirectionType',
    options: [
      { value: 'Mine', labelKey: 'generic.mine' },
      { value: 'Groups', labelKey: 'generic.groups', right: 'ReadGroupVoipCalls' },
      { value: 'Company', labelKey: 'generic.company', right: 'ReadCompanyVoipCalls' },
      { value: 'All', labelKey: 'generic.all', right: 'ReadAllVoipCalls' },
    ],
  },
  filterFields: [
    { name: 'startDate', type: FieldTypes.DateNull, labelKey: 'voipCall.filter.startDate' },
    ...(environment.experimentalFeatures ? finerFilter : []),
  ],
  // A call of others opens as well, though the list begins with one's own.
  request: (filter, forForm) => VoipCallRowRequest.of(forForm ? {} : filter),
  form: [
    {
      fields: [
        ...(['voipCall.starttime', 'voipCall.ack', 'voipCall.endtime', 'voipCall.dialedNumber'] as const),
        ...(['duration', 'waitDuration', 'internalRingDuration', 'internalTalkingDuration'] as const).map(
          (name) => ({
            field: `voipCall.${name}` as const,
            inputs: name === 'waitDuration' ? seconds : { ...seconds, hideEmptyValue: 0 },
          }),
        ),
        ...(['voipCall.missed', 'voipCall.callClosedReason'] as const),
      ],
    },
    {
      fields: [CallStationsComponent],
    },
  ],
  titleOf: ({ sourceParticipant }) => nameOf(sourceParticipant),
});
