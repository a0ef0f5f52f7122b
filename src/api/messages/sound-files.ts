/** Announcements and music, and what waiting callers hear about their place in the queue. */
import {
  bool,
  contents,
  date,
  entities,
  Int64,
  int32,
  int64,
  list,
  Message,
  optionalDouble,
  optionalInt32,
  text,
  unordered,
} from '../codec/fields';

/** An announcement or a piece of music; the sound itself is a stored document. */
export class SoundFile extends Message {
  static override className = 'SoundFile';

  id = int64('id', 2);
  tenantId = int64('te', 3);
  companyId = int64('co', 4);
  personId = int64('pe', 5);
  name = text('n', 6);
  description = text('description', 7);
  lastModifiedAt = date('lma', 8);
  mimeDocuments = list(SoundFileMimeDoc, 'sf', 9);
  mimeDocumentId = int64('s', 10);
  insertSilence = int32('si', 11, 2);
  defaultOnHold = bool('dh', 12);
  defaultDialout = bool('dd', 13);
  defaultBusy = bool('b', 14);
  defaultCatch = bool('dc', 15);
  defaultRefer = bool('dr', 16);
  defaultAskDialout = bool('da', 17);
  /** No flag like the others: the language in which this is the usual greeting. */
  defaultAnsweringMachine = text('dam', 18);
  highpassFrequency = int32('hf', 19, 100);
  lowpassFrequency = int32('lf', 20);
  dbfs = optionalDouble('db', 21);
  timezone = text('tz', 22);
}

/** One recording of several that belong to a sound. */
export class SoundFileMimeDoc extends Message {
  static override className = 'SoundFileMimeDoc';
  static override wireOrder = [5, 3, 4, 2, 6];

  id = int64('id', 2);
  active = bool('active', 3, true);
  index = optionalInt32('index', 4);
  mimeDocumentId = int64('mimeDocumentId', 5);
  soundFileId = int64('soundFileId', 6);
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

/** Plays in place of its sound on certain days and at certain hours. */
export class TimedSoundFile extends Message {
  static override className = 'TimedSoundFile';

  id = int64('id', 2);
  lastModifiedAt = date('lma', 3);
  soundFileId = int64('sf', 4);
  name = text('na', 5);
  mimeDocuments = list(TimedSoundFileMimeDoc, 'mds', 6);
  mimeDocumentId = int64('md', 7);
  startDate = date('sd', 8);
  endDate = date('ed', 9);
  startTime = date('stt', 10);
  endTime = date('et', 11);
  dayTypeMo = bool('mo', 12, true);
  dayTypeTu = bool('tu', 13, true);
  dayTypeWe = bool('we', 14, true);
  dayTypeTh = bool('th', 15, true);
  dayTypeFr = bool('fr', 16, true);
  dayTypeSa = bool('sa', 17, true);
  dayTypeSu = bool('su', 18, true);
  dayTypeHoliday = bool('hy', 19, true);
  /** Only for callers with such a number. */
  fromFilter = text('ff', 20);
  insertSilence = int32('is', 21, 2);
  highpassFrequency = int32('hf', 22, 100);
  lowpassFrequency = int32('lf', 23);
  dbfs = optionalDouble('df', 24);
}

export class TimedSoundFileMimeDoc extends Message {
  static override className = 'TimedSoundFileMimeDoc';
  static override wireOrder = [6, 5, 3, 4, 2];

  id = int64('id', 2);
  active = bool('active', 3, true);
  index = optionalInt32('index', 4);
  mimeDocumentId = int64('mimeDocumentId', 5);
  timedSoundFileId = int64('timedSoundFileId', 6);
}

export class TimedSoundFileRequest extends Message {
  static override className = 'TimedSoundFileRequest';
  static override tag = { ti: 'TimedSoundFileRequest' };

  soundFileId = int64('soundFileId', 2);
}

/** When and how often callers hear their place in the queue. */
export class CallPositionGroup extends Message {
  static override className = 'CallPositionGroup';

  id = int64('id', 2);
  name = text('na', 3);
  companyId = int64('co', 4);
  announcementId = int64('an', 5);
  interruptPlayingFile = bool('ipf', 6);
  playDuringRingingDelay = bool('pdrd', 7);
  playDuringRinging = bool('pdr', 8);
  countOpen = bool('cno', 9);
  countRinging = bool('cnr', 10);
  minimumDelayMsecs = int64('mdms', 11, 10000);
  repeatPositionIntervalMsecs = int64('rpms', 12);
}

export class CallPositionGroupRequest extends Message {
  static override className = 'CallPositionGroupRequest';
  static override wireOrder = [4, 3];

  tenantId = int64('tenantId', 3);
  companyId = int64('companyId', 4);
}

/** The recordings for the places. */
export class CallPositionAnnouncement extends Message {
  static override className = 'CallPositionAnnouncement';
  static override wireOrder = [5, 6, 3, 4, 2];

  id = int64('id', 2);
  name = text('name', 3);
  tenantId = int64('tenantId', 4);
  companyId = int64('companyId', 5);
  positionSoundFilesIds = unordered(Int64, 'positionSoundFilesIds', 6);
}

export class CallPositionAnnouncementRequest extends Message {
  static override className = 'CallPositionAnnouncementRequest';
  static override wireOrder = [4, 3];

  tenantId = int64('tenantId', 3);
  companyId = int64('companyId', 4);
}

export class PositionAnnouncementSoundFile extends Message {
  static override className = 'PositionAnnouncementSoundFile';

  id = int64('id', 2);
  lastModifiedAt = date('lma', 3);
  /** The first place for which it plays. */
  fromPos = optionalInt32('fp', 4);
  insertSilence = int32('is', 5);
  highpassFrequency = int32('hf', 6);
  lowpassFrequency = int32('lf', 7);
  dbfs = optionalDouble('dbfs', 8);
  callPositionAnnouncementId = int64('cp', 9);
  mimeDocumentId = int64('mi', 10);
  mimeDocuments = list(PositionAnnouncementSoundFileMimeDoc, 'mds', 11);
}

export class PositionAnnouncementSoundFileMimeDoc extends Message {
  static override className = 'PositionAnnouncementSoundFileMimeDoc';
  static override wireOrder = [4, 3, 2, 5];

  id = int64('id', 2);
  index = optionalInt32('index', 3);
  mimeDocumentId = int64('mimeDocumentId', 4);
  positionAnnouncementSoundFileId = int64('positionAnnouncementSoundFileId', 5);
}

export class PositionAnnouncementSoundFileRequest extends Message {
  static override className = 'PositionAnnouncementSoundFileRequest';
  static override tag = { po: 'PositionAnnouncementSoundFileRequest' };

  callPositionAnnouncementId = int64('callPositionAnnouncementId', 3);
}

contents({
  1140: SoundFileRequest,
  1141: TimedSoundFileRequest,
  1142: CallPositionGroupRequest,
  1143: CallPositionAnnouncementRequest,
  1144: PositionAnnouncementSoundFileRequest,
});

entities({
  1165: SoundFile,
  1166: TimedSoundFile,
  1167: CallPositionGroup,
  1168: CallPositionAnnouncement,
  1169: PositionAnnouncementSoundFile,
});
