import { AutoconfigDevice } from '#api/messages/autoconfig-devices';
import { Person } from '#api/messages/contacts';
import { DeviceDetails, DeviceRow } from '#api/messages/device-administration';
import {
  AnsweringMachine,
  BridgeDevice,
  ConferenceRoom,
  ConferenceRoomProfile,
  Device,
  DnsLookupType,
  Fax,
  ScriptDevice,
  ScriptDeviceNamedSoundfile,
  SipClient,
  SipClientHeaderSettings,
  SipClientHeaderSettingsType,
  SipPhone,
  TimedPin,
} from '#api/messages/devices';
import { Document } from '#api/messages/documents';
import { DeviceFieldList } from '#api/messages/field-lists';
import { Group, Location, Team } from '#api/messages/organisation';
import { OutgoingRoute, Route } from '#api/messages/routes';
import { SoundFile } from '#api/messages/sound-files';
import { PersonalIvrConfiguration, ScriptTemplate } from '#api/messages/voice-menus';
import { VoipDomain } from '#api/messages/voip-domains';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, field, key } from '#ui/forms/contract/fields';
import { timedDialplanFields } from '../shared/timed';

const { BooleanNotNull, IntNotNull, LookupNull, StringNull } = FieldTypes;

const readWrite = ['ApiRead', 'ApiReadAll', 'ApiWrite', 'ApiWriteAll'] as const;
const settings = ['ApiListSettings', ...readWrite] as const;
const listed = ['ApiListRead', ...settings] as const;
const readOnly = ['ApiRead', 'ApiReadAll'] as const;
const simpleConference = ['ApiReadAll', 'ApiReadConfSimple', 'ApiWriteAll', 'ApiWriteConfSimple'] as const;
const extendedConference = [
  'ApiReadAll',
  'ApiReadConfExtended',
  'ApiWriteAll',
  'ApiWriteConfExtended',
] as const;
const domain = ['ApiRead', 'ApiReadAll', 'ApiWriteAll', 'ApiWriteDomain'] as const;
const messages = ['ApiReadAll', 'ApiReadForwardMessages', 'ApiWriteAll', 'ApiWriteForwardMessages'] as const;
const voiceMenu = ['ApiReadAll', 'ApiReadPersonalIvr', 'ApiWriteAll', 'ApiWritePersonalIvr'] as const;
const advancedPhone = ['ApiRead', 'ApiReadAll', 'ApiWriteAdvancedSipPhone', 'ApiWriteAll'] as const;

const text = (maxLength = 0) => StringNull(maxLength, { emptyAllowed: false });
const flag = field(BooleanNotNull, ...readWrite);
const words = field(text(255), ...readWrite);
const msecs = field(IntNotNull({ min: 0 }), ...readWrite);

const deviceFields = describeFields(
  Device,
  DeviceFieldList,
  {
    id: key,
    name: field(text(100), ...listed),
    personId: field(LookupNull(Person), ...listed),
    locationId: field(LookupNull(Location), ...listed),
    accessGroupId: field(LookupNull(Group), ...listed, 'ApiWriteGroup'),
    teamsIds: field(FieldTypes.Set(LookupNull(Team)), ...settings),
    includeInGroupCall: field(BooleanNotNull, ...settings, 'ApiWriteGroupCall'),
    ringingDelayMsecs: msecs,
    timezone: field(StringNull(100, { contentType: 'TimeZone' }), ...readWrite),
    timedDialplans: field(FieldTypes.List(FieldTypes.InlineNotNull(timedDialplanFields)), ...readWrite),
  },
  {
    orderFields: [
      ...['accessGroup.name', 'id', 'includeInGroupCall', 'location.name', 'name'],
      ...['person.company.companyNumber', 'person.company.name', 'person.sortName', 'person.sortName2'],
      ...['sortName', 'sortName2'],
    ],
  },
);

const sipPhoneFields = describeFields(
  SipPhone,
  DeviceFieldList,
  {
    group: field(BooleanNotNull, ...listed),
    voipDomainId: field(FieldTypes.LookupNotNull(VoipDomain), ...domain),
    account: field(FieldTypes.StringNotNull(100), ...listed),
    password: words,
    lastPasswordChange: field(FieldTypes.DateTimeNull, ...readOnly),
    fromIdentity: words,
    signallingFormat: field(text(255), ...advancedPhone),
    allowedIpAddresses: field(text(4000), ...advancedPhone),
    numberOfMissedCallsUntilDnd: field(IntNotNull({ min: 0 }), ...readWrite),
    statusAfterMissedCalls: words,
    appDevice: flag,
    mobileAppDevice: flag,
    allowMultipleCalls: flag,
    allowOutboundCalls: flag,
    allowMusic: flag,
    allowMovedTemporarily: field(BooleanNotNull, ...advancedPhone),
    allowUnattendedRefer: field(BooleanNotNull, ...advancedPhone),
    allowMultipleRegistrations: field(BooleanNotNull, ...advancedPhone),
    allowOverrideDisplay: field(BooleanNotNull, ...advancedPhone),
    allowLdapAccess: flag,
    useAlertInfoHeader: field(BooleanNotNull, ...advancedPhone),
    overrideDnd: flag,
    updatePhoneDndState: flag,
    updatePhoneRedirectState: flag,
    countCallsAsMissed: flag,
    intercom: flag,
    showDevice: flag,
  },
  { base: deviceFields, orderFields: ['account'] },
);

const answeringMachineFields = describeFields(
  AnsweringMachine,
  DeviceFieldList,
  {
    group: flag,
    language: field(StringNull(5, { contentType: 'Locale', emptyAllowed: false }), ...readWrite),
    pin: field(text(8), ...readWrite),
    messageId: field(LookupNull(Document), ...readWrite, 'ApiWriteAnsweringMachineMessages'),
    messageSoundFileId: field(LookupNull(SoundFile), ...readWrite, 'ApiWriteAnsweringMachineMessages'),
    recordMessages: flag,
    minimumMessageLengthMsec: msecs,
    maximumMessageLengthMsec: msecs,
    sendMail: flag,
    email: field(StringNull(100, { contentType: 'Email', emptyAllowed: false }), ...readWrite),
    emailWithAttachment: flag,
    emailAttachmentFormat: field(text(10), ...readWrite),
    markAllMessagesRead: flag,
    deletePermanentlyFromVoiceMenu: flag,
    forwardMessagesToNumbers: field(text(400), ...messages),
    personalIvrConfigurationId: field(LookupNull(PersonalIvrConfiguration), ...voiceMenu),
    greetingSoundFile: field(text(), ...voiceMenu),
    answeringMachineMessage: field(text(), ...voiceMenu),
    callbackRequestConfirmation: field(text(), ...voiceMenu),
    digits: field(FieldTypes.Map(text(), text()), ...voiceMenu),
    digitTargets: field(FieldTypes.Map(text(), text()), ...voiceMenu),
  },
  { base: deviceFields },
);

const timedPinFields = describeFields(
  TimedPin,
  {},
  {
    pin: text(8),
    moderatorPin: text(8),
    startDate: FieldTypes.DateTimeNull,
    endDate: FieldTypes.DateTimeNull,
    comment: text(255),
  },
);

const conferenceRoomFields = describeFields(
  ConferenceRoom,
  DeviceFieldList,
  {
    group: flag,
    pinCollectSoundFileId: field(LookupNull(SoundFile), ...simpleConference),
    pin: field(text(8), ...readWrite),
    language: field(StringNull(5, { contentType: 'Locale', emptyAllowed: false }), ...readWrite),
    timedPins: field(FieldTypes.List(FieldTypes.InlineNull(timedPinFields)), ...readWrite),
    moderatorPin: field(text(8), ...extendedConference),
    conferenceRoomProfileId: field(
      LookupNull(ConferenceRoomProfile),
      ...(['ApiListRead', 'ApiListSettings', 'ApiRead', ...extendedConference] as const),
    ),
    askForName: field(BooleanNotNull, ...extendedConference),
    waitForModerator: field(BooleanNotNull, ...extendedConference),
  },
  { base: deviceFields, orderFields: ['askForName', 'waitForModerator'] },
);

const headerFields = describeFields(
  SipClientHeaderSettings,
  {},
  {
    headerName: text(),
    type: FieldTypes.EnumNull(SipClientHeaderSettingsType, 'SipClientHeaderSettingsType.'),
    displayFormat: text(),
    uriFormat: text(),
  },
);

const sipClientFields = describeFields(
  SipClient,
  DeviceFieldList,
  {
    account: field(text(100), ...listed),
    domain: field(text(255), ...listed),
    password: words,
    outboundProxies: field(text(4000), ...readWrite),
    dnsLookupType: field(FieldTypes.EnumNull(DnsLookupType, 'DnsLookupType.'), ...readWrite),
    localAddress: words,
    registerIntervalMsec: msecs,
    expiresMsec: msecs,
    retryDelayMsec: msecs,
    countryCode: field(text(10), ...readWrite),
    internationalPrefix: field(text(10), ...readWrite),
    useNationalNumbers: flag,
    onlyDigitNumbers: flag,
    displayInternalNumber: flag,
    allowOutboundCalls: flag,
    allowMusic: flag,
    allowOverrideDisplay: flag,
    useToNumber: flag,
    useToUriAsRequestUri: flag,
    neverSendNotFound: flag,
    sendPreferredInFrom: flag,
    sendAssertedIdentity: flag,
    assertedInTo: flag,
    overrideAsserted: words,
    supportsEarlyMedia: flag,
    openCallForEarlyMedia: flag,
    useOptionsKeepAlive: flag,
    overrideDomains: flag,
    overrideDnd: flag,
    checkAccount: flag,
    sourceRouteWarning: flag,
    sipClientHeaderSettings: field(FieldTypes.List(FieldTypes.InlineNotNull(headerFields)), ...readWrite),
    originalSipClientId: field(
      LookupNull(SipClient),
      ...(['ApiReadAll', 'ApiReadOrigSipClient', 'ApiWriteAll', 'ApiWriteOrigSipClient'] as const),
    ),
  },
  { base: deviceFields },
);

const faxFields = describeFields(
  Fax,
  DeviceFieldList,
  {
    group: field(BooleanNotNull, ...listed),
    headerLine: words,
    headerLineRight: field(text(100), ...readWrite),
    email: field(StringNull(100, { contentType: 'Email', emptyAllowed: false }), ...readWrite),
    resendIncomingFaxesTargets: field(text(400), ...readWrite),
    mailOnIncomingFaxSuccess: flag,
    mailOnIncomingFaxError: flag,
    mailOnIncomingPartialFax: flag,
    mailOnOutgoingFaxSuccess: flag,
    mailOnOutgoingFaxPermanentError: flag,
    mailOnOutgoingFaxTemporaryError: flag,
    outgoingFaxPdfReport: flag,
    deleteFaxAfterSendingEmail: flag,
  },
  { base: deviceFields },
);

const namedSoundLists = ['ApiDetailsRead', 'ApiWrite'] as const;
const namedSoundFields = describeFields(ScriptDeviceNamedSoundfile, namedSoundLists, {
  id: key,
  name: FieldTypes.StringNotNull(100),
  soundfileId: FieldTypes.LookupNotNull(SoundFile),
});

const scriptDeviceFields = describeFields(
  ScriptDevice,
  DeviceFieldList,
  {
    scriptTemplateId: field(LookupNull(ScriptTemplate), ...readWrite),
    script: field(StringNull(0, { multiline: true }), ...readWrite),
    nameResolution: flag,
    customStringFields: field(FieldTypes.Map(text(), text()), ...readWrite),
    customSoundfileFields: field(
      FieldTypes.Set(
        FieldTypes.InlineNotNull(namedSoundFields, {
          ApiRead: 'ApiDetailsRead',
          ApiReadAll: 'ApiDetailsRead',
          ApiWrite: 'ApiWrite',
          ApiWriteAll: 'ApiWrite',
        }),
      ),
      ...readWrite,
    ),
  },
  { base: deviceFields },
);

const bridgeDeviceFields = describeFields(
  BridgeDevice,
  DeviceFieldList,
  {
    voipDomainId: field(FieldTypes.LookupNotNull(VoipDomain), ...domain),
    targetNumber: field(text(100), ...listed),
    askForConnect: field(BooleanNotNull, ...settings),
    overrideDnd: field(BooleanNotNull, ...settings),
    targetAccountId: field(LookupNull(Device), ...listed),
  },
  {
    base: deviceFields,
    orderFields: [
      ...['targetAccount.sortName', 'targetAccount.sortName,targetNumber', 'targetAccount.sortName2'],
      ...['targetAccount.sortName2,targetNumber', 'targetNumber'],
    ],
  },
);

export const deviceClasses = [
  sipPhoneFields,
  answeringMachineFields,
  conferenceRoomFields,
  sipClientFields,
  faxFields,
  scriptDeviceFields,
  bridgeDeviceFields,
];

export const deviceRowFields = describeFields(
  DeviceRow,
  DeviceFieldList,
  {
    device: FieldTypes.InlineNotNull(deviceFields),
    routesIds: field(FieldTypes.Set(LookupNull(Route)), 'ApiListRead'),
    teamsIds: field(FieldTypes.Set(LookupNull(Team)), 'ApiListRead'),
  },
  { orderFields: deviceFields.orderFields },
);

export const deviceDetailsFields = describeFields(DeviceDetails, DeviceFieldList, {
  device: FieldTypes.InlineNotNull(deviceFields),
  routeIds: field(FieldTypes.List(LookupNull(Route)), ...readOnly),
  routeIdsViaTeams: field(FieldTypes.List(LookupNull(Route)), ...readOnly),
  answeringMachineRouteIds: field(FieldTypes.List(LookupNull(Route)), ...readOnly),
  autoconfigDeviceIds: field(FieldTypes.List(LookupNull(AutoconfigDevice)), ...readOnly),
  outgoingRouteId: field(LookupNull(OutgoingRoute), ...readOnly),
  subscriptionDisplayString: field(text(), ...readOnly),
});
