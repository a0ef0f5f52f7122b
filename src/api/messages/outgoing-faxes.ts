/** Faxes that users send: the jobs, what can be done with them, and their history in a timeline. */
import {
  bool,
  contents,
  date,
  entities,
  enumeration,
  Int64,
  int32,
  int64,
  list,
  type MemberOf,
  Message,
  mapByNumber,
  OptionalInt64,
  one,
  optionalBool,
  Text,
  text,
  unordered,
} from '../codec/fields';
import { CallParticipant } from './active-calls';
import { HistoryCall, VoipCallPersonalDirectionType } from './call-history';
import { OutgoingFaxAttachment } from './contacts';
import { EntityDisplay } from './data-access';

/** A fax to one number; the server tries several times. */
export class OutgoingFaxMessage extends Message {
  static override className = 'OutgoingFaxMessage';

  id = int64('id', 2);
  companyId = int64('cmp', 3);
  personId = int64('prsn', 4);
  date = date('dt', 5);
  sentOn = date('so', 6);
  readyToSend = bool('rts', 7, true);
  processed = bool('prc', 8);
  error = bool('err', 9);
  errorKey = text('errKey', 10);
  errorMsg = text('errMsg', 11);
  targetNumber = text('tn', 12);
  sending = bool('snd', 13);
  stopped = bool('stp', 14);
  trycount = int32('tc', 15);
  /** The fax device that sends it. */
  faxId = int64('fax', 16);
  attachments = unordered(OutgoingFaxAttachment, 'att', 17);
  /** The fax that this one follows. */
  precedingMessageId = int64('pm', 18);
}

export type OutgoingFaxMessageListType = MemberOf<typeof OutgoingFaxMessageListType>;
export const OutgoingFaxMessageListType = enumeration('OutgoingFaxMessageListType', [
  'Error',
  'Warn',
  'Success',
  'Unprocessed',
  'Sending',
]);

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

export type OutgoingFaxFilterType = MemberOf<typeof OutgoingFaxFilterType>;
export const OutgoingFaxFilterType = enumeration('OutgoingFaxFilterType', ['Mine', 'Company', 'All']);

/** A fax with the calls that it took. */
export class HistoryOutgoingFax extends Message {
  static override className = 'HistoryOutgoingFax';
  static override wireOrder = [3, 5, 4, 2];

  outgoingFaxMessage = one(OutgoingFaxMessage, 'outgoingFaxMessage', 2);
  calls = list(HistoryCall, 'calls', 3);
  sourceParticipant = one(CallParticipant, 'sourceParticipant', 4);
  targetParticipant = one(CallParticipant, 'targetParticipant', 5);
}

/** The first page is a subscription. */
export class OutgoingFaxHistoryListRequest extends Message {
  static override className = 'OutgoingFaxHistoryListRequest';
  static override tag = { t: 'FaxHistoryListRequest' };

  filterType = one(OutgoingFaxFilterType, 'filterType', 2);
  oneOfPersonIds = list(OptionalInt64, 'oneOfPersonIds', 3);
  allOfPersonIds = list(OptionalInt64, 'allOfPersonIds', 4);
  dateStart = date('dateStart', 5);
  dateEnd = date('dateEnd', 6);
  searchQuery = text('sq', 7);
  maxResults = int32('mr', 8);
  firstResult = int32('fr', 9);
  countFullList = bool('cfr', 10);
  allUpdates = bool('au', 11);
}

/** A page in `full`, or what changed since. */
export class OutgoingFaxHistoryListResponse extends Message {
  static override className = 'OutgoingFaxHistoryListResponse';

  firstResult = int32('fr', 2);
  maxResults = int32('mr', 3);
  haveMore = optionalBool('hm', 4);
  full = list(HistoryOutgoingFax, 'f', 5);
  fullCount = int64('fc', 6);
  updated = list(HistoryOutgoingFax, 'u', 7);
  removedOutgoingFaxIds = unordered(OptionalInt64, 'r', 8);
  referenced = list(EntityDisplay, 'ref', 9);
}

contents({
  1220: OutgoingFaxMessageRequest,
  1221: OutgoingFaxMessageActionRequest,
  1222: OutgoingFaxMessageActionResponse,
  1223: OutgoingFaxMessageSendRequest,
  1224: OutgoingFaxMessageSendResponse,
  1225: OutgoingFaxHistoryListRequest,
  1226: OutgoingFaxHistoryListResponse,
});

entities({ 1245: OutgoingFaxMessage });
