import { OutgoingFaxMessageClientService } from '#api/clients/entities';
import type { VoipCallPersonalDirectionType } from '#api/messages/call-history';
import { Company, OutgoingFaxAttachment, Person } from '#api/messages/contacts';
import { Fax } from '#api/messages/devices';
import {
  OutgoingFaxMessage,
  OutgoingFaxMessageActionRequest,
  OutgoingFaxMessageListType,
  OutgoingFaxMessageRequest,
} from '#api/messages/outgoing-faxes';
import { sendFaxApp } from '#features/timeline/contract/apps';
import { type EntityAction, entityScreen } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, field, key, usualLists } from '#ui/forms/contract/fields';
import { failuresIn } from './failures';

const { BooleanNotNull, LookupNotNull } = FieldTypes;

const attachmentFields = describeFields(OutgoingFaxAttachment, {}, { id: key });

interface FaxFilter {
  readonly directionType?: VoipCallPersonalDirectionType;
  readonly listType?: OutgoingFaxMessageListType;
}

function action(
  name: 'resend' | 'stop' | 'resendReport',
  isPossible: (fax: OutgoingFaxMessage) => boolean,
): EntityAction<OutgoingFaxMessage> {
  return {
    labelKey: `outgoingFaxMessage.action.${name}`,
    visible: (form) => form.objects().every(isPossible),
    async run(api, ids) {
      const request = OutgoingFaxMessageActionRequest.of({ [name]: ids.map(Number) });
      return failuresIn((await new OutgoingFaxMessageClientService(api).performActions(request))[name]);
    },
  };
}

/** The faxes that people have sent, and what became of them. */
export const faxScreen = entityScreen({
  entityName: 'OutgoingFaxMessage',
  iconCssClass: 'icon-fax',
  service: OutgoingFaxMessageClientService,
  fields: describeFields(
    OutgoingFaxMessage,
    usualLists,
    {
      id: key,
      companyId: field(LookupNotNull(Company), 'ApiDetails'),
      personId: field(LookupNotNull(Person), 'ApiDetails'),
      faxId: LookupNotNull(Fax),
      date: FieldTypes.DateTimeNotNull,
      sentOn: FieldTypes.DateTimeNull,
      readyToSend: field(BooleanNotNull, 'ApiDetails'),
      processed: BooleanNotNull,
      error: BooleanNotNull,
      errorKey: FieldTypes.StringNull(128),
      errorMsg: FieldTypes.StringNull(4000),
      targetNumber: FieldTypes.StringNotNull(100, { contentType: 'Tel' }),
      sending: BooleanNotNull,
      stopped: BooleanNotNull,
      trycount: FieldTypes.IntNotNull(),
      attachments: FieldTypes.Set(FieldTypes.InlineNotNull(attachmentFields)),
      precedingMessageId: FieldTypes.LookupNull(OutgoingFaxMessage),
    },
    {
      orderFields: [
        ...['company.tenant.name', 'date', 'error', 'error,errorMsg,date', 'errorMsg', 'errorMsg,date'],
        ...['fax.name', 'id', 'processed', 'processed,error,errorMsg,sentOn', 'processed,sentOn'],
        ...['readyToSend', 'readyToSend,date', 'sentOn', 'targetNumber', 'trycount'],
      ],
    },
  ),
  columns: [
    {
      field: 'processed',
      labelKey: 'outgoingFaxMessage.state',
      value: stateOf,
      type: FieldTypes.EnumNull({}, 'OutgoingFaxMessageListType.'),
      orderField: 'processed,error,errorMsg,sentOn',
    },
    'targetNumber',
    'date',
    { field: 'sentOn', onlyInTable: true },
    'faxId',
    { field: 'trycount', onlyInTable: true },
    { field: 'errorMsg', onlyInTable: true },
    { field: 'precedingMessageId', orderField: false, onlyInTable: true, hideIfEmpty: true },
  ],
  singleSelection: true,
  filter: { directionType: 'Mine' } as FaxFilter,
  quickFilter: {
    name: 'listType',
    options: [
      { value: undefined, labelKey: 'generic.all' },
      ...(['Error', 'Sending', 'Success', 'Warn', 'Unprocessed'] as const).map((value) => ({
        value,
        labelKey: `OutgoingFaxMessageListType.${value}`,
      })),
    ],
  },
  filterFields: [
    {
      name: 'directionType',
      type: FieldTypes.StringNotNull(),
      options: [
        { value: 'All', labelKey: 'generic.all', right: 'ReadTenantVoipDevices' },
        { value: 'Company', labelKey: 'field.companyId', right: 'ReadCompanyVoipDevices' },
        { value: 'Groups', labelKey: 'outgoingFaxMessage.groups', right: 'ReadGroupVoipDevices' },
        { value: 'Mine', labelKey: 'outgoingFaxMessage.mine' },
      ],
    },
  ],
  // A fax of others opens as well, though the list begins with one's own.
  request: (filter, forForm) => OutgoingFaxMessageRequest.of(forForm ? {} : filter),
  createWith: sendFaxApp,
  titleOf: ({ targetNumber }) => targetNumber,
  form: [
    { fields: ['targetNumber', 'attachments', 'date', 'readyToSend', 'companyId', 'personId', 'faxId'] },
    {
      fields: [
        { field: 'sentOn', disabled: () => true },
        { field: 'processed', disabled: () => true },
        { field: 'error', disabled: () => true },
        { field: 'errorMsg', disabled: () => true },
        { field: 'sending', disabled: () => true },
        { field: 'stopped', disabled: () => true },
        { field: 'trycount', disabled: () => true },
        { field: 'precedingMessageId', disabled: () => true },
      ],
    },
  ],
  actions: [
    action('resend', ({ processed, stopped }) => processed || stopped),
    action('stop', ({ processed, stopped }) => !processed && !stopped),
    action('resendReport', ({ processed }) => processed),
  ],
});

function stateOf({ error, errorMsg, processed, sending }: OutgoingFaxMessage): OutgoingFaxMessageListType {
  if (error) return 'Error';
  if (processed) return errorMsg ? 'Warn' : 'Success';
  return sending ? 'Sending' : 'Unprocessed';
}
