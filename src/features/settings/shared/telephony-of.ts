import { inject, type Signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { startWith, switchMap } from 'rxjs';
import { askAgain } from '#api/contract/api-client';
import type { VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import { getLogger } from '#foundation/contract/logging';
import { VoipSettingsInfoService } from '../contract/voip-settings';

const log = getLogger('Settings');

/** The telephony settings of a person, 0 for the user. Runs where `inject` works. */
export function telephonyOf(personId: Signal<number>): Signal<VoipSettingsInfoResponse | undefined> {
  const service = inject(VoipSettingsInfoService);
  const infos = toObservable(personId).pipe(
    switchMap((id) =>
      service.observeVoipSettingsInfo(id).pipe(
        askAgain((error) => log.reason(`The telephony settings of ${id}`, error)()),
        // Never those of somebody else.
        startWith(undefined),
      ),
    ),
  );
  return toSignal(infos);
}
