import type { LoginService } from '#api/contract/login';
import type { Remover } from '#foundation/contract/events';
import { type BrowserStorageService, cacheGroup, LocalBrowserStorage } from '#foundation/contract/storage';

/** Keeps what belongs to the login apart from what others store on this device. */
export function createStorageService(login: LoginService): BrowserStorageService & { destroy(): void } {
  return new StorageOfLogin(login);
}

class StorageOfLogin extends LocalBrowserStorage {
  private readonly unfollow: Remover;
  private readonly unfollowLogout: Remover;

  constructor(login: LoginService) {
    super();
    this.unfollow = login.user.on((user) => {
      const { userName, originalUserName } = user ?? {};
      const { baseUrl } = login;
      this.updateLogin(userName && baseUrl ? { userName, originalUserName, baseUrl } : undefined);
    });
    this.unfollowLogout = login.onBeforeLogout.on(({ clearLocalStorage }) => {
      this.clear(clearLocalStorage === 'All' ? undefined : cacheGroup);
      // Whatever wants to be saved from now on would stay behind, or go to the next user.
      this.unfollow();
      this.updateLogin(undefined);
    });
  }

  override destroy(): void {
    this.unfollow();
    this.unfollowLogout();
    super.destroy();
  }
}
