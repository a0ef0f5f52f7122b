/** Faxes that users send: the jobs, and their history in a timeline. */
import {
  bool,
  contents,
  date,
  entities,
  enumeration,
  int32,
  int64,
  list,
  type MemberOf,
  Message,
  OptionalInt64,
  one,
  optionalBool,
  text,
  unordered,
} from '../codec/fields';
import { CallParticipant } from './active-calls';
import { HistoryCall } from './call-history';
import { OutgoingFaxAttachment } from './contacts';
import { EntityDisplay } from './data-access';

export type OutgoingFaxFilterType = MemberOf<typeof OutgoingFaxFilterType>;
export const OutgoingFaxFilterType = enumeration('OutgoingFaxFilterType', ['Mine', 'Company', 'All']);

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

contents({ 624: OutgoingFaxHistoryListRequest, 625: OutgoingFaxHistoryListResponse });

entities({ 645: OutgoingFaxMessage });
