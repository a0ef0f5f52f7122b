import type { LoginService } from '#api/contract/login';
import { storageOf } from '#foundation/storage/page';
import type { NotificationService } from '#ui/frame/contract/notifications';

const key = 'login-lost';

/** Every page of the browser has been loaded anew by then. */
const reloadMsecs = 60_000;

/**
 * The page is loaded anew after each logout; then it has to say why somebody is asked to log in. So have all other pages
 * of the browser, which may learn of the lost login from this one.
 */
export function rememberLostLogin(): void {
  try {
    storageOf()?.setItem(key, String(Date.now()));
  } catch {
    // A full storage is no reason to stay.
  }
}

export const wasLoginLost = (): boolean => Date.now() - Number(storageOf()?.getItem(key) ?? 0) < reloadMsecs;

/** Until somebody has logged in again. */
export async function tellOfLostLogin(
  notifications: NotificationService,
  login: LoginService,
): Promise<void> {
  await login.onLoggedInChanged.awaitValue('NotLoggedIn');
  const id = notifications.publishInfo([{ key: 'login.lost' }, { key: 'login.lost.again' }]);
  await login.onLoggedInChanged.awaitValue('Authenticated');
  notifications.remove(id);
  storageOf()?.removeItem(key);
}
