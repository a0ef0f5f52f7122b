import type { LoggedInUser, PasswordRules } from '#api/contract/connection';
import { UserRight } from '#api/messages/roles';
import { companyId, groupId, tenantId, userId } from './ids';
import { departments, type PersonData, people } from './people';

export interface SecondFactor {
  /** Comes back as text in `selectAuthMethodId`. */
  readonly id: string;
  readonly type: 'SendCode' | 'Otp';
  readonly displayType: string;
  readonly info: string;
  readonly digitLength: number;
}

/** Who may log in, and with what. */
export interface Account {
  user: LoggedInUser & { readonly userName: string };
  role: PersonData['role'];
  secondFactors: readonly SecondFactor[];
  password: string;
  /** May not log in for now. */
  isBarred?: boolean;
}

/** Everybody's password and, where one is asked for, everybody's second factor. */
export const samplePassword = 'secret';
export const sampleCode = '246810';

export const passwordRules: PasswordRules = { minChars: 6 };

export const domain = 'orvane.example';

const secondFactors: readonly SecondFactor[] = [
  { id: '1', type: 'SendCode', displayType: 'EMAIL', info: 'c•••••n@orvane.example', digitLength: 6 },
  { id: '2', type: 'Otp', displayType: 'TOTP', info: 'Authenticator', digitLength: 6 },
];

/** Whoever has to have one, and has set up none, gets a code by mail. */
export const mailedCode = (userName: string): SecondFactor => ({
  ...secondFactors[0]!,
  info: `${userName[0]}•••••@${domain}`,
});

export function createAccounts(): Account[] {
  return people.filter(({ role }) => role !== 'none').map(createAccount);
}

const ofAdministrators =
  /^(Admin(?!OwnMfa)|Write|Create(?!Chat)|Access\w*Page|AccessBaseData|ReadAll|ReadTenant|Unknown)/;

export const administers = ({ userRights = [] }: LoggedInUser): boolean =>
  userRights.some((right) => ofAdministrators.test(right ?? ''));

/** Administrators may do everything, everybody else what concerns themselves and their groups. */
export function rightsOf(role: PersonData['role']): UserRight[] {
  const all = Object.values(UserRight).filter((right): right is UserRight => typeof right === 'string');
  return role === 'admin' ? all : all.filter((right) => !ofAdministrators.test(right));
}

function createAccount(person: PersonData): Account {
  const userName = person.login;
  return {
    user: {
      userName,
      userDisplayName: `${person.first} ${person.last}`,
      userId: userId(person),
      userKey: `${userName}'s own key`,
      userPersonId: person.id,
      userCompanyId: companyId,
      userTenantId: tenantId,
      userChatId: person.chats ? `${userName}@${domain}` : undefined,
      userVisibleGroupIds: departments.map(groupId),
      userMemberGroupIds: [groupId(person.department)],
      // Who only phones gets the simple interface, and may leave it.
      userUiMode: person.chats ? 0 : 10,
      userRights: rightsOf(person.role).filter((right) => person.chats || right !== 'XmppSend'),
    },
    role: person.role,
    secondFactors: person.secondFactor ? secondFactors : [],
    password: samplePassword,
  };
}
