import { expect, it } from 'vitest';
import { Person } from '#api/messages/contacts';
import { DaoUpdateRequest } from '#api/messages/data-access';
import { Role } from '#api/messages/roles';
import { UserRequest, UserResponse } from '#api/messages/user-administration';
import { User } from '#api/messages/users';
import { createAskers, logIn } from '../queries/testing';
import { Server } from '../server';
import { roleIds } from './ids';

it('a new user can log in with the first password, loses a right with the role while working, and may have to give a second factor', async () => {
  const server = new Server({ port: 0 });
  const { logins, company } = server;
  const create = DaoUpdateRequest.of({
    requestType: 'Create',
    createEntityName: 'User',
    updateFields: ['user.loginName', 'user.rolesIds', 'person.firstName', 'person.lastName'],
    updateData: UserResponse.of({
      user: User.of({ loginName: 'nora', rolesIds: [roleIds.user] }),
      person: Person.of({ firstName: 'Nora', lastName: 'Neumann' }),
    }),
    request: UserRequest.of({ newPassword: 'first-day' }),
  });
  const [answer] = await createAskers(server)('lena')('/access/user/update', create);
  expect(answer).toMatchObject({ success: true });
  expect(logins.login({ user: 'nora', password: 'first-day' })).toMatchObject({
    account: { user: { userDisplayName: 'Nora Neumann', userChatId: 'nora@orvane.example' } },
  });

  const { session, login } = logIn(server, 'nora');
  const role = company.get('Role', roleIds.user) as Role;
  const rights = role.rights?.filter((right) => right !== 'VideoCalls');
  company.put('Role', Role.of({ ...role, rights }));
  await new Promise(setImmediate);
  expect(login.account.user.userRights).not.toContain('VideoCalls');
  expect(session.ended).toBe(true);

  const user = company.get('User', login.account.user.userId) as User;
  company.put('User', User.of({ ...user, requireMultiFactorAuthentication: true }));
  await new Promise(setImmediate);
  expect(logins.login({ user: 'nora', password: 'first-day' })).toMatchObject({ secondFactorMissing: true });
});
