import { Injectable, inject } from '@angular/core';
import { UserClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { DaoUpdateRequest, type DaoUpdateResponse } from '#api/contract/entities';
import { LoginService } from '#api/contract/login';
import type { Data } from '#api/contract/messages';
import { UserRequest, UserResponse } from '#api/messages/user-administration';
import { QuickDialKeySetting, Settings, User } from '#api/messages/users';
import { type QuickDial, type QuickDialKeys, QuickdialService } from '#features/calls/contract/quick-dial';
import { type NewNotification, NotificationService } from '#ui/frame/contract/notifications';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { injectRequest } from '#ui/frame/shared/request';

/** Stores the user's keys at the server, which tells everybody who shows them. */
@Injectable({ providedIn: 'root' })
export class QuickDialStore implements QuickDialKeys {
  readonly keys = dataEventToSignal(inject(QuickdialService).quickdials, { initialValue: [] });
  private readonly request = injectRequest();
  readonly saving = this.request.running;

  private readonly client = new UserClientService(inject(ApiClientService));
  private readonly login = inject(LoginService);
  private readonly notifications = inject(NotificationService);

  async save(keys: readonly QuickDial[]): Promise<boolean> {
    const response = await this.update(keys);
    const lines = response ? problemsOf(response, keys) : [];
    if (lines.length) this.notifications.publishWarn(lines);
    return !!response?.success;
  }

  async update(keys: readonly QuickDial[]): Promise<DaoUpdateResponse | undefined> {
    let response: DaoUpdateResponse | undefined;
    const update = async () => {
      response = await this.client.update(this.requestFor(keys));
    };
    await this.request.run(update, 'generic.save.fail');
    return response;
  }

  private requestFor(keys: readonly QuickDial[]): DaoUpdateRequest {
    const quickDialKeys = keys.map((key) => QuickDialKeySetting.of(key));
    return DaoUpdateRequest.of({
      requestType: 'Update',
      ids: [this.login.user.value?.userId ?? 0],
      updateFields: ['settings.quickDialKeys'],
      updateData: UserResponse.of({ user: User.of({ settings: Settings.of({ quickDialKeys }) }) }),
      request: UserRequest.of({}),
    });
  }
}

/** Names the key that is wrong, as nobody knows the fields in which the server has found that. */
function problemsOf(
  { globalErrors, fieldErrors }: Data<DaoUpdateResponse>,
  keys: readonly QuickDial[],
): NewNotification['lines'] {
  const byField = [...(fieldErrors?.values() ?? [])].flatMap((entity) => [...(entity?.fieldErrors ?? [])]);
  return [
    ...(globalErrors?.errors ?? []).map((error) => ({ msg: error?.message })),
    ...byField.flatMap(([path, found]) => {
      const key = keys[Number(/\[(\d+)\]/.exec(path)?.[1])];
      return (found?.errors ?? []).map((error) => ({
        key: 'error.quickdial.invalidConfig',
        args: [key?.displayName ?? '', error?.message],
      }));
    }),
  ];
}
