import { expect, it } from 'vitest';
import { DaoUpdateRequest } from '#api/messages/data-access';
import type { UserRight } from '#api/messages/roles';
import { UserRequest, UserResponse } from '#api/messages/user-administration';
import { User } from '#api/messages/users';
import { FormState } from '#ui/forms/contract/form-state';
import { mayChangePassword } from './may-change';
import { userDetailsFields } from './user-fields';
import { sendSecrets } from './user-request';

it('passwords and PINs travel once, where the server looks for them, and are gone after saving', () => {
  const user = UserResponse.of({ user: User.of({ id: 7, loginName: 'anna' }) });
  const form = new FormState({ fields: userDetailsFields, objects: [user], editAllowed: true });
  form.setMode('Modify');
  form.field('newPassword').set('new secret');
  form.field('newPasswordRepeated').set('new secret');
  form.field('keepOtherDevices').set(true);
  form.field('newPin').set('4711');
  const request = DaoUpdateRequest.of({ ids: [7], ...form.changes() });
  sendSecrets(request, form);

  expect(request.updateFields).toEqual(['newPassword', 'user.settings.pin']);
  expect(request.request).toEqual(
    UserRequest.of({ newPassword: 'new secret', resetOtherDevicesWithPasswordChange: false }),
  );
  expect((request.updateData as UserResponse).user?.settings?.pin).toBe('4711');
  expect(JSON.stringify(request.updateData)).not.toContain('new secret');
  form.adopt();
  expect(JSON.stringify(form.current())).not.toMatch(/new secret|4711/);
});

it.each<[boolean, UserRight[], string]>([
  [true, ['WriteAllUsers'], 'with a right for all'],
  [true, ['WriteOwnCompanyUsers', 'WriteTenantUsers'], 'with rights that reach them all together'],
  [false, ['WriteOwnCompanyUsers'], 'with a right for some of them'],
  [false, [], 'without a right'],
])('may change passwords: %s %3$s', (expected, rights) => {
  const users = [
    User.of({ id: 1, companyId: 3, tenantId: 1 }),
    User.of({ id: 2, companyId: 4, tenantId: 1 }),
  ].map((user) => UserResponse.of({ user }));
  const asker = { user: { userId: 9, userCompanyId: 3, userTenantId: 1 }, rights: new Set(rights) };
  expect(mayChangePassword(users, asker)).toBe(expected);
});
