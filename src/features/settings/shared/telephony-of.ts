import { inject, type Signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { catchError, EMPTY, startWith, switchMap } from 'rxjs';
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
        // Never those of somebody else.
        startWith(undefined),
        catchError((error) => {
          log.reason(`The telephony settings of ${id}`, error)();
          return EMPTY;
        }),
      ),
    ),
  );
  return toSignal(infos);
}
