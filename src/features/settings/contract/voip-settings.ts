import { distinctUntilChanged, filter, map, type Observable } from 'rxjs';
import { CallSettingsResponse } from '#api/messages/call-actions';
import { AutomaticCallbackRequest, BusyReworkingResponse } from '#api/messages/callbacks';
import { RoutePhoneStatusUpdate } from '#api/messages/phone-status';
import { NotificationSoundsResponse, VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import type { IDataEvent } from '#foundation/contract/events';
import { call, copyOf, dataEvent, describeService, local, observable } from '#foundation/contract/messaging';

/** What the server tells of a person's telephony; each part is absent until it has come. */
export interface PersonTelephony {
  readonly info?: VoipSettingsInfoResponse;
  readonly routeStatuses?: readonly RoutePhoneStatusUpdate[];
  readonly busyReworking?: BusyReworkingResponse;
  readonly callSettings?: CallSettingsResponse;
  readonly notificationSounds?: NotificationSoundsResponse;
  readonly incomingCallbacks?: readonly AutomaticCallbackRequest[];
  readonly outgoingCallbacks?: readonly AutomaticCallbackRequest[];
}

/** What was asked for, and is shown as if it were done until the server has answered. */
export interface ExpectedSettings {
  readonly activeRouteId?: number;
  readonly selectedProfileId?: number;
}

/** The telephony settings as the server has them. Person 0 is the user, everywhere. */
export abstract class VoipSettingsInfoService {
  // The user's own.
  abstract readonly voipSettingsInfo: IDataEvent<VoipSettingsInfoResponse>;
  abstract readonly callSettings: IDataEvent<CallSettingsResponse>;
  abstract readonly busyReworking: IDataEvent<BusyReworkingResponse>;
  /** How many milliseconds the local clock is ahead of the server's. */
  abstract readonly serverClockDelta: IDataEvent<number>;

  /** What is known, and every change; fails when the server refuses. */
  abstract observePerson(personId: number): Observable<PersonTelephony>;
  abstract observeVoipSettingsInfo(personId: number): Observable<VoipSettingsInfoResponse>;

  /** By person; for screens that show what is still being loaded. */
  abstract readonly expected: IDataEvent<ReadonlyMap<number, ExpectedSettings>>;
  abstract expect(personId: number, change: ExpectedSettings): Promise<void>;
  /** Ends it: a refused change is no longer shown. */
  abstract settle(personId: number, change: ExpectedSettings, success: boolean): Promise<void>;
}

function copyAll<T extends object>(copy: (value: T) => T, values: readonly T[] | undefined) {
  return values?.map((value) => copy(value));
}

function copyOptional<T>(copy: (value: T) => T, value: T | undefined): T | undefined {
  return value && copy(value);
}

const copyTelephony = (person: PersonTelephony): PersonTelephony => ({
  info: copyOptional(copyOf(VoipSettingsInfoResponse), person.info),
  routeStatuses: copyAll(copyOf(RoutePhoneStatusUpdate), person.routeStatuses),
  busyReworking: copyOptional(copyOf(BusyReworkingResponse), person.busyReworking),
  callSettings: copyOptional(copyOf(CallSettingsResponse), person.callSettings),
  notificationSounds: copyOptional(copyOf(NotificationSoundsResponse), person.notificationSounds),
  incomingCallbacks: copyAll(copyOf(AutomaticCallbackRequest), person.incomingCallbacks),
  outgoingCallbacks: copyAll(copyOf(AutomaticCallbackRequest), person.outgoingCallbacks),
});

export const infoOf = (persons: Observable<PersonTelephony>): Observable<VoipSettingsInfoResponse> =>
  persons.pipe(
    map(({ info }) => info),
    filter((info) => info !== undefined),
    distinctUntilChanged((a, b) => a.equals(b)),
  );

export const voipSettingsInfoDescription = describeService(VoipSettingsInfoService, 'voipSettingsInfo', {
  voipSettingsInfo: dataEvent({ result: copyOf(VoipSettingsInfoResponse) }),
  callSettings: dataEvent({ result: copyOf(CallSettingsResponse) }),
  busyReworking: dataEvent({ result: copyOf(BusyReworkingResponse) }),
  serverClockDelta: dataEvent(),
  observePerson: observable({ result: copyTelephony }),
  observeVoipSettingsInfo: local((client) => (personId) => infoOf(client.observePerson(personId))),
  expected: dataEvent(),
  expect: call(),
  settle: call(),
});
