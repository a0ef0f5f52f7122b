import type { LoginService } from '#api/contract/login';
import { forgetLostLogin } from '#foundation/storage/lost-login';
import type { NotificationService } from '#ui/frame/contract/notifications';

/** Says why somebody is asked to log in, until they have done so. */
export async function tellOfLostLogin(
  notifications: NotificationService,
  login: LoginService,
): Promise<void> {
  await login.onLoggedInChanged.awaitValue('NotLoggedIn');
  const id = notifications.publishInfo([{ key: 'login.lost' }, { key: 'login.lost.again' }]);
  await login.onLoggedInChanged.awaitValue('Authenticated');
  notifications.remove(id);
  forgetLostLogin();
}
