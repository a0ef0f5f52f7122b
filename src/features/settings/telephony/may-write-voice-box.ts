import { inject, type Signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { map, startWith, switchMap } from 'rxjs';
import { DeviceRowClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { DaoQueryRequest } from '#api/contract/entities';
import { getLogger } from '#foundation/contract/logging';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';

const log = getLogger('VoiceBoxes');

/** Whether the user may change this voice box, which others may share. Runs where `inject` works. */
export function mayWriteVoiceBox(box: Signal<{ readonly id: number }>): Signal<boolean> {
  const displays = inject(EntityDisplayService);
  const devices = new DeviceRowClientService(inject(ApiClientService));
  const rights = toObservable(box).pipe(
    switchMap(({ id }) => {
      // The answer tells it by the way, with the name.
      if (!displays.get('AnsweringMachine', id)?.rights)
        devices
          .query(
            DaoQueryRequest.of({
              ids: [id],
              fieldList: ['ApiListSettings'],
              countFullList: false,
              queryEntityDisplays: true,
            }),
          )
          .catch((error) => log.reason(`The rights for voice box ${id}`, error)());
      return displays.observeById('AnsweringMachine', id).pipe(map((display) => display.rights));
    }),
    startWith(undefined),
  );
  // Until the server forbids it, the box is the user's own.
  return toSignal(rights.pipe(map((known) => !known || known.includes('Write'))), { initialValue: true });
}
