import {
  PersonalIvrConfigurationClientService,
  PersonalIvrConfigurationSoundFileClientService,
  ScriptTemplateClientService,
} from '#api/clients/entities';
import { PersonalIvrConfigurationSoundFileDetailsClientService } from '#api/clients/organisation';
import { Company, Person, Tenant } from '#api/messages/contacts';
import { PersonalIvrConfigurationFieldList } from '#api/messages/field-lists';
import { SoundFile } from '#api/messages/sound-files';
import {
  PersonalIvrConfiguration,
  PersonalIvrConfigurationRequest,
  PersonalIvrConfigurationSoundFile,
  PersonalIvrConfigurationSoundFileDetails,
  PersonalIvrConfigurationSoundFileMimeDoc,
  PersonalIvrConfigurationSoundFileRequest,
  PersonalIvrConfigurationType,
  ScriptTemplate,
  ScriptTemplateRequest,
} from '#api/messages/voice-menus';
import { soundColumn } from '#features/admin-telephony/shared/sound-cell.component';
import { processingControls } from '#features/admin-telephony/shared/sounds';
import {
  customFieldDescriptionFields,
  customStringFieldDescriptionFields,
} from '#ui/forms/contract/custom-field-definitions';
import { entityScreen } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, field, key, unique, usualLists } from '#ui/forms/contract/fields';
import { voiceMenuSoundApp } from './contract/apps';
import { customFieldsOf, namesCustomFields } from './custom-fields';

const { InlineNotNull, InlineNull, IntNotNull, List, LookupNull, StringNotNull, StringNull } = FieldTypes;

interface MenuFilter {
  readonly tenantId?: number;
  readonly companyId?: number;
  readonly personId?: number;
}

const forReaders = ['ApiDetails', 'ApiList'] as const;

/** What callers hear, and what they can choose with the keys of their phone. */
export const voiceMenuScreen = entityScreen({
  entityName: 'PersonalIvrConfiguration',
  iconCssClass: 'icon-keypad',
  service: PersonalIvrConfigurationClientService,
  fields: describeFields(
    PersonalIvrConfiguration,
    PersonalIvrConfigurationFieldList,
    {
      id: key,
      name: unique(StringNotNull(100)),
      tenantId: unique(LookupNull(Tenant), ...forReaders, 'ApiWriteAll'),
      companyId: unique(LookupNull(Company), ...forReaders, 'ApiWriteAll', 'ApiWriteTenant'),
      personId: unique(LookupNull(Person), ...forReaders, 'ApiWriteAll', 'ApiWriteCompany', 'ApiWriteTenant'),
      parentId: LookupNull(PersonalIvrConfiguration),
    },
    {
      orderFields: [
        ...[
          'company.name',
          'company.name,person.lastName,name',
          'id',
          'name',
          'parent.name',
          'person.firstName',
        ],
        ...['person.lastName', 'person.lastName,person.firstName,name', 'tenant.name'],
      ],
    },
  ),
  columns: [
    'name',
    { field: 'personId', orderField: 'person.lastName,person.firstName,name', hideIfEmpty: true },
    { field: 'companyId', orderField: 'company.name,person.lastName,name' },
    { field: 'tenantId', onlyInTable: true },
    { field: 'parentId', onlyInTable: true, hideIfEmpty: true },
  ],
  filter: {} as MenuFilter,
  filterFields: [
    { name: 'tenantId', type: LookupNull(Tenant), right: 'ReadAllIvrConfigurations' },
    {
      name: 'companyId',
      type: LookupNull(Company),
      right: 'ReadTenantIvrConfigurations',
      lookupFilter: ({ tenantId }) => ({ tenantId }),
    },
    {
      name: 'personId',
      type: LookupNull(Person),
      right: 'ReadCompanyIvrConfigurations',
      lookupFilter: ({ companyId = 0 }) => ({ companyIds: [companyId] }),
    },
  ],
  request: (filter) => PersonalIvrConfigurationRequest.of(filter),
  form: [
    {
      fields: [
        ...(['name', 'tenantId'] as const),
        { field: 'companyId', lookupFilter: (form) => ({ tenantId: form.current().tenantId || undefined }) },
        { field: 'personId', lookupFilter: (form) => ({ companyIds: [form.current().companyId] }) },
        'parentId',
      ],
    },
    {
      visible: (form) => form.showsOne(),
      fields: [{ list: voiceMenuSoundApp, filter: ({ id }) => ({ personalIvrConfigurationId: id }) }],
    },
  ],
  newInstance: (_, filter) => PersonalIvrConfiguration.of(filter),
});

const files = List(
  InlineNotNull(
    describeFields(PersonalIvrConfigurationSoundFileMimeDoc, {}, { mimeDocumentId: IntNotNull() }),
  ),
);
const soundFields = describeFields(
  PersonalIvrConfigurationSoundFile,
  usualLists,
  {
    id: key,
    name: unique(StringNotNull(100), 'ApiDetails', 'ApiList'),
    type: FieldTypes.EnumNotNull(PersonalIvrConfigurationType, 'PersonalIvrConfigurationType.'),
    insertSilence: IntNotNull(),
    highpassFrequency: IntNotNull(),
    lowpassFrequency: IntNotNull(),
    dbfs: FieldTypes.FloatNull({ min: -7, max: -0.5 }),
    personalIvrConfigurationId: unique(
      FieldTypes.LookupNotNull(PersonalIvrConfiguration),
      ...(['ApiDetails', 'ApiList'] as const),
    ),
    soundFileId: LookupNull(SoundFile),
    mimeDocuments: files,
    lastModifiedAt: FieldTypes.DateTimeNotNull,
  },
  { orderFields: ['highpassFrequency', 'id', 'insertSilence', 'lowpassFrequency', 'name', 'type'] },
);

interface SoundFilter {
  readonly personalIvrConfigurationId?: number;
}

/** The announcements of one voice menu. */
export const voiceMenuSoundScreen = entityScreen({
  entityName: 'PersonalIvrConfigurationSoundFile',
  iconCssClass: 'icon-sound',
  service: PersonalIvrConfigurationSoundFileClientService,
  fields: soundFields,
  details: {
    service: PersonalIvrConfigurationSoundFileDetailsClientService,
    fields: describeFields(PersonalIvrConfigurationSoundFileDetails, usualLists, {
      personalIvrConfigurationSoundFile: InlineNotNull(soundFields),
      mimeDocuments: files,
      soundFileId: LookupNull(SoundFile),
    }),
  },
  columns: [
    'name',
    'type',
    soundColumn,
    { field: 'soundFileId', onlyInTable: true, hideIfEmpty: true },
    { field: 'lastModifiedAt', onlyInTable: true },
  ],
  filter: {} as SoundFilter,
  request: (filter) => PersonalIvrConfigurationSoundFileRequest.of(filter),
  form: [
    {
      fields: [
        ...(['name', 'type'] as const).map((name) => `personalIvrConfigurationSoundFile.${name}` as const),
        'soundFileId',
        { field: 'mimeDocuments', inputs: { accept: 'audio/*' } },
      ],
    },
    {
      titleKey: 'soundFile.processing',
      fields: processingControls.map(({ field, inputs }) => ({
        field: `personalIvrConfigurationSoundFile.${field}` as const,
        inputs,
      })),
    },
  ],
  newInstance: (_, filter) =>
    PersonalIvrConfigurationSoundFileDetails.of({
      personalIvrConfigurationSoundFile: PersonalIvrConfigurationSoundFile.of(filter),
    }),
});

const templateLists = ['ApiDetailsRead', 'ApiDetailsWrite', 'ApiDetailsWriteTenant', 'ApiList'] as const;
const forForms = ['ApiDetailsRead', 'ApiDetailsWrite', 'ApiDetailsWriteTenant'] as const;

/** Programs that answer calls, with fields that each device fills in. */
export const scriptTemplateScreen = entityScreen({
  entityName: 'ScriptTemplate',
  iconCssClass: 'icon-note',
  service: ScriptTemplateClientService,
  fields: describeFields(
    ScriptTemplate,
    templateLists,
    {
      id: key,
      name: unique(StringNotNull(100), ...forForms, 'ApiList'),
      description: field(StringNull(300, { emptyAllowed: false }), ...forForms),
      companyId: unique(LookupNull(Company), 'ApiDetailsRead', 'ApiDetailsWriteTenant', 'ApiList'),
      customStringFields: field(List(InlineNull(customStringFieldDescriptionFields)), ...forForms),
      customSoundfileFields: field(List(InlineNull(customFieldDescriptionFields)), ...forForms),
      nameResolution: field(FieldTypes.BooleanNotNull, ...forForms),
      script: field(StringNull(0, { emptyAllowed: false }), ...forForms),
    },
    { orderFields: ['company.name', 'company.name,name', 'id', 'name'] },
  ),
  columns: ['name', { field: 'companyId', orderField: 'company.name,name' }],
  filter: {} as Omit<MenuFilter, 'personId'>,
  filterFields: [
    { name: 'tenantId', type: LookupNull(Tenant) },
    { name: 'companyId', type: LookupNull(Company), lookupFilter: ({ tenantId }) => ({ tenantId }) },
  ],
  request: (filter) => ScriptTemplateRequest.of(filter),
  form: [
    { fields: ['companyId', 'name', { field: 'description', multiline: true }, 'nameResolution'] },
    {
      titleKey: 'generic.customFields',
      fields: customFieldsOf('customStringFields', 'customSoundfileFields'),
    },
    { fields: [{ field: 'script', multiline: true, inputs: { monospaced: true, multilineRowCount: 30 } }] },
  ],
  newInstance: (_, { companyId }) => ScriptTemplate.of({ companyId }),
  ...namesCustomFields('customStringFields', 'customSoundfileFields'),
});
