import type { ApiClientService } from '#api/contract/api-client';

/** Asks the server itself, as nobody may have noticed yet that the line is broken. */
export const isServerThere = async (api: Pick<ApiClientService, 'forceRecheck'>): Promise<boolean> =>
  navigator.onLine && api.forceRecheck();
