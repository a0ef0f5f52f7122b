import { SoundFileClientService, TimedSoundFileClientService } from '#api/clients/entities';
import { Company, Person, Tenant } from '#api/messages/contacts';
import { SoundFileFieldList, TimedSoundFileFieldList } from '#api/messages/field-lists';
import {
  SoundFile,
  SoundFileMimeDoc,
  SoundFileRequest,
  TimedSoundFile,
  TimedSoundFileMimeDoc,
  TimedSoundFileRequest,
} from '#api/messages/sound-files';
import { entityScreen } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, field, key } from '#ui/forms/contract/fields';
import { timedSoundFileApp } from './contract/apps';
import { DaysCellComponent } from './days-cell.component';
import { daysOf, dayTypes } from './shared/days';
import { soundColumn } from './shared/sound-cell.component';
import { processing, processingControls, recording } from './shared/sounds';
import { timeControls, timeFields, timeValidators } from './shared/timed';
import { SoundByPhoneComponent } from './sound-by-phone.component';

const { BooleanNotNull, LookupNull } = FieldTypes;

const sounds = { field: 'mimeDocuments', inputs: { accept: 'audio/*' } } as const;

const all = ['ApiListAll', 'ApiDetailsFull', 'ApiWriteAll'] as const;
const switchable = { ...recording, active: BooleanNotNull };
const documentFields = describeFields(SoundFileMimeDoc, {}, switchable);
const timedDocumentFields = describeFields(TimedSoundFileMimeDoc, {}, switchable);

/** What a sound is heard for where nothing else is chosen. */
const situations = [
  ...(['defaultOnHold', 'defaultDialout', 'defaultBusy', 'defaultCatch', 'defaultRefer'] as const),
  'defaultAskDialout',
] as const;

interface SoundFileFilter {
  readonly tenantId?: number;
  readonly companyId?: number;
  readonly personId?: number;
}

/** Announcements, greetings and music. */
export const soundFileScreen = entityScreen({
  entityName: 'SoundFile',
  iconCssClass: 'icon-sound',
  service: SoundFileClientService,
  fields: describeFields(
    SoundFile,
    SoundFileFieldList,
    {
      id: key,
      name: FieldTypes.StringNotNull(100),
      tenantId: field(LookupNull(Tenant), ...all),
      companyId: field(LookupNull(Company), ...all, 'ApiList', 'ApiDetails', 'ApiWriteTenant'),
      personId: LookupNull(Person),
      description: FieldTypes.StringNull(4000, { multiline: true }),
      lastModifiedAt: field(FieldTypes.DateTimeNull, 'ApiList', 'ApiListAll', 'ApiDetails'),
      mimeDocuments: FieldTypes.List(FieldTypes.InlineNotNull(documentFields)),
      defaultOnHold: BooleanNotNull,
      defaultDialout: BooleanNotNull,
      defaultBusy: BooleanNotNull,
      defaultCatch: BooleanNotNull,
      defaultRefer: BooleanNotNull,
      defaultAskDialout: BooleanNotNull,
      defaultAnsweringMachine: FieldTypes.StringNull(5, { contentType: 'Locale' }),
      timezone: FieldTypes.StringNull(100, { contentType: 'TimeZone' }),
      ...processing,
    },
    {
      orderFields: [
        ...['company.name', 'description', 'id', 'lastModifiedAt', 'name'],
        ...['person.sortName', 'tenant.name'],
      ],
    },
  ),
  columns: [
    'name',
    soundColumn,
    { field: 'description', onlyInTable: true, hideIfEmpty: true },
    { field: 'personId', orderField: 'person.sortName', hideIfEmpty: true },
    { field: 'companyId', right: 'ReadTenantVoipSoundFiles' },
    { field: 'tenantId', right: 'ReadAllVoipSoundFiles', onlyInTable: true },
    { field: 'lastModifiedAt', onlyInTable: true },
    ...situations.map(
      (field) => ({ field, orderField: false, onlyInTable: true, hideIfEmpty: true }) as const,
    ),
  ],
  singleSelection: true,
  filter: {} as SoundFileFilter,
  filterFields: [
    { name: 'tenantId', type: LookupNull(Tenant), right: 'ReadAllVoipSoundFiles' },
    {
      name: 'companyId',
      type: LookupNull(Company),
      right: 'ReadTenantVoipSoundFiles',
      lookupFilter: ({ tenantId }) => ({ tenantId }),
    },
    { name: 'personId', type: LookupNull(Person), lookupFilter: ({ tenantId }) => ({ tenantId }) },
  ],
  request: (filter) => SoundFileRequest.of(filter),
  newInstance: (_, filter) => SoundFile.of(filter),
  form: [
    {
      tabKey: 'soundFile.tab.sound',
      fields: [
        'name',
        sounds,
        SoundByPhoneComponent,
        'description',
        'tenantId',
        { field: 'companyId', lookupFilter: (form) => ({ tenantId: form.current().tenantId }) },
        {
          field: 'personId',
          lookupFilter: (form) => {
            const { companyId, tenantId } = form.current();
            return { tenantId, companyIds: companyId > 0 ? [companyId] : undefined };
          },
        },
      ],
    },
    {
      tabKey: 'soundFile.tab.sound',
      visible: (form) => form.showsOne(),
      fields: [{ list: timedSoundFileApp, filter: ({ id }) => ({ soundFileId: id }) }],
    },
    {
      titleKey: 'soundFile.default',
      tabKey: 'soundFile.tab.use',
      fields: [...situations, 'defaultAnsweringMachine', 'timezone'],
    },
    { titleKey: 'soundFile.processing', tabKey: 'soundFile.tab.use', fields: processingControls },
  ],
});

/** What plays in place of a sound on certain days or for certain callers. */
export const timedSoundFileScreen = entityScreen({
  entityName: 'TimedSoundFile',
  editInPlace: true,
  iconCssClass: 'icon-clock',
  service: TimedSoundFileClientService,
  fields: describeFields(
    TimedSoundFile,
    TimedSoundFileFieldList,
    {
      id: key,
      soundFileId: FieldTypes.LookupNotNull(SoundFile),
      name: FieldTypes.StringNull(100),
      fromFilter: FieldTypes.StringNull(),
      mimeDocuments: FieldTypes.List(FieldTypes.InlineNotNull(timedDocumentFields)),
      ...timeFields,
      ...processing,
    },
    { orderFields: ['id', 'name', 'startDate', 'endDate'] },
  ),
  columns: [
    'name',
    soundColumn,
    {
      field: 'dayTypeMo',
      labelKey: 'field.dayTypes',
      // There is little room outside of a table.
      value: (sound) => (dayTypes.every((day) => sound[day]) ? ['all'] : daysOf(sound)),
      type: FieldTypes.Set(FieldTypes.EnumNotNull({}, 'day.')),
      cell: DaysCellComponent,
      orderField: false,
    },
    'startDate',
    'endDate',
    { field: 'fromFilter', onlyInTable: true },
    { field: 'startTime', orderField: false, hideIfEmpty: true },
    { field: 'endTime', orderField: false, hideIfEmpty: true },
  ],
  singleSelection: true,
  filter: {} as { readonly soundFileId?: number },
  request: (filter) => TimedSoundFileRequest.of(filter),
  newInstance: (_, filter) => TimedSoundFile.of(filter),
  form: [
    { fields: ['name', sounds, ...timeControls, 'fromFilter'] },
    { titleKey: 'soundFile.processing', fields: processingControls },
  ],
  customValidatorByFieldName: timeValidators(),
});
