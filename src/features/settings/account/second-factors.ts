import { computed, inject, type Signal } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { switchMap } from 'rxjs';
import {
  UserEmailAuthenticationMethodClientService,
  UserOtpAuthenticationMethodClientService,
} from '#api/clients/user-security';
import { ApiClientService } from '#api/contract/api-client';
import { DaoQueryRequest, DaoUpdateRequest } from '#api/contract/entities';
import {
  UserEmailAuthenticationMethod,
  UserEmailAuthenticationMethodRequest,
  UserOtpAuthenticationMethod,
  UserOtpAuthenticationMethodRequest,
} from '#api/messages/user-security';
import { followRows } from '../follow-rows';
import { refusal } from '../shared/refusal';

/** Codes from an app on the phone, or codes that come by mail. */
export type SecondFactorKind = 'Otp' | 'Email';

export interface SecondFactor {
  readonly kind: SecondFactorKind;
  readonly id: number;
  readonly name: string;
  readonly active: boolean;
}

/** The second factors of a user; runs where `inject` works. */
export function secondFactorsOf(user: Signal<number>) {
  const api = inject(ApiClientService);
  const clients = {
    Otp: new UserOtpAuthenticationMethodClientService(api),
    Email: new UserEmailAuthenticationMethodClientService(api),
  };
  const requests = {
    Otp: (otpType?: string) => UserOtpAuthenticationMethodRequest.of({ userId: user(), otpType }),
    Email: () => UserEmailAuthenticationMethodRequest.of({ userId: user() }),
  };
  const users = toObservable(user);
  const read = (kind: SecondFactorKind) =>
    users.pipe(
      switchMap(() => clients[kind].observeQuery(DaoQueryRequest.of({ request: requests[kind]() }))),
    );
  const apps = followRows(() => read('Otp'), UserOtpAuthenticationMethod);
  const mails = followRows(() => read('Email'), UserEmailAuthenticationMethod);

  const all = computed((): readonly SecondFactor[] => [
    ...(apps() ?? []).map(({ id, name = '', active }) => ({ kind: 'Otp' as const, id, name, active })),
    ...(mails() ?? []).map(({ id, email = '', active }) => ({
      kind: 'Email' as const,
      id,
      active,
      name: email,
    })),
  ]);
  const change = async (kind: SecondFactorKind, request: Partial<DaoUpdateRequest>): Promise<number> => {
    const answer = await clients[kind].update(DaoUpdateRequest.of({ request: requests[kind](), ...request }));
    if (answer.success) return Number(answer.ids?.[0] ?? 0);
    const [wrong] = [...(answer.fieldErrors?.values() ?? [])].flatMap(({ fieldErrors }) => [
      ...(fieldErrors?.values() ?? []),
    ]);
    const [error] = wrong?.errors ?? answer.globalErrors?.errors ?? [];
    throw refusal(error);
  };
  return {
    all,
    /** Answers the new one's id. */
    create: (kind: SecondFactorKind, name: string, type = 'TOTP') =>
      kind === 'Otp'
        ? change(kind, {
            requestType: 'Create',
            createEntityName: 'UserOtpAuthenticationMethod',
            request: requests.Otp(type),
            updateData: UserOtpAuthenticationMethod.of({ userId: user(), name, type }),
            updateFields: ['userId', 'name', 'type'],
          })
        : change(kind, {
            requestType: 'Create',
            createEntityName: 'UserEmailAuthenticationMethod',
            updateData: UserEmailAuthenticationMethod.of({ userId: user(), email: name }),
            updateFields: ['userId', 'email'],
          }),
    remove: ({ kind, id }: SecondFactor) => change(kind, { requestType: 'Delete', ids: [id] }),
  };
}
