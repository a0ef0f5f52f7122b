import { storageOf } from './page';

const key = 'login-lost';

/** Every page of the browser has been loaded anew by then. */
const reloadMsecs = 60_000;

/**
 * The page is loaded anew after each logout; then it has to know that the server has ended the login by itself. So have all
 * other pages of the browser, which may learn of it from this one.
 */
export function rememberLostLogin(): void {
  try {
    storageOf()?.setItem(key, String(Date.now()));
  } catch {
    // A full storage is no reason to stay.
  }
}

export const forgetLostLogin = (): void => storageOf()?.removeItem(key);

/** Nobody could be asked whether to give up what was written on the page before this one. */
export const isAfterLostLogin = Date.now() - Number(storageOf()?.getItem(key) ?? 0) < reloadMsecs;
