/*
 * Keeps the login accounts, the chat contacts and the names of lines in step with the users, roles
 * and contacts in the store. A change to a user or a role goes to follow, which first makes
 * missing accounts and then brings each account up to date. A change to a contact goes to rename,
 * which passes a new display name on. Both run through gather, so a change takes effect a little
 * after the put. What rights an account has is worked out anew from the roles each time.
 */
import { randomUUID } from 'node:crypto';
import { Address, Person } from '#api/messages/contacts';
import type { EntityId } from '#api/messages/envelope';
import type { Group } from '#api/messages/organisation';
import type { Role } from '#api/messages/roles';
import type { PersonRoute } from '#api/messages/routes';
import type { User } from '#api/messages/users';
import { displayIn, displayOf } from '../entities/displays';
import type { Entity, EntityStore } from '../entities/store';
import { gather } from '../queries/gather';
import type { Server } from '../server';
import { type Account, domain, mailedCode } from './accounts';
import { setPhoneState } from './phone-states';

/** Accounts follow what administrators do to users and to roles; whoever works meanwhile has other rights at once. */
export function followStaff({ company, logins, chat, clock }: Server): void {
  const enter = (user: User) => {
    const account = createAccount(user, company);
    logins.accounts.push(account);
    const { userPersonId: personId = 0, userChatId: chatId, userDisplayName: name = '' } = account.user;
    // The first group that exists and has a name gives the department. Groups that can't be found
    // are skipped, and without any the department is empty.
    const [department = ''] = (user.groupsIds ?? []).flatMap(
      (id) => (company.get('Group', id) as Group)?.name ?? [],
    );
    const person = company.get('Contact', personId);
    if (chatId) chat.enter({ jid: chatId, personId, name, sortName: sortNameOf(person) ?? name, department });
    // The account and the chat entry exist by now even if there is no person; only what is written
    // back to the contact needs one.
    if (!(person instanceof Person)) return;
    const personAddress = Address.of({ ...person.personAddress, chatId });
    // This put comes back as a change of the contact and starts rename, which stops there if the
    // display name is the same.
    company.put('Contact', Person.of({ ...person, usersIds: [user.id], personAddress }));
    // A state that is already there is kept; only a person without one starts as online.
    if (!company.get('PersonPhoneStatus', personId))
      setPhoneState(company, { id: personId }, { online: true }, clock.now());
  };
  // A form stores the person right after the user.
  const follow = gather<string>(() => {
    const users = company.all('User') as User[];
    const hasAccount = ({ id }: User) => logins.accounts.some((account) => account.user.userId === id);
    // Comes before the loop below, so that a new account gets its bar and its second factor in the
    // same run. A user made without approval is barred at once.
    for (const user of users) if (!hasAccount(user)) enter(user);
    // Goes over a copy, so that closing an account can't make the loop skip the next one.
    for (const account of [...logins.accounts]) {
      const user = users.find(({ id }) => id === account.user.userId);
      if (!user) {
        logins.close(account);
        continue;
      }
      account.isBarred = user.banned || !user.approved;
      if (account.isBarred) for (const login of logins.loginsOf(account)) logins.end(login);
      // The chat id is set only when the account is made. An account without one doesn't get
      // XmppSend later either, even if a role gains it.
      const rights = rightsIn(user, company, !!account.user.userChatId);
      account.role = roleOf(rights, account.role);
      logins.changeRights(account, rights);
      const { userChatId } = account.user;
      if (userChatId) chat.sortByLastName(userChatId, !!user.settings?.sortPersonsByLastName);
      // Factors that are already there stay; the mailed code is added only to an empty list.
      // Dropping the requirement clears them all.
      if (!user.requireMultiFactorAuthentication) account.secondFactors = [];
      else if (!account.secondFactors.length) account.secondFactors = [mailedCode(account.user.userName)];
    }
  });
  const rename = gather<EntityId>((personIds) => {
    for (const account of logins.accounts) {
      // The old name is taken out before changeUser replaces it, as the lines below are compared
      // with it.
      const { userPersonId: personId = 0, userChatId: chatId = '', userDisplayName: before } = account.user;
      const person = personIds.has(personId) && company.get('Contact', personId);
      if (!person) continue;
      const name = displayOf(person).fullDisplay ?? '';
      // Most fields of a contact don't touch the name, and such changes end here.
      if (name === before) continue;
      logins.changeUser(account, { userDisplayName: name });
      const user = chat.users.get(chatId);
      if (user) chat.enter({ ...user, name, sortName: sortNameOf(person) ?? name });
      // Their lines are called like them, unless somebody has named them otherwise.
      for (const line of company.all('Route') as PersonRoute[])
        if (line.personId === personId && line.name === before)
          company.put('Route', Object.assign(line.deepCopy(), { name }));
    }
  });
  // For users and roles the kind is passed, not the id: one role can concern many accounts, so
  // follow goes through them all anyway. Contacts pass their id, and rename looks only at those.
  company.onChange.on(({ kind, id }) => {
    if (kind === 'User' || kind === 'Role') follow(kind);
    else if (kind === 'Contact') rename(id);
  });
}

/**
 * Gives "Neumann Nora" for Nora Neumann. Without a person it is undefined, and callers fall back
 * on the display name.
 */
const sortNameOf = (person: Entity | undefined) =>
  person instanceof Person ? `${person.lastName} ${person.firstName}` : undefined;

/**
 * Losing Administrator turns an admin into a user. Another role from before stays as it is, since
 * the rights say nothing about it.
 */
const roleOf = (userRights: readonly string[], before: Account['role']): Account['role'] => {
  if (userRights.includes('Administrator')) return 'admin';
  return before === 'admin' ? 'user' : before;
};

function createAccount(user: User, company: EntityStore): Account {
  const { id, loginName = '', personId, companyId, tenantId, groupsIds = [] } = user;
  const userName = loginName.toLowerCase();
  // Asks for the rights with chat, because the chat id below depends on XmppSend being among them.
  const userRights = rightsIn(user, company, true);
  // Drops ids that are undefined or 0.
  const groups = groupsIds.flatMap((group) => group || []);
  return {
    user: {
      userName,
      userDisplayName: displayIn(company, user).fullDisplay,
      userId: id,
      userKey: `${userName}'s own key`,
      userPersonId: personId,
      userCompanyId: companyId,
      userTenantId: tenantId,
      userChatId: userRights.includes('XmppSend') ? `${userName.split('@')[0]}@${domain}` : undefined,
      userVisibleGroupIds: company.all('Group').map((group) => Number(group.id)),
      userMemberGroupIds: groups,
      userUiMode: 0,
      userRights,
    },
    role: roleOf(userRights, 'user'),
    secondFactors: [],
    // Nobody knows it until an administrator or the user sets one.
    password: randomUUID(),
  };
}

/**
 * A right given by two roles counts once. Roles that the store doesn't have add nothing, so a user
 * without a known role has no rights.
 */
const rightsIn = ({ rolesIds = [] }: User, company: EntityStore, chats: boolean): string[] => {
  const roles = rolesIds.flatMap((id) => (company.get('Role', id) as Role | undefined) ?? []);
  const rights = new Set(roles.flatMap((role) => role.rights ?? []));
  return [...rights].filter((right) => chats || right !== 'XmppSend');
};
