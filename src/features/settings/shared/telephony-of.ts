import { inject, type Signal } from '@angular/core';
import type { VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import { latestOf } from '#ui/frame/contract/signals';
import { VoipSettingsInfoService } from '../contract/voip-settings';

/** The telephony settings of a person, 0 for the user. Runs where `inject` works. */
export function telephonyOf(personId: Signal<number>): Signal<VoipSettingsInfoResponse | undefined> {
  const service = inject(VoipSettingsInfoService);
  return latestOf(() => service.observeVoipSettingsInfo(personId()));
}
