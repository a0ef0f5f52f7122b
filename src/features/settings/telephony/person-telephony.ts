import type { LoginService } from '#api/contract/login';
import { CallSettingsResponse } from '#api/messages/call-actions';
import { AutomaticCallbackRequestsResponse, BusyReworkingResponse } from '#api/messages/callbacks';
import { RoutePhoneStatusList } from '#api/messages/phone-status';
import { NotificationSoundsResponse, VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import type { ExpectedSettings, PersonTelephony } from '../contract/voip-settings';

export type TelephonyNews =
  | VoipSettingsInfoResponse
  | RoutePhoneStatusList
  | BusyReworkingResponse
  | CallSettingsResponse
  | NotificationSoundsResponse
  | AutomaticCallbackRequestsResponse;

/** Works a message into what is known; some tell only what has changed. */
export function receive(person: PersonTelephony, news: TelephonyNews): PersonTelephony {
  if (news instanceof VoipSettingsInfoResponse) return { ...person, info: news };
  if (news instanceof BusyReworkingResponse) return { ...person, busyReworking: news };
  if (news instanceof CallSettingsResponse) return { ...person, callSettings: news };
  if (news instanceof NotificationSoundsResponse) return { ...person, notificationSounds: news };
  if (news instanceof RoutePhoneStatusList) {
    const { routePhoneStatusUpdates: updates } = news;
    return { ...person, routeStatuses: replaceById(person.routeStatuses, updates) };
  }
  const { incoming, outgoing, full, deleted = [] } = news;
  const merge = <T extends { readonly id: number }>(known?: readonly T[], changed?: readonly T[]) =>
    replaceById(full ? [] : known, changed).filter(({ id }) => !deleted.includes(id));
  return {
    ...person,
    incomingCallbacks: merge(person.incomingCallbacks, incoming),
    outgoingCallbacks: merge(person.outgoingCallbacks, outgoing),
  };
}

function replaceById<T extends { readonly id: number }>(
  known: readonly T[] = [],
  changed: readonly T[] = [],
): readonly T[] {
  return [...new Map([...known, ...changed].map((one) => [one.id, one])).values()];
}

/** The settings as they will be once the server has done what was asked of it. */
export function withExpected(person: PersonTelephony, expected: ExpectedSettings = {}): PersonTelephony {
  const { info } = person;
  if (!info) return person;
  const isDone = Object.entries(expected).every(
    ([field, value]) => info[field as keyof ExpectedSettings] === value,
  );
  return isDone ? person : { ...person, info: VoipSettingsInfoResponse.of({ ...info, ...expected }) };
}

/** 0 for the user, whatever the id. */
export function telephonyPerson(personId: number, login: Pick<LoginService, 'user'>): number {
  return personId > 0 && personId !== login.user.value?.userPersonId ? personId : 0;
}
