import { DeviceDetailsClientService, DeviceRowClientService } from '#api/clients/entities';
import { AutoconfigDevice } from '#api/messages/autoconfig-devices';
import { Company, Person } from '#api/messages/contacts';
import type { DaoUpdateRequest } from '#api/messages/data-access';
import {
  DeviceDetails,
  DeviceOnlineType,
  DeviceRequest,
  type DeviceRequestMode,
  type DeviceRow,
} from '#api/messages/device-administration';
import {
  AnsweringMachine,
  BridgeDevice,
  ConferenceRoom,
  Fax,
  ScriptDevice,
  SipClient,
  SipPhone,
} from '#api/messages/devices';
import { Group, Location } from '#api/messages/organisation';
import { DeviceConnectionStatus } from '#api/messages/phone-status';
import type { UserRight } from '#api/messages/roles';
import { entityScreen } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import type { FormState } from '#ui/forms/contract/form-state';
import { AttachmentEditComponent } from '#ui/forms/shared/attachment-edit';
import { needsName, needsPerson } from '../named';
import { neighbours } from '../neighbours';
import { timedDialplans, timeValidators } from '../shared/timed';
import { CustomFieldsComponent } from './custom-fields.component';
import { deviceActions, isEach } from './device-actions';
import { deviceClasses, deviceDetailsFields, deviceRowFields } from './device-fields';
import { DeviceStateComponent } from './device-state.component';
import { targetNeedsKey, VoiceMenuComponent } from './voice-menu.component';

interface DeviceFilter {
  readonly listType?: DeviceRequestMode;
  readonly deviceStatus?: readonly DeviceConnectionStatus[];
  readonly hasRoutes?: boolean;
  readonly onlineTypes?: readonly DeviceOnlineType[];
  readonly companyId?: number;
  readonly personId?: number;
  readonly locationId?: number;
  readonly peerHostPort?: string;
  readonly registrationSearchText?: string;
  readonly groupIds?: readonly number[];
  readonly autoconfigDeviceId?: number;
  /** The account for which an interconnection is being made. */
  readonly interconnectFor?: number;
}

type Form = FormState<DeviceDetails>;
const isSingle = (form: Form) => !form.multiselect();
/** Only of a saved phone does the server tell whether the app can have it. */
const mayBecomeAppPhone = (form: Form) => form.mode() === 'Create' && !form.objects()[0]?.enableAppAccounts;
const isChosen = (form: Form, path: string) => form.field(path).modified() && !!form.value(path);

const msecs = { duration: 'milliseconds', hideEmptyValue: 0 };
const seconds = { factor: 1000, unitKey: 'unit.seconds' };

function kind(value: DeviceRequestMode, name: string, iconCssClass: string, right?: UserRight) {
  const labelKey = `app.device.list.${name}`;
  return { value, labelKey, titleKey: labelKey, iconCssClass, right };
}

const kindOf = ({ device }: DeviceRow | DeviceDetails): string =>
  device instanceof SipClient && device.originalSipClientId > 0
    ? 'Interconnect'
    : (device?.getClassName() ?? 'Device');

/** Everything that the server can ring or send a call to. */
export const deviceScreen = entityScreen({
  entityName: 'Device',
  iconCssClass: 'icon-deskphone',
  neighbours,
  service: DeviceRowClientService,
  fields: deviceRowFields,
  details: {
    service: DeviceDetailsClientService,
    fields: deviceDetailsFields,
    subclasses: deviceClasses,
  },
  columns: [
    { field: 'device.name', orderField: 'sortName' },
    {
      field: 'device',
      labelKey: 'device.kind',
      value: kindOf,
      type: FieldTypes.EnumNull({}, 'entity.'),
      orderField: false,
      selfExplaining: true,
    },
    { field: 'device.personId', orderField: 'person.sortName' },
    { field: 'routesIds', orderField: false, onlyInTable: true },
    { field: 'device.locationId', onlyInTable: true },
  ],
  filter: {} as DeviceFilter,
  quickFilter: {
    name: 'listType',
    options: [
      { value: undefined, labelKey: 'generic.all' },
      kind('SipPhone', 'sipPhone', 'icon-deskphone'),
      kind('AnsweringMachine', 'answeringMachine', 'icon-voicemail'),
      kind('ConferenceRoom', 'conferenceRoom', 'icon-conference', 'AdminConferenceDevice'),
      kind('Fax', 'fax', 'icon-fax', 'AccessFax2Mail'),
      kind('SipClient', 'sipClient', 'icon-laptop', 'AdminSipClient'),
      kind('Interconnect', 'interconnect', 'icon-laptop', 'AdminSipClient'),
      kind('Bridge', 'bridgeDevice', 'icon-mobile', 'AdminBridgeDevice'),
      kind('ScriptDevice', 'scriptDevice', 'icon-dialplan', 'AdminScriptDevice'),
    ],
  },
  filterFields: [
    {
      name: 'deviceStatus',
      type: FieldTypes.Set(FieldTypes.EnumNotNull(DeviceConnectionStatus, 'DeviceConnectionStatus.')),
    },
    {
      name: 'hasRoutes',
      type: FieldTypes.BooleanNull,
      options: [
        { value: true, labelKey: 'generic.yes' },
        { value: false, labelKey: 'generic.no' },
      ],
    },
    {
      name: 'onlineTypes',
      type: FieldTypes.Set(FieldTypes.EnumNotNull(DeviceOnlineType, 'DeviceOnlineType.')),
    },
    { name: 'companyId', type: FieldTypes.LookupNull(Company), right: 'ReadAllCompanys' },
    {
      name: 'personId',
      type: FieldTypes.LookupNull(Person),
      lookupFilter: ({ companyId }) => ({ companyIds: companyId ? [companyId] : undefined }),
    },
    { name: 'groupIds', type: FieldTypes.Set(FieldTypes.LookupNull(Group)) },
    {
      name: 'locationId',
      type: FieldTypes.LookupNull(Location),
      lookupFilter: ({ companyId }) => ({ companyId }),
    },
    {
      name: 'autoconfigDeviceId',
      type: FieldTypes.LookupNull(AutoconfigDevice),
      right: 'AccessVoipAutoconfigDevicePage',
    },
    { name: 'peerHostPort', type: FieldTypes.StringNull() },
    { name: 'registrationSearchText', type: FieldTypes.StringNull() },
  ],
  request: ({ listType, ...same }) => Object.assign(new DeviceRequest(), same, { mode: listType ?? 'All' }),
  createNames: [
    'SipPhone',
    'AnsweringMachine',
    'ConferenceRoom',
    'Fax',
    'SipClient',
    'ScriptDevice',
    'BridgeDevice',
  ],
  form: [
    {
      tabKey: 'device.tab.general',
      fields: [
        DeviceStateComponent,
        'device.name',
        'device.personId',
        {
          field: 'device.group',
          visible: isEach(SipPhone, AnsweringMachine, ConferenceRoom, Fax),
        },
        'device.locationId',
        'device.accessGroupId',
        'device.teamsIds',
      ],
    },
    {
      tabKey: 'device.tab.general',
      visible: isEach(SipPhone),
      fields: [
        'device.voipDomainId',
        { field: 'device.account', labelDescriptionKey: 'device.account.app', visible: mayBecomeAppPhone },
        { field: 'device.account', visible: (form) => !mayBecomeAppPhone(form) },
        { field: 'device.password', password: true },
        { field: 'device.lastPasswordChange', disabled: () => true },
        'device.fromIdentity',
        { field: 'device.numberOfMissedCallsUntilDnd', inputs: { hideEmptyValue: 0 } },
        'device.statusAfterMissedCalls',
      ],
    },
    {
      tabKey: 'device.tab.general',
      visible: isEach(SipClient),
      fields: [
        { field: 'device.originalSipClientId', lookupFilter: () => ({ listType: 'SipClient' }) },
        'device.account',
        'device.domain',
        { field: 'device.password', password: true },
        { field: 'device.outboundProxies', multiline: true },
        'device.dnsLookupType',
        { field: 'device.localAddress', visible: isSingle, options: localAddresses },
        { field: 'device.registerIntervalMsec', inputs: seconds },
        { field: 'device.expiresMsec', inputs: seconds },
        { field: 'device.retryDelayMsec', inputs: seconds },
      ],
    },
    {
      tabKey: 'device.tab.general',
      visible: isEach(BridgeDevice),
      fields: [
        'device.voipDomainId',
        'device.targetNumber',
        'device.targetAccountId',
        'device.askForConnect',
        'device.overrideDnd',
      ],
    },
    {
      tabKey: 'device.tab.general',
      visible: isEach(AnsweringMachine),
      fields: [
        'device.language',
        'device.pin',
        {
          field: 'device.messageId',
          component: AttachmentEditComponent,
          inputs: { accept: 'audio/*', hideSearchContainer: true, singleAttachment: true },
          visible: (form) => isSingle(form) && !isChosen(form, 'device.messageSoundFileId'),
        },
        {
          field: 'device.messageSoundFileId',
          visible: (form) =>
            form.modify() ? !isChosen(form, 'device.messageId') : !form.value('device.messageId'),
        },
        'device.recordMessages',
        { field: 'device.minimumMessageLengthMsec', inputs: seconds },
        { field: 'device.maximumMessageLengthMsec', inputs: seconds },
        'device.forwardMessagesToNumbers',
      ],
    },
    {
      titleKey: 'device.mails',
      tabKey: 'device.tab.general',
      visible: isEach(AnsweringMachine),
      fields: [
        'device.sendMail',
        'device.email',
        'device.emailWithAttachment',
        // Only the server knows which formats there are.
        { field: 'device.emailAttachmentFormat', disabled: () => true },
        'device.markAllMessagesRead',
        'device.deletePermanentlyFromVoiceMenu',
      ],
    },
    {
      tabKey: 'device.tab.general',
      visible: isEach(ConferenceRoom),
      fields: [
        'device.language',
        'device.pin',
        'device.moderatorPin',
        'device.timedPins',
        'device.pinCollectSoundFileId',
        'device.conferenceRoomProfileId',
        'device.askForName',
        'device.waitForModerator',
      ],
    },
    {
      tabKey: 'device.tab.general',
      visible: isEach(Fax),
      fields: [
        'device.headerLine',
        'device.headerLineRight',
        'device.email',
        'device.resendIncomingFaxesTargets',
      ],
    },
    {
      titleKey: 'device.mails',
      tabKey: 'device.tab.general',
      visible: isEach(Fax),
      fields: [
        'device.mailOnIncomingFaxSuccess',
        'device.mailOnIncomingFaxError',
        'device.mailOnIncomingPartialFax',
        'device.mailOnOutgoingFaxSuccess',
        'device.mailOnOutgoingFaxPermanentError',
        'device.mailOnOutgoingFaxTemporaryError',
        'device.outgoingFaxPdfReport',
        'device.deleteFaxAfterSendingEmail',
      ],
    },
    {
      tabKey: 'device.tab.general',
      visible: isEach(ScriptDevice),
      fields: [
        'device.nameResolution',
        'device.scriptTemplateId',
        {
          field: 'device.script',
          visible: (form) => isSingle(form) && !form.value('device.scriptTemplateId'),
        },
        CustomFieldsComponent,
      ],
    },
    {
      titleKey: 'device.usedBy',
      tabKey: 'device.tab.general',
      visible: (form) => form.showsOne(),
      fields: [
        ...(['routeIds', 'routeIdsViaTeams', 'answeringMachineRouteIds', 'outgoingRouteId'] as const),
        ...(['autoconfigDeviceIds', 'subscriptionDisplayString'] as const),
      ],
    },
    {
      tabKey: 'device.tab.voiceMenu',
      visible: (form) =>
        isSingle(form) &&
        isEach(AnsweringMachine)(form) &&
        form.field('device.personalIvrConfigurationId').visible(),
      fields: [VoiceMenuComponent],
    },
    {
      tabKey: 'device.tab.calls',
      visible: isEach(SipPhone, SipClient, BridgeDevice),
      fields: [
        { field: 'device.ringingDelayMsecs', inputs: msecs },
        'device.includeInGroupCall',
        'device.allowOutboundCalls',
        'device.allowMultipleCalls',
        'device.allowMusic',
        'device.countCallsAsMissed',
        { field: 'device.overrideDnd', visible: isEach(SipPhone, SipClient) },
        'device.intercom',
        'device.showDevice',
        timedDialplans('device.timedDialplans'),
        'device.timezone',
      ],
    },
    {
      tabKey: 'device.tab.expert',
      visible: isEach(SipPhone),
      fields: [
        {
          field: 'device.appDevice',
          visible: (form) => form.objects().every(({ enableAppAccounts }) => enableAppAccounts),
        },
        {
          field: 'device.mobileAppDevice',
          visible: (form) => form.objects().every(({ enableMobileAppAccounts }) => enableMobileAppAccounts),
        },
        'device.signallingFormat',
        { field: 'device.allowedIpAddresses', multiline: true },
        'device.allowMultipleRegistrations',
        'device.allowMovedTemporarily',
        'device.allowUnattendedRefer',
        'device.allowOverrideDisplay',
        'device.allowLdapAccess',
        'device.useAlertInfoHeader',
        'device.updatePhoneDndState',
        'device.updatePhoneRedirectState',
      ],
    },
    {
      tabKey: 'device.tab.expert',
      visible: isEach(SipClient),
      fields: [
        'device.countryCode',
        'device.internationalPrefix',
        'device.useNationalNumbers',
        'device.onlyDigitNumbers',
        'device.displayInternalNumber',
        'device.allowOverrideDisplay',
        'device.useToNumber',
        'device.useToUriAsRequestUri',
        'device.neverSendNotFound',
        'device.sendPreferredInFrom',
        'device.sendAssertedIdentity',
        'device.assertedInTo',
        'device.overrideAsserted',
        'device.supportsEarlyMedia',
        'device.openCallForEarlyMedia',
        'device.useOptionsKeepAlive',
        'device.overrideDomains',
        'device.checkAccount',
        'device.sourceRouteWarning',
        'device.sipClientHeaderSettings',
      ],
    },
  ],
  customValidatorByFieldName: {
    ...timeValidators('device.timedDialplans'),
    'device.digitTargets': targetNeedsKey,
    'device.name': needsName,
    'device.personId': needsPerson,
  },
  newInstance: (_, { interconnectFor: originalSipClientId }) =>
    originalSipClientId ? DeviceDetails.of({ device: SipClient.of({ originalSipClientId }) }) : undefined,
  kindOf: (details) => `entity.${kindOf(details)}`,
  onBeforeUpdateSend: replaceGreeting,
  copied: {
    'device.account': false,
    'device.messageId': false,
    'device.customStringFields': true,
    'device.customSoundfileFields': true,
    'device.personalIvrConfigurationId': true,
    'device.greetingSoundFile': true,
    'device.answeringMachineMessage': true,
    'device.callbackRequestConfirmation': true,
    'device.digits': true,
    'device.digitTargets': true,
  },
  actions: deviceActions,
});

/** A recording of the owner's own goes before an announcement, so whoever chooses one takes the other away. */
function replaceGreeting({ updateData, updateFields = [] }: DaoUpdateRequest, form: Form): void {
  const [recording, announcement] = ['device.messageId', 'device.messageSoundFileId'] as const;
  const { device } = updateData as unknown as DeviceDetails;
  if (!(device instanceof AnsweringMachine)) return;
  if (isChosen(form, announcement)) {
    device.messageId = 0;
    updateFields.push(recording);
  } else if (isChosen(form, recording)) {
    device.messageSoundFileId = 0;
    updateFields.push(announcement);
  }
}

/** Those of the server; one that it has lost is still shown. */
function localAddresses(form: Form) {
  if (form.mode() === 'Create') return [];
  const { device, sipListenAddresses = [] } = form.objects()[0] ?? {};
  const present = device instanceof SipClient ? device.localAddress : undefined;
  const offered = sipListenAddresses.map((value) => ({ value, label: value }));
  if (sipListenAddresses.includes(present ?? '')) return offered;
  return [...offered, { value: present, label: `${present?.trim() ?? ''} (invalid)`.trim() }];
}
