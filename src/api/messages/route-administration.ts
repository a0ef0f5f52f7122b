/**
 * Lines, voice menus, sounds and faxes in the administration: rows of lists, details of forms, filters and
 * actions.
 */
import {
  bool,
  contents,
  date,
  entities,
  enumeration,
  Int64,
  id,
  int32,
  int64,
  list,
  type MemberOf,
  Message,
  map,
  mapByNumber,
  OptionalInt64,
  one,
  optionalDouble,
  optionalInt32,
  optionalInt64,
  Text,
  text,
  unordered,
} from '../codec/fields';
import { VoipCallPersonalDirectionType } from './call-history';
import { Route } from './routes';
import { User } from './users';

export type OutgoingFaxMessageListType = MemberOf<typeof OutgoingFaxMessageListType>;
export const OutgoingFaxMessageListType = enumeration('OutgoingFaxMessageListType', [
  'Error',
  'Warn',
  'Success',
  'Unprocessed',
  'Sending',
]);

/** Where a sound plays in the voice menu of a person: before or after the choice of a key, for example. */
export type PersonalIvrConfigurationType = MemberOf<typeof PersonalIvrConfigurationType>;
export const PersonalIvrConfigurationType = enumeration('PersonalIvrConfigurationType', [
  'Greeting',
  'AnsweringMachineMessage',
  'PreDigitStar',
  'PreDigitHash',
  'PreDigit0',
  'PreDigit1',
  'PreDigit2',
  'PreDigit3',
  'PreDigit4',
  'PreDigit5',
  'PreDigit6',
  'PreDigit7',
  'PreDigit8',
  'PreDigit9',
  'PostDigitStar',
  'PostDigitHash',
  'PostDigit0',
  'PostDigit1',
  'PostDigit2',
  'PostDigit3',
  'PostDigit4',
  'PostDigit5',
  'PostDigit6',
  'PostDigit7',
  'PostDigit8',
  'PostDigit9',
  'DigitTargetNumber',
  'DigitTargetAnsweringMachine',
  'DigitTargetCallbackRequest',
  'CallbackRequestConfirmation',
]);

/** What happens to a phone number of the people whose lines these are. */
export type RouteActionUpdatePersonNumberType = MemberOf<typeof RouteActionUpdatePersonNumberType>;
export const RouteActionUpdatePersonNumberType = enumeration('RouteActionUpdatePersonNumberType', [
  'None',
  'Set',
  'Clear',
]);

/** Does one of two things to several lines at once. */
export class RouteActionRequest extends Message {
  static override className = 'RouteActionRequest';
  static override wireOrder = [4, 3, 2];

  routeIds = unordered(Int64, 'routeIds', 2);
  updatePersonNumbers = one(RouteActionUpdatePersonNumbers, 'updatePersonNumbers', 3);
  createAutoConfigDevices = one(RouteActionCreateAutoConfigDevices, 'createAutoConfigDevices', 4);
}

/** Gives people the numbers of their lines. */
export class RouteActionUpdatePersonNumbers extends Message {
  static override className = 'RouteActionUpdatePersonNumbers';
  static override wireOrder = [3, 4, 5, 2];

  phone1 = one(RouteActionUpdatePersonNumberType, 'phone1', 2);
  phone2 = one(RouteActionUpdatePersonNumberType, 'phone2', 3);
  phone3 = one(RouteActionUpdatePersonNumberType, 'phone3', 4);
  internalNumber = bool('internalNumber', 5);
}

export class RouteActionCreateAutoConfigDevices extends Message {
  static override className = 'RouteActionCreateAutoConfigDevices';
  static override wireOrder = [3, 2, 4, 5];

  autoconfigDeviceTemplateId = int64('autoconfigDeviceTemplateId', 2);
  deviceType = text('deviceType', 3);
  label = text('label', 4);
  hotdeskingId = text('hotdeskingId', 5);
}

export class RouteActionResponse extends Message {
  static override className = 'RouteActionResponse';

  /** The reason of a failure by line, a translation key or plain text; blank is a success. */
  routeIds = mapByNumber(Text, 'routeIds', 2);
}

export class RouteRow extends Message {
  static override className = 'RouteRow';

  route = one(Route, 'route', 2);
  formattedNumbers = list(Text, 'formattedNumbers', 3);
  pcapTraceAllowed = bool('pcapTraceAllowed', 4);
  callRecordingAllowed = bool('callRecordingAllowed', 5);
  dialplanId = int64('dialplanId', 6);
  myRoute = bool('myRoute', 7);
  user = one(User, 'user', 8);
  serializedId = id('serializedId', 9);

  get id() {
    return this.serializedId;
  }
}

export class RouteDetails extends Message {
  static override className = 'RouteDetails';

  route = one(Route, 'ro', 2);
  addSipPhoneForAutoconfigDeviceIds = list(OptionalInt64, 'asIds', 3);
  callRecordingAllowed = bool('cra', 4);
  myRoute = bool('mr', 5);
  pcapDumpEnabled = bool('pde', 6);
  /** The phones that can be made for the line: names by key. */
  deviceTypes = map(Text, 'dts', 7);
  /** Replaces one value by another in all the lines of a form; likewise the pairs below. */
  oldDestination = text('od', 8);
  newDestination = text('nd', 9);
  addNewDestination = bool('ad', 10);
  oldPreferredIdentity = text('opi', 11);
  newPreferredIdentity = text('npi', 12);
  oldVipPreferredIdentity = text('ovpi', 13);
  newVipPreferredIdentity = text('nvpi', 14);
  oldFromIdentity = text('ofi', 15);
  newFromIdentity = text('nfi', 16);
  oldInternalNumber = text('oin', 17);
  newInternalNumber = text('nin', 18);
  serializedId = id('serializedId', 19);

  get id() {
    return this.serializedId;
  }
}

export class PersonalIvrConfigurationSoundFile extends Message {
  static override className = 'PersonalIvrConfigurationSoundFile';

  id = int64('id', 2);
  name = text('na', 3);
  lastModifiedAt = date('lma', 4);
  type = one(PersonalIvrConfigurationType, 'ty', 5, 'Greeting');
  insertSilence = int32('is', 6);
  highpassFrequency = int32('hf', 7);
  lowpassFrequency = int32('lf', 8);
  dbfs = optionalDouble('db', 9);
  personalIvrConfigurationId = int64('pic', 10);
  soundFileId = int64('sf', 11);
  mimeDocuments = list(PersonalIvrConfigurationSoundFileMimeDoc, 'mimeDocuments', 12);
}

export class PersonalIvrConfigurationSoundFileMimeDoc extends Message {
  static override className = 'PersonalIvrConfigurationSoundFileMimeDoc';
  static override wireOrder = [4, 3, 2];

  id = int64('id', 2);
  index = optionalInt32('index', 3);
  mimeDocumentId = int64('mimeDocumentId', 4);
}

export class PersonalIvrConfigurationSoundFileDetails extends Message {
  static override className = 'PersonalIvrConfigurationSoundFileDetails';
  static override wireOrder = [2, 3, 4, 6, 5];

  personalIvrConfigurationSoundFile = one(PersonalIvrConfigurationSoundFile, 'isf', 2);
  mimeDocumentIds = list(OptionalInt64, 'mids', 3);
  mimeDocuments = list(PersonalIvrConfigurationSoundFileMimeDoc, 'mds', 4);
  soundFileId = optionalInt64('sid', 5);
  serializedId = id('serializedId', 6);

  get id() {
    return this.serializedId;
  }
}

export class PersonalIvrConfigurationRequest extends Message {
  static override className = 'PersonalIvrConfigurationRequest';
  static override wireOrder = [3, 2, 4, 5];

  tenantId = int64('tenantId', 2);
  companyId = int64('companyId', 3);
  personId = int64('personId', 4);
  personalIvrConfigurationSoundFileId = int64('personalIvrConfigurationSoundFileId', 5);
}

export class PersonalIvrConfigurationSoundFileRequest extends Message {
  static override className = 'PersonalIvrConfigurationSoundFileRequest';
  static override tag = { pc: 'PersonalIvrConfigurationSoundFileRequest' };

  personalIvrConfigurationId = int64('personalIvrConfigurationId', 2);
}

export class SoundFileRequest extends Message {
  static override className = 'SoundFileRequest';
  static override tag = { dr: 'SoundFile' };

  tenantId = int64('tenantId', 2);
  companyId = int64('companyId', 3);
  personId = int64('personId', 4);
  soundFileId = int64('soundFileId', 5);
  timedSoundFileId = int64('timedSoundFileId', 6);
  multilineOrder = text('multilineOrder', 7);
  documentId = int64('documentId', 8);
  mimeDocumentIds = list(Int64, 'mimeDocumentIds', 9);
  mimeDocumentId = int64('mimeDocumentId', 10);
}

export class PositionAnnouncementSoundFileRequest extends Message {
  static override className = 'PositionAnnouncementSoundFileRequest';
  static override tag = { po: 'PositionAnnouncementSoundFileRequest' };

  callPositionAnnouncementId = int64('callPositionAnnouncementId', 3);
}

export class ScriptTemplateRequest extends Message {
  static override className = 'ScriptTemplateRequest';
  static override tag = { sc: 'ScriptTemplateRequest' };
  static override wireOrder = [4, 2, 3];

  scriptTemplateId = int64('scriptTemplateId', 2);
  tenantId = int64('tenantId', 3);
  companyId = int64('companyId', 4);
}

export class OutgoingFaxMessageRequest extends Message {
  static override className = 'OutgoingFaxMessageRequest';
  static override tag = { dr: 'OutgoingFaxMessageRequest' };
  static override wireOrder = [4, 2, 6, 3, 7, 5];

  directionType = one(VoipCallPersonalDirectionType, 'dt', 2);
  tenantId = int64('tid', 3);
  companyId = int64('cid', 4);
  startDate = date('sd', 5);
  endDate = date('ed', 6);
  listType = one(OutgoingFaxMessageListType, 'lt', 7);
}

/** The ids of faxes by what to do with them; one action at a time. */
export class OutgoingFaxMessageActionRequest extends Message {
  static override className = 'OutgoingFaxMessageActionRequest';
  static override wireOrder = [3, 2, 4];

  resend = list(Int64, 'resend', 2);
  stop = list(Int64, 'stop', 3);
  resendReport = list(Int64, 'resendReport', 4);
}

/** An error text by fax; blank is a success. */
export class OutgoingFaxMessageActionResponse extends Message {
  static override className = 'OutgoingFaxMessageActionResponse';
  static override wireOrder = [3, 2, 4];

  resend = mapByNumber(Text, 'resend', 2);
  stop = mapByNumber(Text, 'stop', 3);
  resendReport = mapByNumber(Text, 'resendReport', 4);
}

export class OutgoingFaxMessageSendRequest extends Message {
  static override className = 'OutgoingFaxMessageSendRequest';

  /** The fax device that sends. */
  faxId = int64('faxId', 2);
  documentId = int64('documentId', 3);
  targetNumbers = list(Text, 'targetNumbers', 4);
}

export class OutgoingFaxMessageSendResponse extends Message {
  static override className = 'OutgoingFaxMessageSendResponse';

  outgoingFaxMessageIds = list(Int64, 'outgoingFaxMessageIds', 2);
}

contents({
  1060: RouteActionRequest,
  1061: RouteActionResponse,
  1062: RouteDetails,
  1074: RouteRow,
  1063: PersonalIvrConfigurationSoundFileDetails,
  1064: PersonalIvrConfigurationRequest,
  1065: PersonalIvrConfigurationSoundFileRequest,
  1066: SoundFileRequest,
  1067: PositionAnnouncementSoundFileRequest,
  1068: ScriptTemplateRequest,
  1069: OutgoingFaxMessageRequest,
  1070: OutgoingFaxMessageActionRequest,
  1071: OutgoingFaxMessageActionResponse,
  1072: OutgoingFaxMessageSendRequest,
  1073: OutgoingFaxMessageSendResponse,
});

entities({ 1085: PersonalIvrConfigurationSoundFile });
