import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import type { Login, Logins } from './logins';

/** Lets logins outlast the server, as they would where real people work. */
export function keepLogins(logins: Logins, file: string): void {
  if (existsSync(file)) {
    for (const { user, original, ...login } of JSON.parse(readFileSync(file, 'utf8'))) {
      const account = logins.findAccount(user);
      if (account) logins.restore({ ...login, account, original: logins.findAccount(original) });
    }
  }
  const describe = ({ account, original, ...login }: Login) => ({
    ...login,
    user: account.user.userName,
    original: original?.user.userName,
  });
  // Whoever reads the keys could enter with them.
  logins.onChange.on(() => writeFileSync(file, JSON.stringify(logins.all().map(describe)), { mode: 0o600 }));
}
