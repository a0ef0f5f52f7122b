import { beforeEach, expect, it, vi } from 'vitest';
import {
  type DaoUpdateRequest,
  DaoUpdateResponse,
  FieldErrors,
  UpdateErrors,
} from '#api/messages/data-access';
import { Settings, User } from '#api/messages/users';
import { systemClock } from '#foundation/clock';
import { DataEventDispatcher } from '#foundation/contract/events';
import { UserSettingsPersistServiceImpl } from './user-settings';

beforeEach(() => {
  vi.useFakeTimers();
  return () => vi.useRealTimers();
});

function setUp(answer = (request: DaoUpdateRequest) => DaoUpdateResponse.of({ success: !!request })) {
  const written: (readonly string[])[] = [];
  const onUser = new DataEventDispatcher(
    User.of({ settings: Settings.of({ pushChatStatusMessage: 'Back soon' }) }),
  );
  const update = async (request: DaoUpdateRequest) => {
    written.push([...(request.updateFields ?? [])]);
    return answer(request);
  };
  const login = { user: new DataEventDispatcher({ userId: 7 }) } as never;
  return { written, service: new UserSettingsPersistServiceImpl({ update }, login, { onUser }, systemClock) };
}

it('writes what changes within half a second at once, and nothing that is as it was', async () => {
  const { service, written } = setUp();
  const done = [
    service.schedulePersist('voipForwardIgnoreDnd', true),
    service.schedulePersist('xmppAvatarChange', true),
    service.schedulePersist('pushChatStatusMessage', 'Gone'),
    service.schedulePersist('pushChatStatusMessage', 'Back soon'),
  ];
  await vi.advanceTimersByTimeAsync(499);
  expect(written).toEqual([]);
  await vi.advanceTimersByTimeAsync(1);
  await Promise.all(done);
  expect(written).toEqual([['settings.voipForwardIgnoreDnd', 'settings.xmppAvatarChange']]);
  expect(service.userSettings.value?.xmppAvatarChange).toBe(true);
});

it('stores the others when one of them is wrong', async () => {
  const wrong = 'settings.pushChatStatusMessage';
  const { service, written } = setUp(({ updateFields }) =>
    updateFields?.includes(wrong)
      ? DaoUpdateResponse.of({
          fieldErrors: new Map([
            [
              '7',
              FieldErrors.of({
                fieldErrors: new Map([
                  [wrong, UpdateErrors.of({ errors: [{ message: 'tooLong' } as never] })],
                ]),
              }),
            ],
          ]),
        })
      : DaoUpdateResponse.of({ success: true }),
  );
  const refused = expect(service.schedulePersist('pushChatStatusMessage', 'x')).rejects.toThrow();
  const stored = service.schedulePersist('xmppAvatarChange', true);
  await vi.advanceTimersByTimeAsync(1000);
  await Promise.all([refused, stored]);
  expect(written).toEqual([[wrong, 'settings.xmppAvatarChange'], ['settings.xmppAvatarChange']]);
  expect(service.userSettings.value?.pushChatStatusMessage).toBe('Back soon');
});

it('does not ask for ever when something is wrong that nobody has changed', async () => {
  const errors = [{ message: 'tooLong' } as never];
  const fieldErrors = FieldErrors.of({ fieldErrors: new Map([['loginName', UpdateErrors.of({ errors })]]) });
  const { service, written } = setUp(() =>
    DaoUpdateResponse.of({ fieldErrors: new Map([['7', fieldErrors]]) }),
  );
  const refused = expect(service.schedulePersist('xmppAvatarChange', true)).rejects.toThrow();
  await vi.advanceTimersByTimeAsync(5000);
  await refused;
  expect(written).toHaveLength(1);
});

it('writes at the end what still waits', async () => {
  const { service, written } = setUp();
  void service.schedulePersist('xmppAvatarChange', true);
  service.persist();
  expect(written).toEqual([['settings.xmppAvatarChange']]);
});
