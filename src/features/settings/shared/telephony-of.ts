import { inject, type Signal } from '@angular/core';
import { askAgain } from '#api/contract/api-client';
import type { VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import { getLogger } from '#foundation/contract/logging';
import { latestOf } from '#ui/frame/contract/signals';
import { VoipSettingsInfoService } from '../contract/voip-settings';

const log = getLogger('Settings');

/** The telephony settings of a person, 0 for the user. Runs where `inject` works. */
export function telephonyOf(personId: Signal<number>): Signal<VoipSettingsInfoResponse | undefined> {
  const service = inject(VoipSettingsInfoService);
  return latestOf(() => {
    const id = personId();
    return service
      .observeVoipSettingsInfo(id)
      .pipe(askAgain((error) => log.reason(`The telephony settings of ${id}`, error)()));
  });
}
