/*
 * Combines a stored user with the contact behind it, its authentication methods and a set of fixed
 * permissions into one response, and takes such a response apart again when it is saved. Both
 * directions meet in `personId`, which links the user to the contact.
 */
import { Person } from '#api/messages/contacts';
import { UserResponse } from '#api/messages/user-administration';
import type { User } from '#api/messages/users';
import { displayOf } from '../entities/displays';
import type { View } from '../entities/kinds';
import { passwordRules } from './accounts';

/** A user as administrators see it, with the address of the person behind it. */
export const userView: View = {
  type: UserResponse,
  field: 'user',
  add(user, store) {
    // A copy, so that changes to the response do not reach the stored contact. Without a contact,
    // the address stays undefined and the display name comes from the user.
    const person = store.get('Contact', (user as User).personId)?.deepCopy() as Person | undefined;
    // The `in` check is needed because `store.all` is called with a plain string, which does not
    // tell that the entities have a `userId`.
    const methodsOf = (kind: string) =>
      store.all(kind).filter((method) => 'userId' in method && method.userId === user.id);
    return {
      person,
      personAddress: person?.personAddress,
      fullDisplay: displayOf(person ?? user).fullDisplay,
      passwordRules: `Mindestens ${passwordRules.minChars} Zeichen.`,
      adminUserAllowed: true,
      copyProfilesAllowed: true,
      canSendPvx2Invite: true,
      readMfaEmailAllowed: true,
      readMfaOtpAllowed: true,
      writeMfaEmailAllowed: true,
      writeMfaOtpAllowed: true,
      mfaEmailAuthenticationMethodsAllowed: true,
      authenticatedDeviceEnabled: true,
      emailAuthMethods: methodsOf('UserEmailAuthenticationMethod'),
      otpAuthMethods: methodsOf('UserOtpAuthenticationMethod'),
      userLinesReadAllowed: true,
      deviceTypes: new Map([
        ['desk-1', 'Tischtelefon mit einer Leitung'],
        ['desk-4', 'Tischtelefon mit vier Leitungen'],
      ]),
    };
  },
  save(shown, store) {
    const { user, personAddress } = shown as UserResponse;
    // A contact made here takes the login name as its last name.
    const { loginName: lastName, companyId, tenantId } = user ?? {};
    // Whoever can be reached is somebody.
    const person =
      (shown as UserResponse).person ??
      (personAddress && Person.of({ lastName, companyId, tenantId, employee: true }));
    if (!person) return;
    person.personAddress = personAddress;
    // Stored before the user, because the link below reads `person.id`, which a newly made contact
    // was not given above. A user who already has a `personId` keeps it.
    store.put('Contact', person);
    if (user && !user.personId) store.put('User', Object.assign(user, { personId: person.id }));
  },
};
