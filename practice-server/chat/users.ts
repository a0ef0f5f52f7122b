import { type Account, domain } from '../company/accounts';
import { people } from '../company/people';

export interface ChatUser {
  readonly jid: string;
  readonly personId: number;
  /** Also the nickname in rooms. */
  readonly name: string;
  /** For those who want lists by last names. */
  readonly sortName: string;
  /** The groups of everybody's contact list. */
  readonly department: string;
}

export const roomDomain = `rooms.${domain}`;

/** The address of a person or a room, without the nickname or device behind it. */
export const bareJid = (jid = '') => jid.split('/')[0]!.toLowerCase();

export function createUsers(accounts: readonly Account[]): Map<string, ChatUser> {
  const users = accounts.flatMap(({ user }): ChatUser[] => {
    const person = people.find(({ id }) => id === user.userPersonId);
    if (!person || !user.userChatId) return [];
    const { id: personId, first, last, department } = person;
    return [
      {
        jid: user.userChatId,
        personId,
        name: `${first} ${last}`,
        sortName: `${last} ${first}`,
        department,
      },
    ];
  });
  return new Map(users.map((user) => [user.jid, user]));
}
