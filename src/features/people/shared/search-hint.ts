import { computed, inject, type Signal } from '@angular/core';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';

/** The key of a text about the search, or of the one for people who find no rooms. Runs where `inject` works. */
export function injectSearchHint(key: string): Signal<string> {
  const rights = dataEventToSignal(inject(RightsService).onRights);
  return computed(() => {
    const known = rights();
    return !known || (known.has('AccessChatRooms') && known.has('XmppSend')) ? key : `${key}.noRooms`;
  });
}
