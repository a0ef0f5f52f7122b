import type { LoginService } from '#api/contract/login';
import type { NotificationService } from '#ui/frame/contract/notifications';

const key = 'login-lost';

/** The page is loaded anew after each logout; then it has to say why somebody is asked to log in. */
export function rememberLostLogin(): void {
  tryToUse((storage) => storage.setItem(key, 'true'));
}

/** Until somebody has logged in again. */
export function tellOfLostLogin(notifications: NotificationService, login: LoginService): void {
  if (!tryToUse((storage) => storage.getItem(key))) return;
  sessionStorage.removeItem(key);
  const id = notifications.publishInfo([{ key: 'login.lost' }, { key: 'login.lost.again' }]);
  void login.onLoggedInChanged.awaitValue('Authenticated').then(() => notifications.remove(id));
}

/** Browsers that keep nothing refuse already to name it. */
function tryToUse<T>(use: (storage: Storage) => T): T | undefined {
  try {
    return use(sessionStorage);
  } catch {
    return undefined;
  }
}
