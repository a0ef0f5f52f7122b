import type { LoginService } from '#api/contract/login';
import { cacheGroup, LocalBrowserStorage } from '#foundation/contract/storage';

/** Keeps what belongs to the login apart from what others store on this device. */
export function createStorageService(login: LoginService): LocalBrowserStorage & { destroy(): void } {
  const storage = new LocalBrowserStorage();
  const removers = [
    login.user.on((user) => {
      const { userName, originalUserName } = user ?? {};
      const { baseUrl } = login;
      storage.updateLogin(userName && baseUrl ? { userName, originalUserName, baseUrl } : undefined);
    }),
    login.onBeforeLogout.on(({ clearLocalStorage }) => {
      storage.clear(clearLocalStorage === 'All' ? undefined : cacheGroup);
      // Whatever wants to be saved at the last moment would stay behind.
      storage.updateLogin(undefined);
    }),
  ];
  const destroy = () => {
    for (const remove of removers) remove();
  };
  return Object.assign(storage, { destroy });
}
