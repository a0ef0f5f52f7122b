import { ConferenceRoomProfileClientService } from '#api/clients/entities';
import { Company, Tenant } from '#api/messages/contacts';
import { ConferenceRoomProfileRequest } from '#api/messages/device-administration';
import { ConferenceRoomProfile } from '#api/messages/devices';
import { ConferenceRoomProfileFieldList } from '#api/messages/field-lists';
import { SoundFile } from '#api/messages/sound-files';
import { entityScreen } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, field, key } from '#ui/forms/contract/fields';

const { BooleanNotNull, LookupNull } = FieldTypes;
const details = ['ApiDetails', 'ApiDetailsAll', 'ApiDetailsTenant'] as const;
const sound = field(LookupNull(SoundFile), ...details);

interface ProfileFilter {
  readonly tenantId?: number;
  readonly companyId?: number;
}

/** What several conference rooms have in common, above all what their guests hear. */
export const conferenceProfileScreen = entityScreen({
  entityName: 'ConferenceRoomProfile',
  iconCssClass: 'icon-conference-room',
  service: ConferenceRoomProfileClientService,
  fields: describeFields(
    ConferenceRoomProfile,
    ConferenceRoomProfileFieldList,
    {
      id: key,
      name: FieldTypes.StringNotNull(100),
      tenantId: field(LookupNull(Tenant), 'ApiDetailsAll', 'ApiListAll'),
      companyId: field(
        LookupNull(Company),
        ...(['ApiDetailsAll', 'ApiDetailsTenant', 'ApiListAll', 'ApiListTenant'] as const),
      ),
      userInterfaceLanguage: FieldTypes.StringNull(5, { contentType: 'Locale' }),
      defaultProfile: BooleanNotNull,
      videoAllowed: field(BooleanNotNull, ...details),
      maxMembers: FieldTypes.IntNotNull({ min: 0 }),
      waitMusicToggleDigit: field(FieldTypes.StringNull(2), ...details),
      recordNameSoundFileId: sound,
      recordNameSuccessSoundFileId: sound,
      nameHasJoinedPreSoundFileId: sound,
      nameHasJoinedPostSoundFileId: sound,
      nameHasLeftPreSoundFileId: sound,
      nameHasLeftPostSoundFileId: sound,
      enterSoundFileId: sound,
      enterSelfSoundFileId: sound,
      exitSoundFileId: sound,
      pinSoundFileId: sound,
      badPinSoundFileId: sound,
      maxMemberSoundFileId: sound,
      waitForModeratorSoundFileId: sound,
      waitForMemberSoundFileId: sound,
      waitMusicSoundFileId: sound,
    },
    { orderFields: ['company.name', 'defaultProfile', 'id', 'maxMembers', 'name', 'tenant.name'] },
  ),
  columns: ['name', 'companyId', 'tenantId', 'maxMembers', 'defaultProfile'],
  filter: {} as ProfileFilter,
  filterFields: [
    { name: 'tenantId', type: LookupNull(Tenant), right: 'ReadAllCompanys' },
    { name: 'companyId', type: LookupNull(Company), lookupFilter: ({ tenantId }) => ({ tenantId }) },
  ],
  request: (filter) => ConferenceRoomProfileRequest.of(filter),
  newInstance: (_, filter) => ConferenceRoomProfile.of(filter),
  form: [
    {
      tabKey: 'conferenceRoomProfile.tab.general',
      fields: [
        'name',
        'tenantId',
        { field: 'companyId', lookupFilter: (form) => ({ tenantId: form.current().tenantId }) },
        'userInterfaceLanguage',
        'defaultProfile',
        'videoAllowed',
        'maxMembers',
        {
          field: 'waitMusicToggleDigit',
          options: () => [...'0123456789*#'].map((value) => ({ value, label: value })),
        },
      ],
    },
    {
      titleKey: 'conferenceRoomProfile.names',
      tabKey: 'conferenceRoomProfile.tab.sounds',
      fields: [
        'recordNameSoundFileId',
        'recordNameSuccessSoundFileId',
        'nameHasJoinedPreSoundFileId',
        'nameHasJoinedPostSoundFileId',
        'nameHasLeftPreSoundFileId',
        'nameHasLeftPostSoundFileId',
      ],
    },
    {
      titleKey: 'conferenceRoomProfile.course',
      tabKey: 'conferenceRoomProfile.tab.sounds',
      fields: [
        'pinSoundFileId',
        'badPinSoundFileId',
        'maxMemberSoundFileId',
        'enterSelfSoundFileId',
        'enterSoundFileId',
        'exitSoundFileId',
        'waitForModeratorSoundFileId',
        'waitForMemberSoundFileId',
        'waitMusicSoundFileId',
      ],
    },
  ],
});
