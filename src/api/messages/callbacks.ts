/** What depends on time: dial plans for certain hours, callbacks by the server, and the wrap-up after a call. */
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
  text,
} from '../codec/fields';
import { EntityDisplay } from './data-access';

/** What sets the callback off: its time, or that the target is busy or idle. */
export type CallbackRequestAutomaticMode = MemberOf<typeof CallbackRequestAutomaticMode>;
export const CallbackRequestAutomaticMode = enumeration('CallbackRequestAutomaticMode', [
  'None',
  'OnTime',
  'OnBusy',
  'OnIdle',
]);

export type CallbackRequestAutomaticSource = MemberOf<typeof CallbackRequestAutomaticSource>;
export const CallbackRequestAutomaticSource = enumeration('CallbackRequestAutomaticSource', [
  'None',
  'Route',
  'SipAccount',
  'SipAccountUuid',
]);

/** Applies between two dates and two times of day, on the days that are set. */
export class TimedDialplan extends Message {
  static override className = 'TimedDialplan';

  dialplanId = int64('dp', 2);
  endDate = date('ed', 3);
  endTime = date('et', 4);
  startDate = date('sd', 5);
  startTime = date('ti', 6);
  dayTypeFr = bool('fr', 7, true);
  dayTypeHoliday = bool('hd', 8, true);
  dayTypeMo = bool('mo', 9, true);
  dayTypeSa = bool('sa', 10, true);
  dayTypeSu = bool('su', 11, true);
  dayTypeTh = bool('th', 12, true);
  dayTypeTu = bool('tu', 13, true);
  dayTypeWe = bool('we', 14, true);
}

/** A call that the server sets up later by itself. */
export class AutomaticCallbackRequest extends Message {
  static override className = 'AutomaticCallbackRequest';

  id = int64('id', 2);
  voipDomainId = int64('vd', 3);
  createTime = date('ct', 4);
  mode = one(CallbackRequestAutomaticMode, 'mo', 5, 'None');
  sourceType = one(CallbackRequestAutomaticSource, 'sty', 6, 'None');
  sourceDeviceId = int64('sd', 7);
  sourceUuid = text('su', 8);
  sourceRouteId = int64('sr', 9);
  sourcePersonId = int64('sp', 10);
  targetPersonId = int64('tp', 11);
  targetRouteId = int64('tr', 12);
  targetNumber = text('tn', 13);
  scheduleTime = date('sct', 14);
  expires = date('ex', 15);
  attemptCount = int32('ac', 16);
  lastAttemptTime = date('at', 17);
}

/** All callbacks of the user if `full`, else what changed; the `outgoing` ones are those that the user asked for. */
export class AutomaticCallbackRequestsResponse extends Message {
  static override className = 'AutomaticCallbackRequestsResponse';
  static override wireOrder = [2, 3, 4, 6, 5];

  incoming = list(AutomaticCallbackRequest, 'ic', 2);
  outgoing = list(AutomaticCallbackRequest, 'og', 3);
  deleted = list(OptionalInt64, 'deleted', 4);
  full = bool('full', 5);
  referenced = list(EntityDisplay, 'ed', 6);
}

/** The wrap-up after a call, in which the person counts as busy; all times are the server's. */
export class BusyReworkingResponse extends Message {
  static override className = 'BusyReworkingResponse';

  personId = int64('id', 2);
  now = int64('now', 3);
  busyFrom = int64('bf', 4);
  busyUntil = int64('bu', 5);
  busyReworking = bool('br', 6);
  canStartBusyReworking = bool('bbr', 7);
  canStopBusyReworking = bool('ebr', 8);
  canExtendBusyReworking = bool('xbr', 9);
}

export class AutomaticCallbackRequestRequest extends Message {
  static override className = 'AutomaticCallbackRequestRequest';
  static override wireOrder = [3, 2];

  tenantId = int64('tenantId', 2);
  companyId = int64('companyId', 3);
}

contents({
  140: AutomaticCallbackRequestsResponse,
  141: BusyReworkingResponse,
  142: AutomaticCallbackRequestRequest,
});

entities({ 165: AutomaticCallbackRequest });
