import type { LoggedInUser, PasswordRules } from '../../src/api/contract/connection';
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
  readonly user: LoggedInUser & { readonly userName: string };
  readonly role: PersonData['role'];
  readonly secondFactors: readonly SecondFactor[];
  password: string;
}

/** Everybody's password and, where one is asked for, everybody's second factor. */
export const samplePassword = 'secret';
export const sampleCode = '246810';

export const passwordRules: PasswordRules = { minChars: 6 };

export const tenantId = 1;
export const companyId = 31;
export const domain = 'orvane.example';

const secondFactors: readonly SecondFactor[] = [
  { id: '1', type: 'SendCode', displayType: 'EMAIL', info: 'c•••••n@orvane.example', digitLength: 6 },
  { id: '2', type: 'Otp', displayType: 'TOTP', info: 'Authenticator', digitLength: 6 },
];

export const groupId = (department: string) => 11 + departments.indexOf(department);
export const userId = (person: PersonData) => person.id + 100;

export function createAccounts(): Account[] {
  return people.filter(({ role }) => role !== 'none').map(createAccount);
}

function createAccount(person: PersonData): Account {
  const userName = person.first.toLowerCase();
  return {
    user: {
      userName,
      userDisplayName: `${person.first} ${person.last}`,
      userId: userId(person),
      userPersonId: person.id,
      userCompanyId: companyId,
      userTenantId: tenantId,
      userChatId: `${userName}@${domain}`,
      userVisibleGroupIds: departments.map(groupId),
      userMemberGroupIds: [groupId(person.department)],
      userUiMode: 0,
      userRights: [],
    },
    role: person.role,
    secondFactors: person.secondFactor ? secondFactors : [],
    password: samplePassword,
  };
}
