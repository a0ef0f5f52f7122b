/*
 * Checks that accounts follow changes to users, roles and contacts, and which requests a right
 * opens. The tests change the store or send an update, wait a turn of the event loop, and then
 * look at the account, the session or the next answer. The wait matters because followStaff
 * gathers changes instead of acting within put. Accounts are held by reference, so later
 * expectations read the updated state from the same object.
 */
import { expect, it } from 'vitest';
import { Person } from '#api/messages/contacts';
import { DaoQueryRequest, DaoUpdateRequest } from '#api/messages/data-access';
import { Role } from '#api/messages/roles';
import { UserRequest, UserResponse } from '#api/messages/user-administration';
import { User } from '#api/messages/users';
import { createAskers, logIn } from '../queries/testing';
import { Server } from '../server';
import { roleIds } from './ids';

it('a new user can log in with the first password, loses a right with the role while working, may have to give a second factor, and is out once they may no longer log in', async () => {
  const server = new Server({ port: 0 });
  const { logins, company } = server;
  // The data is spread over a user and a person, and updateFields names the fields that count with
  // their prefix. The password goes with the request, apart from the data of the entity.
  const create = DaoUpdateRequest.of({
    requestType: 'Create',
    createEntityName: 'User',
    updateFields: ['user.loginName', 'user.rolesIds', 'user.approved', 'person.firstName', 'person.lastName'],
    updateData: UserResponse.of({
      user: User.of({ loginName: 'nora', rolesIds: [roleIds.user], approved: true }),
      person: Person.of({ firstName: 'Nora', lastName: 'Neumann' }),
    }),
    request: UserRequest.of({ newPassword: 'first-day' }),
  });
  const [answer] = await createAskers(server)('lena')('/access/user/update', create);
  expect(answer).toMatchObject({ success: true });
  // The display name shows that the person was stored too, and the chat id that the rights of the
  // role arrived: createAccount sets it only with XmppSend.
  expect(logins.login({ user: 'nora', password: 'first-day' })).toMatchObject({
    account: { user: { userDisplayName: 'Nora Neumann', userChatId: 'nora@orvane.example' } },
  });

  const { session, login } = logIn(server, 'nora');
  const role = company.get('Role', roleIds.user) as Role;
  const rights = role.rights?.filter((right) => right !== 'VideoCalls');
  // A changed copy is put instead of altering the stored role, because it is the put that tells
  // followStaff about the change.
  company.put('Role', Role.of({ ...role, rights }));
  await new Promise(setImmediate);
  expect(login.account.user.userRights).not.toContain('VideoCalls');
  // The running session ends when the rights change, while the account behind the login already
  // has the new ones.
  expect(session.ended).toBe(true);

  const user = company.get('User', login.account.user.userId) as User;
  company.put('User', User.of({ ...user, requireMultiFactorAuthentication: true }));
  await new Promise(setImmediate);
  // The password is still right, so the answer asks for the second factor that followStaff has put
  // on the account.
  expect(logins.login({ user: 'nora', password: 'first-day' })).toMatchObject({ secondFactorMissing: true });

  // This spreads the user as read before the second factor was required, so that requirement is
  // gone again. The refusal below therefore comes from the missing approval alone.
  company.put('User', User.of({ ...user, approved: false }));
  await new Promise(setImmediate);
  expect(logins.login({ user: 'nora', password: 'first-day' })).toBe('INVALID_LOGIN');
  // Barring does more than refuse new logins: the one already open can no longer be found by its
  // key.
  expect(logins.find(login.key)).toBeUndefined();
});

it('a role lets others than administrators make and change users, and everybody learns a new name', async () => {
  const server = new Server({ port: 0 });
  const { chat, logins, company } = server;
  const ask = createAskers(server);
  const anna = logins.findAccount('anna')!;
  // Both kinds of request carry the same id and data, so different answers can only come from the
  // request type and the rights at that time.
  const save = (requestType: 'Create' | 'Update') =>
    ask('emil')(
      '/access/user/update',
      DaoUpdateRequest.of({
        requestType,
        ids: [anna.user.userId!],
        updateFields: ['person.lastName'],
        updateData: UserResponse.of({ person: Person.of({ lastName: 'Talmann' }) }),
      }),
    );
  const refusal = [{ error: 'ACCESS_DENIED' }];
  expect(await save('Update')).toMatchObject(refusal);

  const role = company.get('Role', roleIds.user) as Role;
  company.put('Role', Role.of({ ...role, rights: [...(role.rights ?? []), 'WriteOwnCompanyUsers'] }));
  await new Promise(setImmediate);
  expect(await save('Update')).toMatchObject([{ success: true }]);
  // The first wait was for the rights, this one is for the new name, which is gathered separately.
  await new Promise(setImmediate);
  expect(anna.user.userDisplayName).toBe('Anna Talmann');
  const names = chat.contactsOf('jonas@orvane.example').map(({ name }) => name);
  expect(names).toContain('Anna Talmann');
  // The right to change users doesn't include making them.
  expect(await save('Create')).toMatchObject(refusal);

  const make = (createEntityName: string) =>
    ask('emil')('/voip/device/update', DaoUpdateRequest.of({ requestType: 'Create', createEntityName }));
  // Built from the role as first read, so the right added above is dropped again. The same holds
  // for the next put, where Administrator stands without AdminConferenceDevice.
  company.put('Role', Role.of({ ...role, rights: [...(role.rights ?? []), 'AdminConferenceDevice'] }));
  await new Promise(setImmediate);
  expect(await make('ConferenceRoom')).toMatchObject([{ success: true }]);
  // The right covers one kind of device, not whatever the same path can make.
  expect(await make('SipPhone')).toMatchObject(refusal);
  company.put('Role', Role.of({ ...role, rights: [...(role.rights ?? []), 'Administrator'] }));
  await new Promise(setImmediate);
  expect(await make('SipPhone')).toMatchObject([{ success: true }]);
});

it('whoever administers nothing reads their own user, and nobody else', async () => {
  const server = new Server({ port: 0 });
  const read = async (...names: readonly string[]) => {
    const ids = names.map((name) => server.logins.findAccount(name)!.user.userId!);
    const [answer] = await createAskers(server)('paul')('/access/user/query', DaoQueryRequest.of({ ids }));
    return answer;
  };
  expect(await read('paul')).toMatchObject({ full: [{ user: { loginName: 'paul' } }] });
  // A list with one foreign user is refused as a whole, not cut down to the permitted part, and an
  // empty list is refused as well.
  for (const names of [['anna'], ['paul', 'anna'], []])
    expect(await read(...names)).toMatchObject({ error: 'ACCESS_DENIED' });
});
