import { randomUUID } from 'node:crypto';
import type { LoggedInUser } from '#api/contract/connection';
import type { Clock } from '#foundation/clock';
import { EventDispatcher } from '#foundation/contract/events';
import { type Account, createAccounts, passwordRules, sampleCode } from './accounts';

/** One device on which somebody is logged in; the device proves it with the key, kept in a cookie. */
export interface Login {
  readonly key: string;
  /** Names the login to others, who must not know the key. */
  readonly id: string;
  readonly since: number;
  readonly client?: string;
  readonly account: Account;
  /** Who logged in on behalf of the account's owner. */
  readonly original?: Account;
  readonly remember: boolean;
  /** Outlives the login, so that a trusted device is known again. */
  readonly device: string;
  secondFactorMissing: boolean;
}

export interface LoginRequest {
  readonly user?: string;
  readonly password?: string;
  readonly originalUser?: string;
  readonly resetId?: string;
  readonly resetOtherDevices?: boolean;
  readonly remember?: boolean;
  readonly device?: string;
  /** What the client says about itself. */
  readonly client?: string;
  /** A device with a full login has let this one in. */
  readonly vouchedFor?: boolean;
}

const trustKey = (device: string, { user }: Account) => `${device} ${user.userName}`;

/** Accounts, who is logged in with them, and which devices need no second factor. */
export class Logins {
  readonly accounts = createAccounts();
  private readonly changed = new EventDispatcher<Login>();
  /** Somebody logged in, gave the second factor or left. */
  readonly onChange = this.changed.expose();
  private readonly logins = new Map<string, Login>();
  private readonly trusted = new Set<string>();
  private readonly resets = new Map<string, Account>();
  private readonly oneTimePasswords = new Map<string, Account>();

  constructor(private readonly clock: Clock) {}

  all(): Login[] {
    return [...this.logins.values()];
  }

  restore(login: Login): void {
    this.logins.set(login.key, login);
  }

  find(key: string | undefined): Login | undefined {
    return key === undefined ? undefined : this.logins.get(key);
  }

  findAccount(name: string | undefined): Account | undefined {
    const wanted = name?.trim().toLowerCase();
    // Some accounts have no chat address, which is nobody's name.
    if (!wanted) return undefined;
    return this.accounts.find(
      ({ isBarred, user }) => !isBarred && (user.userName === wanted || user.userChatId === wanted),
    );
  }

  /** A login, or the code of what stands against it. */
  login(request: LoginRequest): Login | string {
    if (request.resetId !== undefined) return this.resetPassword(request);
    const account = this.findAccount(request.user);
    if (account && this.useOneTimePassword(account, request.password)) {
      return this.enter(account, { ...request, vouchedFor: true });
    }
    const original = request.originalUser === undefined ? undefined : this.findAccount(request.originalUser);
    const proven = request.originalUser === undefined ? account : original;
    if (!account || !proven || proven.password !== request.password) return 'INVALID_LOGIN';
    // Only administrators may act as somebody else.
    if (original && original.role !== 'admin') return 'INVALID_LOGIN';
    return this.enter(account, request, original);
  }

  /** For one-time logins and identity providers, where the proof came another way. */
  enter(
    account: Account,
    { device = randomUUID(), remember = false, client, vouchedFor }: LoginRequest,
    original?: Account,
  ): Login {
    const person = original ?? account;
    const login: Login = {
      key: randomUUID(),
      id: randomUUID(),
      since: this.clock.now(),
      client,
      account,
      original,
      remember,
      device,
      secondFactorMissing:
        !vouchedFor && person.secondFactors.length > 0 && !this.trusted.has(trustKey(device, person)),
    };
    this.logins.set(login.key, login);
    this.changed.trigger(login);
    return login;
  }

  isSecondFactor(code: string): boolean {
    return code.replace(/\s/g, '') === sampleCode;
  }

  completeSecondFactor(login: Login): void {
    login.secondFactorMissing = false;
    this.changed.trigger(login);
  }

  trust({ device, account, original }: Login): void {
    this.trusted.add(trustKey(device, original ?? account));
  }

  isTrusted({ device, account, original }: Login): boolean {
    return this.trusted.has(trustKey(device, original ?? account));
  }

  logout(login: Login, removeDevice: boolean): void {
    if (removeDevice) this.trusted.delete(trustKey(login.device, login.original ?? login.account));
    this.end(login);
  }

  end(login: Login): void {
    if (this.logins.delete(login.key)) this.changed.trigger(login);
  }

  /** Those of one person, also where somebody acts for others. */
  loginsOf(account: Account): Login[] {
    return this.all().filter((login) => (login.original ?? login.account) === account);
  }

  /** Those who are logged in begin anew with what they may do now. */
  changeRights(account: Account, userRights: readonly string[]): void {
    const before = account.user.userRights ?? [];
    if (before.length === userRights.length && userRights.every((right) => before.includes(right))) return;
    this.changeUser(account, { userRights });
  }

  changeUser(account: Account, changes: Partial<LoggedInUser>): void {
    account.user = { ...account.user, ...changes };
    for (const login of this.all()) if (login.account === account) this.changed.trigger(login);
  }

  close(account: Account): void {
    this.accounts.splice(this.accounts.indexOf(account), 1);
    for (const login of this.loginsOf(account)) this.end(login);
  }

  /** For a device that another one has vouched for. */
  createOneTimePassword(account: Account): string {
    const password = randomUUID();
    this.oneTimePasswords.set(password, account);
    return password;
  }

  private useOneTimePassword(account: Account, password = ''): boolean {
    return this.oneTimePasswords.get(password) === account && this.oneTimePasswords.delete(password);
  }

  startPasswordReset(account: Account): string {
    const id = randomUUID();
    this.resets.set(id, account);
    return id;
  }

  private resetPassword(request: LoginRequest): Login | string {
    const account = this.resets.get(request.resetId ?? '');
    if (!account) return 'INVALID_PASSWORD_RESET';
    const password = request.password ?? '';
    if (password.length < (passwordRules.minChars ?? 0)) return 'PASSWORD_RULES';
    this.resets.delete(request.resetId!);
    account.password = password;
    if (request.resetOtherDevices) for (const login of this.loginsOf(account)) this.end(login);
    return this.enter(account, request);
  }
}
