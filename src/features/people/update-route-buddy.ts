import { inject } from '@angular/core';
import { RouteBuddyListClientService } from '#api/clients/functions';
import { ApiClientService } from '#api/contract/api-client';
import { LoginService } from '#api/contract/login';
import { RouteBuddyListUpdateRequest } from '#api/messages/user-lists';
import { assertTaken } from '#features/settings/shared/refusal';

export type UpdateRouteBuddy = (
  change: Partial<RouteBuddyListUpdateRequest> & { readonly routeId: number },
) => Promise<void>;

/** Changes what the user keeps of a line in the presence list; fails when the server refuses. Runs where `inject` works. */
export function injectUpdateRouteBuddy(): UpdateRouteBuddy {
  const client = new RouteBuddyListClientService(inject(ApiClientService));
  const { user } = inject(LoginService);
  return async (change) => {
    const userId = user.value?.userId ?? 0;
    const { result } = await client.update(RouteBuddyListUpdateRequest.of({ ...change, userId }));
    assertTaken(result);
  };
}
