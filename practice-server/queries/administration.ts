/*
 * Offers a table of paths and handlers for administrators that work on the company's entity store.
 * The handlers written here check the class of the content first and throw a Refusal for one they
 * can't use. Entities to be changed are copied with deepCopy(), altered and handed back through
 * put(). Where a request names several users or people, failures are reported by id inside the
 * answer, so one bad id doesn't stop the rest.
 */
import { randomBytes } from 'node:crypto';
import {
  AddressBookActionRequest,
  AddressBookDeleteInfoResponse,
  AddressBookInfoResponse,
} from '#api/messages/address-books';
import { PersonCreateUserRequest, PersonCreateUserResponse } from '#api/messages/contact-requests';
import type { Contact, Person } from '#api/messages/contacts';
import { UserResponseActionRequest, UserResponseActionResponse } from '#api/messages/user-administration';
import { GenerateUserAppKeyPasswordRequest, type UserAppKey } from '#api/messages/user-security';
import { User } from '#api/messages/users';
import type { EntityStore } from '../entities/store';
import type { Server } from '../server';
import { scanCard } from './business-cards';
import { forAdministrators, type Handler, Refusal } from './exchange';

/** What administrators have done to users, people and address books, besides changing them. */
export function administration({ company }: Pick<Server, 'company'>): [string, Handler][] {
  return [
    ['/access/user/action', forAdministrators((content) => userAction(company, content))],
    ['/access/contact/custom/query', forAdministrators((content) => createUsers(company, content))],
    ['/access/vcardScanner/query', forAdministrators((content) => scanCard(company, content))],
    ['/crm/addressBookAction/query', forAdministrators((content) => addressBookAction(company, content))],
  ];
}

function userAction(company: EntityStore, content: Parameters<Handler>[0]) {
  // Two kinds of request share this path and are told apart by their class.
  if (content instanceof GenerateUserAppKeyPasswordRequest) {
    const key = company.get('UserAppKey', content.id)?.deepCopy() as UserAppKey | undefined;
    if (!key) throw new Refusal('INVALID_QUERY', `There is no key ${content.id}.`);
    company.put('UserAppKey', Object.assign(key, { active: true }));
    // Twelve random bytes make 16 characters in base64url, with no padding.
    return randomBytes(12).toString('base64url');
  }
  if (!(content instanceof UserResponseActionRequest)) throw new Refusal('INVALID_QUERY', 'Name the users.');
  // The outcome depends only on whether the store has the user: an unknown id, say 99, gets the
  // error key while the others are still answered. An undefined id is entered under 0.
  const outcome = (id: number | undefined) => (company.get('User', id) ? '' : 'generic.error.invalidQuery');
  return UserResponseActionResponse.of({
    userIds: new Map((content.userIds ?? []).map((id) => [id ?? 0, outcome(id)])),
  });
}

function createUsers(company: EntityStore, content: Parameters<Handler>[0]) {
  if (!(content instanceof PersonCreateUserRequest)) throw new Refusal('INVALID_QUERY', 'Name the people.');
  // Holds only the people who were turned down; it stays empty when everybody got a user.
  const rejectionReasonByPersonId = new Map<number, string>();
  for (const personId of content.personIds ?? []) {
    const person = company.get('Contact', personId)?.deepCopy() as Person | undefined;
    const { email } = person?.personAddress ?? {};
    // Anna becomes anna, or her address if emails serve as logins; neither stands in for the other
    // when it is missing.
    const loginName = content.emailAsLogin ? email : person?.firstName?.toLowerCase();
    // An unknown person, a missing email and a missing first name all end here with the same
    // reason, and the loop goes on with the next one.
    if (!person || !loginName) {
      rejectionReasonByPersonId.set(personId, 'contact.error.noEmail');
      continue;
    }
    const { companyId, tenantId } = person;
    const { groupIds: groupsIds, roleIds: rolesIds } = content;
    const user = User.of({ loginName, personId, companyId, tenantId, groupsIds, rolesIds, approved: true });
    // The two entities point at each other: the user carries the personId, and the person gets the
    // user's id, which is read only after put().
    company.put('User', user);
    company.put('Contact', Object.assign(person, { usersIds: [user.id] }));
  }
  return PersonCreateUserResponse.of({ rejectionReasonByPersonId });
}

function addressBookAction(company: EntityStore, content: Parameters<Handler>[0]) {
  if (!(content instanceof AddressBookActionRequest))
    throw new Refusal('INVALID_QUERY', 'Name the address book.');
  const { action, addressBookId, deleteOlderThan } = content;
  // The limit is in milliseconds and strict: with 1000, a contact changed at 1000 stays. One
  // without a date counts as 0 and so as old; without a limit the whole address book is taken.
  const old = (company.all('Contact') as Contact[]).filter(
    (contact) =>
      contact.addressBookId === addressBookId &&
      (!deleteOlderThan || (contact.lastModifiedAt?.getTime() ?? 0) < deleteOlderThan),
  );
  // Counts what DeleteContacts would remove, since both use the same selection. Whatever is not a
  // Person counts as a company: 5 contacts with 3 persons give 2.
  if (action === 'DeleteContactsInfo') {
    const persons = old.filter((contact) => contact.getClassName() === 'Person').length;
    return AddressBookDeleteInfoResponse.of({ persons, companies: old.length - persons });
  }
  // Any other action gets an empty answer and removes nothing.
  if (action !== 'DeleteContacts') return new AddressBookInfoResponse();
  for (const { id } of old) company.remove('Contact', id);
  return true;
}
