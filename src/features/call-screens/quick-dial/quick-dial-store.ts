import { computed, Injectable, inject, signal } from '@angular/core';
import { map } from 'rxjs';
import { UserClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { DaoUpdateRequest, DaoUpdateResponse } from '#api/contract/entities';
import { LoginService } from '#api/contract/login';
import type { Data } from '#api/contract/messages';
import { UserRequest, UserResponse } from '#api/messages/user-administration';
import { QuickDialKeySetting, Settings, User } from '#api/messages/users';
import type { QuickDial, QuickDialChange, QuickDialKeys } from '#features/calls/contract/quick-dial';
import { newsSince } from '#features/settings/shared/news';
import { EqualityHelper } from '#foundation/contract/equality';
import { PromiseHelper } from '#foundation/contract/promises';
import { type NewNotification, NotificationService } from '#ui/frame/contract/notifications';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { injectRequest } from '#ui/frame/shared/request';

/** Stores the user's keys at the server, which tells everybody who shows them. */
@Injectable({ providedIn: 'root' })
export class QuickDialStore implements QuickDialKeys {
  private readonly user = inject(RightsService).onUser;
  private readonly stored = dataEventToSignal(this.user);
  /** What the server is just being asked to store. */
  private readonly sent = signal<readonly QuickDial[] | undefined>(undefined);
  /** What comes after that. */
  private readonly waiting = signal<readonly QuickDialChange[]>([]);
  /** The same for as long as nothing has changed: whoever presses or moves one is not disturbed by the server's news. */
  readonly keys = computed(
    () => this.waiting().reduce((keys, change) => change(keys), this.sent() ?? keysOf(this.stored())),
    { equal: EqualityHelper.equals },
  );
  readonly saving = computed(() => !!this.sent() || this.waiting().length > 0);

  private readonly queue = PromiseHelper.serialize();
  private readonly request = injectRequest();
  private readonly client = new UserClientService(inject(ApiClientService));
  private readonly login = inject(LoginService);
  private readonly notifications = inject(NotificationService);

  async save(change: QuickDialChange): Promise<boolean> {
    const { keys, response } = await this.store(change);
    const lines = response ? problemsOf(response, keys) : [];
    if (lines.length) this.notifications.publishWarn(lines);
    return !!response?.success;
  }

  async update(change: QuickDialChange): Promise<DaoUpdateResponse | undefined> {
    return (await this.store(change)).response;
  }

  /** The server takes all keys at once, so each change waits for what those before it have left. */
  private store(change: QuickDialChange): Promise<Stored> {
    this.waiting.update((changes) => [...changes, change]);
    return this.queue.invoke(async () => {
      const before = keysOf(await this.user.awaitDefined());
      const keys = change(before);
      this.waiting.update((changes) => changes.filter((other) => other !== change));
      if (EqualityHelper.equals(keys, before))
        return { keys, response: DaoUpdateResponse.of({ success: true }) };
      this.sent.set(keys);
      let response: DaoUpdateResponse | undefined;
      await this.request.run(async () => {
        response = await this.client.update(this.requestFor(keys));
      }, 'generic.save.fail');
      if (response?.success) await newsSince(this.user.observe().pipe(map(keysOf)), before);
      this.sent.set(undefined);
      return { keys, response };
    });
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

interface Stored {
  readonly keys: readonly QuickDial[];
  /** Absent when the server could not be asked. */
  readonly response?: DaoUpdateResponse;
}

const keysOf = (user?: User): readonly QuickDial[] => user?.settings?.quickDialKeys ?? [];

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
