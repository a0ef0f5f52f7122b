import type { LoginService } from '#api/contract/login';
import type { Remover } from '#foundation/contract/events';
import type { BrowserStorageService } from '#foundation/contract/storage';
import { cacheGroup, LocalBrowserStorage } from '#foundation/storage/browser-storage';

/** Keeps what belongs to the login apart from what others store on this device. */
export function createStorageService(login: LoginService): BrowserStorageService & { destroy(): void } {
  return new StorageOfLogin(login);
}

class StorageOfLogin extends LocalBrowserStorage {
  private readonly unfollow: Remover;
  private readonly unfollowLogout: Remover;

  constructor(login: LoginService) {
    super();
    const unfollowUser = login.user.on((user) => {
      const { userName, originalUserName } = user ?? {};
      const { baseUrl } = login;
      this.updateLogin(userName && baseUrl ? { userName, originalUserName, baseUrl } : undefined);
    });
    // Guests have no name, but choose their microphone as well.
    const unfollowGuest = login.onLoggedInChanged.on((status) => {
      const { baseUrl } = login;
      if (status === 'Anonymous' && baseUrl) this.updateLogin({ userName: '', baseUrl });
    });
    this.unfollow = () => {
      unfollowUser();
      unfollowGuest();
    };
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
