/**
 * Everything that the server can ring or send a call to: phones, voice mail, conference rooms, faxes,
 * scripts.
 */
import {
  bool,
  date,
  entities,
  enumeration,
  family,
  int32,
  int64,
  list,
  type MemberOf,
  Message,
  map,
  OptionalInt64,
  one,
  Text,
  text,
  unordered,
} from '../codec/fields';
import { TimedDialplan } from './callbacks';

export type SipClientHeaderSettingsType = MemberOf<typeof SipClientHeaderSettingsType>;
export const SipClientHeaderSettingsType = enumeration('SipClientHeaderSettingsType', [
  'Always',
  'Anonymous',
  'NotAnonymous',
]);

export type DnsLookupType = MemberOf<typeof DnsLookupType>;
export const DnsLookupType = enumeration('DnsLookupType', ['Default', 'A', 'SRV', 'NAPTR']);

/** What all devices have in common; their class tells the kinds apart. */
export class Device extends Message {
  static override className = 'Device';

  id = int64('id', 9);
  /** Whose device it is; a shared one has nobody. */
  personId = int64('pid', 10);
  name = text('na', 11, '');
  locationId = int64('loc', 12);
  /** Rings too when its group or team is called. */
  includeInGroupCall = bool('gc', 13, true);
  ringingDelayMsecs = int64('rd', 14);
  accessGroupId = int64('ag', 15);
  sortName = text('sn', 16);
  sortName2 = text('sn2', 17);
  teamsIds = unordered(OptionalInt64, 'ts', 18);
  /** What the phone said about itself when it registered. */
  deviceCapabilities = list(SipDeviceCapabilities, 'dc', 19);
  timedDialplans = list(TimedDialplan, 'td', 20);
  timezone = text('tz', 21);
}

/** A number outside that rings like a phone, such as somebody's mobile. */
export class BridgeDevice extends Device {
  static override className = 'BridgeDevice';
  static override wireOrder = [3, 5, 6, 4, 2];

  voipDomainId = int64('voipDomainId', 2);
  targetNumber = text('targetNumber', 3);
  /** Whoever answers there is asked before the call is put through. */
  askForConnect = bool('askForConnect', 4, true);
  overrideDnd = bool('overrideDnd', 5);
  /** Rings this device in place of a number. */
  targetAccountId = int64('targetAccountId', 6);
}

export class ConferenceRoom extends Device {
  static override className = 'ConferenceRoom';

  group = bool('group', 2);
  pinCollectSoundFileId = int64('pinCollectSoundFileId', 3);
  pin = text('pin', 4);
  language = text('language', 5);
  /** Let people in for a while, beside the lasting PIN. */
  timedPins = list(TimedPin, 'timedPins', 6);
  moderatorPin = text('moderatorPin', 7);
  conferenceRoomProfileId = int64('conferenceRoomProfileId', 8);
  askForName = bool('askForName', 9);
  waitForModerator = bool('waitForModerator', 10);
}

/** Answers calls with a program. */
export class ScriptDevice extends Device {
  static override className = 'ScriptDevice';
  static override wireOrder = [5, 6, 3, 4, 2];

  script = text('script', 2);
  /** The template names the fields; their values stand here, texts and sounds apart. */
  scriptTemplateId = int64('scriptTemplateId', 3);
  customStringFields = map(Text, 'customStringFields', 4);
  customSoundfileFields = unordered(ScriptDeviceNamedSoundfile, 'customSoundfileFields', 5);
  nameResolution = bool('nameResolution', 6);
}

export class Fax extends Device {
  static override className = 'Fax';

  group = bool('group', 2);
  headerLine = text('headerLine', 3);
  headerLineRight = text('headerLineRight', 4);
  email = text('email', 5);
  /** Numbers to which incoming faxes are sent on. */
  resendIncomingFaxesTargets = text('resendIncomingFaxesTargets', 6);
  mailOnIncomingFaxSuccess = bool('mailOnIncomingFaxSuccess', 7, true);
  mailOnIncomingFaxError = bool('mailOnIncomingFaxError', 8, true);
  mailOnOutgoingFaxSuccess = bool('mailOnOutgoingFaxSuccess', 9, true);
  mailOnOutgoingFaxPermanentError = bool('mailOnOutgoingFaxPermanentError', 10, true);
  mailOnOutgoingFaxTemporaryError = bool('mailOnOutgoingFaxTemporaryError', 11, true);
  mailOnIncomingPartialFax = bool('mailOnIncomingPartialFax', 12, true);
  outgoingFaxPdfReport = bool('outgoingFaxPdfReport', 13, true);
  deleteFaxAfterSendingEmail = bool('deleteFaxAfterSendingEmail', 14);
}

/** Voice mail, with the menu that callers hear. */
export class AnsweringMachine extends Device {
  static override className = 'AnsweringMachine';

  group = bool('group', 2);
  messageId = int64('messageId', 3);
  messageSoundFileId = int64('messageSoundFileId', 4);
  minimumMessageLengthMsec = int64('minimumMessageLengthMsec', 5, 1000);
  maximumMessageLengthMsec = int64('maximumMessageLengthMsec', 6, 300000);
  sendMail = bool('sendMail', 7, true);
  lastModifiedAt = date('lma', 8);
  markAllMessagesRead = bool('markAllMessagesRead', 9);
  deletePermanentlyFromVoiceMenu = bool('deletePermanentlyFromVoiceMenu', 10);
  recordMessages = bool('recordMessages', 11, true);
  email = text('email', 12);
  emailWithAttachment = bool('emailWithAttachment', 13, true);
  emailAttachmentFormat = text('emailAttachmentFormat', 14);
  pin = text('pin', 15);
  language = text('language', 16);
  greetingSoundFile = text('greetingSoundFile', 17);
  answeringMachineMessage = text('answeringMachineMessage', 18);
  callbackRequestConfirmation = text('callbackRequestConfirmation', 19);
  forwardMessagesToNumbers = text('forwardMessagesToNumbers', 20);
  personalIvrConfigurationId = int64('personalIvrConfigurationId', 21);
  /** By the key that the caller presses. */
  digits = map(Text, 'digits', 22);
  digitTargets = map(Text, 'digitTargets', 23);
}

/** An account with which a desk phone or an app registers. */
export class SipPhone extends Device {
  static override className = 'SipPhone';

  group = bool('gr', 2);
  voipDomainId = int64('vp', 3);
  account = text('ac', 4);
  password = text('pa', 5);
  numberOfMissedCallsUntilDnd = int32('nmc', 6);
  statusAfterMissedCalls = text('stmc', 7);
  lastPasswordChange = date('lpc', 8);
  allowMultipleCalls = bool('amc', 9, true);
  allowMusic = bool('am', 10, true);
  allowMovedTemporarily = bool('amt', 11, true);
  allowUnattendedRefer = bool('aur', 12, true);
  allowOutboundCalls = bool('aoc', 13, true);
  overrideDnd = bool('od', 14);
  signallingFormat = text('sf', 15, '$Name');
  useAlertInfoHeader = bool('uaih', 16);
  allowedIpAddresses = text('aia', 17);
  allowMultipleRegistrations = bool('amr', 18);
  updatePhoneDndState = bool('upds', 19);
  updatePhoneRedirectState = bool('uprs', 20);
  allowLdapAccess = bool('ala', 21);
  countCallsAsMissed = bool('ccas', 22, true);
  intercom = bool('in', 23);
  fromIdentity = text('fi', 24);
  allowOverrideDisplay = bool('aod', 25);
  showDevice = bool('sd', 26, true);
  appDevice = bool('apd', 27);
  mobileAppDevice = bool('mad', 28);
}

/** An account with which this server registers at another one, like a phone. */
export class SipClient extends Device {
  static override className = 'SipClient';
  static override wireOrder = [
    34, 5, 9, 28, 13, 4, 6, 30, 11, 23, 16, 24, 18, 7, 33, 17, 25, 14, 19, 32, 27, 31, 10, 21, 22, 3, 8, 29,
    12, 15, 2, 26, 20,
  ];

  account = text('account', 2);
  domain = text('domain', 3);
  password = text('password', 4);
  registerIntervalMsec = int64('registerIntervalMsec', 5);
  expiresMsec = int64('expiresMsec', 6);
  retryDelayMsec = int64('retryDelayMsec', 7);
  outboundProxies = text('outboundProxies', 8);
  dnsLookupType = one(DnsLookupType, 'dnsLookupType', 9);
  localAddress = text('localAddress', 10);
  allowMusic = bool('allowMusic', 11);
  useToNumber = bool('useToNumber', 12);
  neverSendNotFound = bool('neverSendNotFound', 13);
  sendPreferredInFrom = bool('sendPreferredInFrom', 14);
  sendAssertedIdentity = bool('sendAssertedIdentity', 15);
  assertedInTo = bool('assertedInTo', 16);
  supportsEarlyMedia = bool('supportsEarlyMedia', 17);
  useOptionsKeepAlive = bool('useOptionsKeepAlive', 18);
  overrideDomains = bool('overrideDomains', 19);
  useToUriAsRequestUri = bool('useToUriAsRequestUri', 20);
  internationalPrefix = text('internationalPrefix', 21);
  useNationalNumbers = bool('useNationalNumbers', 22);
  countryCode = text('countryCode', 23);
  openCallForEarlyMedia = bool('openCallForEarlyMedia', 24);
  allowOutboundCalls = bool('allowOutboundCalls', 25);
  overrideAsserted = text('overrideAsserted', 26);
  sipClientHeaderSettings = list(SipClientHeaderSettings, 'sipClientHeaderSettings', 27);
  onlyDigitNumbers = bool('onlyDigitNumbers', 28);
  displayInternalNumber = bool('displayInternalNumber', 29);
  allowOverrideDisplay = bool('allowOverrideDisplay', 30);
  checkAccount = bool('checkAccount', 31);
  sourceRouteWarning = bool('sourceRouteWarning', 32);
  /** Above 0, the account connects two servers, and is shown as an interconnection. */
  originalSipClientId = int64('osc', 33);
  overrideDnd = bool('od', 34);
}

/** One thing that a phone can do. */
export class SipDeviceCapabilities extends Message {
  static override className = 'SipDeviceCapabilities';
  static override wireOrder = [3, 2];

  key = text('key', 2);
  value = text('value', 3);
}

export class TimedPin extends Message {
  static override className = 'TimedPin';
  static override wireOrder = [5, 4, 3, 7, 6, 2];

  startDate = date('startDate', 2);
  endDate = date('endDate', 3);
  pin = text('pin', 4);
  moderatorPin = text('moderatorPin', 5);
  comment = text('comment', 6);
  fullDisplay = text('fullDisplay', 7);
}

/** The sound that was chosen for one field of the template. */
export class ScriptDeviceNamedSoundfile extends Message {
  static override className = 'ScriptDeviceNamedSoundfile';
  static override wireOrder = [5, 3, 2, 4];

  id = int64('id', 2);
  /** The name of the field. */
  name = text('name', 3);
  scriptDeviceId = int64('scriptDeviceId', 4);
  soundfileId = int64('soundfileId', 5);
}

/** How one header of outgoing calls is filled. */
export class SipClientHeaderSettings extends Message {
  static override className = 'SipClientHeaderSettings';
  static override wireOrder = [3, 2, 4, 5];

  displayFormat = text('displayFormat', 2);
  headerName = text('headerName', 3);
  type = one(SipClientHeaderSettingsType, 'type', 4);
  uriFormat = text('uriFormat', 5);
}

/** What several conference rooms have in common, above all their announcements. */
export class ConferenceRoomProfile extends Message {
  static override className = 'ConferenceRoomProfile';

  id = int64('id', 2);
  name = text('nm', 3);
  userInterfaceLanguage = text('uil', 4);
  defaultProfile = bool('dp', 5, true);
  tenantId = int64('te', 6);
  companyId = int64('co', 7);
  maxMembers = int32('mm', 8, 10);
  waitMusicToggleDigit = text('wd', 9);
  recordNameSoundFileId = int64('rnsf', 10);
  recordNameSuccessSoundFileId = int64('rnssf', 11);
  nameHasJoinedPreSoundFileId = int64('nhjpresf', 12);
  nameHasJoinedPostSoundFileId = int64('nhjpostsf', 13);
  nameHasLeftPreSoundFileId = int64('nhlpresf', 14);
  nameHasLeftPostSoundFileId = int64('nhlpostsf', 15);
  exitSoundFileId = int64('xsf', 16);
  enterSoundFileId = int64('esf', 17);
  pinSoundFileId = int64('psf', 18);
  badPinSoundFileId = int64('bpsf', 19);
  maxMemberSoundFileId = int64('mmsf', 20);
  waitForModeratorSoundFileId = int64('wfmodsf', 21);
  waitForMemberSoundFileId = int64('wfmemsf', 22);
  waitMusicSoundFileId = int64('wmsf', 23);
  enterSelfSoundFileId = int64('essf', 24);
  videoAllowed = bool('va', 25, true);
}

family(Device, {
  2: BridgeDevice,
  3: ConferenceRoom,
  4: ScriptDevice,
  5: Fax,
  6: AnsweringMachine,
  7: SipPhone,
  8: SipClient,
});

entities({ 205: Device, 206: ConferenceRoomProfile });
