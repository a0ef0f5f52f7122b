import type { ApiClientService } from '#api/contract/api-client';
import type { Remover } from '#foundation/contract/events';

/** Once for each user at each server who is logged in for good, however often the connection comes and goes. */
export function onNewLogin(
  api: Pick<ApiClientService, 'onConnectionStatus' | 'baseUrl'>,
  handler: (userName: string) => void,
): Remover {
  let last = '';
  return api.onConnectionStatus.on(({ online, userName, loggedIn }) => {
    if (!online || !userName?.trim() || !loggedIn) return;
    const login = `${userName} ${api.baseUrl}`;
    if (login === last) return;
    last = login;
    handler(userName);
  });
}
