import { TestBed } from '@angular/core/testing';
import { afterEach, expect, it, vi } from 'vitest';
import { UserClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { type DaoUpdateRequest, DaoUpdateResponse } from '#api/contract/entities';
import { LoginService } from '#api/contract/login';
import type { UserResponse } from '#api/messages/user-administration';
import { QuickDialKeySetting, Settings, User } from '#api/messages/users';
import type { QuickDial } from '#features/calls/contract/quick-dial';
import { DataEventDispatcher } from '#foundation/contract/events';
import { NotificationService } from '#ui/frame/contract/notifications';
import { RightsService } from '#ui/frame/contract/rights';
import { QuickDialStore } from './quick-dial-store';

afterEach(() => void vi.restoreAllMocks());

const userWith = (...names: string[]) =>
  User.of({
    settings: Settings.of({
      quickDialKeys: names.map((displayName) => QuickDialKeySetting.of({ displayName })),
    }),
  });
const namesOf = (keys: readonly QuickDial[] = []) => keys.map(({ displayName }) => displayName).join(' ');
const without = (name: string) => (keys: readonly QuickDial[]) =>
  keys.filter(({ displayName }) => displayName !== name);

it('deletes one key after the other, however late the server tells, and brings back what it refuses to delete', async () => {
  const sent: { readonly names: string; readonly answer: (success: boolean) => void }[] = [];
  vi.spyOn(UserClientService.prototype, 'update').mockImplementation(({ updateData }: DaoUpdateRequest) => {
    const { promise, resolve } = Promise.withResolvers<DaoUpdateResponse>();
    const names = namesOf((updateData as UserResponse).user?.settings?.quickDialKeys);
    sent.push({ names, answer: (success) => resolve(DaoUpdateResponse.of({ success })) });
    return promise;
  });
  const onUser = new DataEventDispatcher(userWith('One', 'Two', 'Three', 'Four'));
  TestBed.configureTestingModule({
    providers: [
      { provide: RightsService, useValue: { onUser } },
      { provide: ApiClientService, useValue: {} },
      { provide: LoginService, useValue: { user: new DataEventDispatcher({ userId: 1 }) } },
      { provide: NotificationService, useValue: {} },
    ],
  });
  const store = TestBed.inject(QuickDialStore);
  const deleting = ['One', 'Two', 'Three'].map((name) => store.save(without(name)));
  const answer = async (place: number, success = true) => {
    await vi.waitFor(() => expect(sent[place]).toBeDefined());
    sent[place]!.answer(success);
    await Promise.resolve();
  };
  expect(namesOf(store.keys())).toBe('Four');
  await answer(0);
  expect(namesOf(store.keys())).toBe('Four');
  onUser.trigger(userWith('Two', 'Three', 'Four'));
  await answer(1, false);
  await deleting[1];
  expect(namesOf(store.keys())).toBe('Two Four');
  await answer(2);
  onUser.trigger(userWith('Two', 'Four'));
  expect(await Promise.all(deleting)).toEqual([true, false, true]);
  expect(sent.map(({ names }) => names)).toEqual(['Two Three Four', 'Three Four', 'Two Four']);
  expect(namesOf(store.keys())).toBe('Two Four');

  // A new key stands there at once, and once.
  const adding = store.update((keys) => [...keys, QuickDialKeySetting.of({ displayName: 'Five' })]);
  expect(namesOf(store.keys())).toBe('Two Four Five');
  await vi.waitFor(() => expect(sent).toHaveLength(4));
  onUser.trigger(userWith('Two', 'Four', 'Five'));
  expect(namesOf(store.keys())).toBe('Two Four Five');
  await answer(3);
  await adding;
  expect(namesOf(store.keys())).toBe('Two Four Five');

  const keys = store.keys();
  onUser.trigger(userWith('Two', 'Four', 'Five'));
  expect(store.keys()).toBe(keys);
});
