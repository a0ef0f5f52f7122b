/** What callers can choose by pressing keys: the voice menus of people, and programs that answer calls. */
import {
  bool,
  contents,
  date,
  entities,
  enumeration,
  id,
  int32,
  int64,
  list,
  type MemberOf,
  Message,
  OptionalInt64,
  one,
  optionalDouble,
  optionalInt32,
  optionalInt64,
  text,
  unordered,
} from '../codec/fields';
import { CustomSoundFieldDefinition, CustomStringFieldDefinition } from './custom-fields';

/** A voice menu with its sounds, which can build on another. */
export class PersonalIvrConfiguration extends Message {
  static override className = 'PersonalIvrConfiguration';

  id = int64('id', 2);
  name = text('nm', 3);
  tenantId = int64('te', 4);
  companyId = int64('co', 5);
  personId = int64('pe', 6);
  parentId = int64('pa', 7);
  personalIvrConfigurationSoundFilesIds = unordered(OptionalInt64, 'sf', 8);
}

export class PersonalIvrConfigurationRequest extends Message {
  static override className = 'PersonalIvrConfigurationRequest';
  static override wireOrder = [3, 2, 4, 5];

  tenantId = int64('tenantId', 2);
  companyId = int64('companyId', 3);
  personId = int64('personId', 4);
  personalIvrConfigurationSoundFileId = int64('personalIvrConfigurationSoundFileId', 5);
}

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

export class PersonalIvrConfigurationSoundFileRequest extends Message {
  static override className = 'PersonalIvrConfigurationSoundFileRequest';
  static override tag = { pc: 'PersonalIvrConfigurationSoundFileRequest' };

  personalIvrConfigurationId = int64('personalIvrConfigurationId', 2);
}

/** A program for several script devices, with fields that each of them fills in. */
export class ScriptTemplate extends Message {
  static override className = 'ScriptTemplate';

  id = int64('id', 2);
  name = text('na', 3);
  description = text('des', 4);
  companyId = int64('co', 5);
  customStringFields = list(CustomStringFieldDefinition, 'csf', 6);
  customSoundfileFields = list(CustomSoundFieldDefinition, 'csff', 7);
  script = text('sr', 8);
  nameResolution = bool('nameResolution', 9);
}

export class ScriptTemplateRequest extends Message {
  static override className = 'ScriptTemplateRequest';
  static override tag = { sc: 'ScriptTemplateRequest' };
  static override wireOrder = [4, 2, 3];

  scriptTemplateId = int64('scriptTemplateId', 2);
  tenantId = int64('tenantId', 3);
  companyId = int64('companyId', 4);
}

contents({
  1180: PersonalIvrConfigurationRequest,
  1181: PersonalIvrConfigurationSoundFileDetails,
  1182: PersonalIvrConfigurationSoundFileRequest,
  1183: ScriptTemplateRequest,
});

entities({ 1205: PersonalIvrConfiguration, 1206: PersonalIvrConfigurationSoundFile, 1207: ScriptTemplate });
