import {
  CallPositionAnnouncementClientService,
  CallPositionGroupClientService,
  PositionAnnouncementSoundFileClientService,
} from '#api/clients/entities';
import { Company, Tenant } from '#api/messages/contacts';
import { CallPositionAnnouncementFieldList } from '#api/messages/field-lists';
import {
  CallPositionAnnouncement,
  CallPositionAnnouncementRequest,
  CallPositionGroup,
  CallPositionGroupRequest,
  PositionAnnouncementSoundFile,
  PositionAnnouncementSoundFileMimeDoc,
  PositionAnnouncementSoundFileRequest,
} from '#api/messages/sound-files';
import { entityScreen } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, field, key, unique } from '#ui/forms/contract/fields';
import { positionSoundFileApp } from './contract/apps';
import { soundColumn } from './shared/sound-cell.component';
import { processing, processingControls, recording } from './shared/sounds';

const { BooleanNotNull, IntNotNull, LookupNull } = FieldTypes;

interface OwnerFilter {
  readonly tenantId?: number;
  readonly companyId?: number;
}

const groupLists = ['ApiDetails', 'ApiDetailsTenant', 'ApiList'] as const;
const inDetails = <T extends typeof BooleanNotNull>(type: T) => field(type, 'ApiDetails', 'ApiDetailsTenant');

/** When waiting callers hear their place in the queue, and how often. */
export const callPositionGroupScreen = entityScreen({
  entityName: 'CallPositionGroup',
  iconCssClass: 'icon-queue',
  service: CallPositionGroupClientService,
  fields: describeFields(
    CallPositionGroup,
    groupLists,
    {
      id: key,
      name: unique(FieldTypes.StringNotNull(100), 'ApiDetails', 'ApiDetailsTenant', 'ApiList'),
      companyId: unique(LookupNull(Company), 'ApiDetails', 'ApiDetailsTenant', 'ApiList'),
      announcementId: FieldTypes.LookupNotNull(CallPositionAnnouncement),
      interruptPlayingFile: inDetails(BooleanNotNull),
      playDuringRingingDelay: inDetails(BooleanNotNull),
      playDuringRinging: inDetails(BooleanNotNull),
      countOpen: inDetails(BooleanNotNull),
      countRinging: inDetails(BooleanNotNull),
      minimumDelayMsecs: inDetails(IntNotNull()),
      repeatPositionIntervalMsecs: inDetails(IntNotNull()),
    },
    { orderFields: ['announcement.name', 'company.name', 'company.name,name', 'id', 'name'] },
  ),
  columns: ['name', 'companyId', 'announcementId'],
  filter: {} as OwnerFilter,
  filterFields: [{ name: 'companyId', type: LookupNull(Company) }],
  request: (filter) => CallPositionGroupRequest.of(filter),
  newInstance: (_, { companyId }) => CallPositionGroup.of({ companyId }),
  form: [
    {
      fields: [
        'companyId',
        'name',
        {
          field: 'announcementId',
          lookupFilter: (form) => ({ companyId: form.current().companyId }),
        },
      ],
    },
    {
      fields: [
        'interruptPlayingFile',
        'playDuringRingingDelay',
        'playDuringRinging',
        'countOpen',
        'countRinging',
        { field: 'minimumDelayMsecs', inputs: { duration: 'milliseconds', hideEmptyValue: 10_000 } },
        { field: 'repeatPositionIntervalMsecs', inputs: { duration: 'milliseconds', hideEmptyValue: 0 } },
      ],
    },
  ],
});

const forAll = ['ApiDetailsAll', 'ApiListAll', 'ApiWriteAll'] as const;
const forTenant = ['ApiDetailsTenant', 'ApiListTenant', 'ApiWriteTenant'] as const;

/** The recordings for the places in a queue. */
export const callPositionAnnouncementScreen = entityScreen({
  entityName: 'CallPositionAnnouncement',
  iconCssClass: 'icon-sound',
  service: CallPositionAnnouncementClientService,
  fields: describeFields(
    CallPositionAnnouncement,
    CallPositionAnnouncementFieldList,
    {
      id: key,
      name: unique(
        FieldTypes.StringNotNull(100),
        ...([...forAll, ...forTenant, 'ApiDetails', 'ApiList', 'ApiWrite'] as const),
      ),
      tenantId: unique(LookupNull(Tenant), ...forAll),
      companyId: unique(LookupNull(Company), ...forAll, ...forTenant),
    },
    {
      orderFields: [
        ...['company.name', 'company.name,name', 'id', 'name', 'tenant.name'],
        'tenant.name,company.name,name',
      ],
    },
  ),
  columns: ['name', 'companyId', 'tenantId'],
  filter: {} as OwnerFilter,
  filterFields: [
    { name: 'tenantId', type: LookupNull(Tenant), right: 'ReadAllVoipSoundFiles' },
    { name: 'companyId', type: LookupNull(Company), lookupFilter: ({ tenantId }) => ({ tenantId }) },
  ],
  request: (filter) => CallPositionAnnouncementRequest.of(filter),
  newInstance: (_, filter) => CallPositionAnnouncement.of(filter),
  form: [
    {
      fields: [
        'name',
        'tenantId',
        { field: 'companyId', lookupFilter: (form) => ({ tenantId: form.current().tenantId }) },
      ],
    },
    {
      visible: (form) => form.showsOne(),
      fields: [{ list: positionSoundFileApp, filter: ({ id }) => ({ callPositionAnnouncementId: id }) }],
    },
  ],
});

const soundLists = ['ApiDetails', 'ApiList'] as const;
const documentFields = describeFields(PositionAnnouncementSoundFileMimeDoc, {}, recording);

/** What plays from one place on to the next recording. */
export const positionSoundFileScreen = entityScreen({
  entityName: 'PositionAnnouncementSoundFile',
  editInPlace: true,
  iconCssClass: 'icon-sound',
  service: PositionAnnouncementSoundFileClientService,
  fields: describeFields(
    PositionAnnouncementSoundFile,
    soundLists,
    {
      id: key,
      fromPos: FieldTypes.IntNull({ min: 1 }),
      lastModifiedAt: FieldTypes.DateTimeNull,
      callPositionAnnouncementId: FieldTypes.LookupNotNull(CallPositionAnnouncement),
      mimeDocuments: field(FieldTypes.List(FieldTypes.InlineNotNull(documentFields)), 'ApiDetails'),
      ...processing,
    },
    { orderFields: ['fromPos', 'highpassFrequency', 'id', 'insertSilence', 'lowpassFrequency'] },
  ),
  columns: [
    'fromPos',
    soundColumn,
    'lastModifiedAt',
    ...processingControls.map(({ field }) => ({ field, onlyInTable: true, hideIfEmpty: true })),
  ],
  filter: {} as { readonly callPositionAnnouncementId?: number },
  request: (filter) => PositionAnnouncementSoundFileRequest.of(filter),
  newInstance: (_, filter) => PositionAnnouncementSoundFile.of(filter),
  titleOf: ({ fromPos }) => fromPos?.toString(),
  form: [
    { fields: ['fromPos', { field: 'mimeDocuments', inputs: { accept: 'audio/*' } }] },
    { titleKey: 'soundFile.processing', fields: processingControls },
  ],
});
