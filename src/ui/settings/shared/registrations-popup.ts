import { inject, type Signal } from '@angular/core';
import { RouteRowClientService } from '../../../api/clients/entities';
import { ApiClientService } from '../../../api/contract/api-client';
import { DaoQueryRequest } from '../../../api/contract/entities';
import { getLogger } from '../../../foundation/contract/logging';
import { EntityDisplayService } from '../../people/contract/entity-display';
import type { PopupSettings } from '../../shell/shared/popup-anchor';
import { registrationsApp } from '../contract/apps';

const log = getLogger('Registrations');

/** The phones of a line, only for those who look after it. Runs where `inject` works. */
export function popupForRegistrations(line: Signal<number>): PopupSettings {
  const displays = inject(EntityDisplayService);
  const lines = new RouteRowClientService(inject(ApiClientService));
  const rightsFor = async (id: number) => {
    const { rights } = displays.get('Route', id) ?? {};
    if (rights) return rights;
    const request = DaoQueryRequest.of({ ids: [id], countFullList: false, queryEntityDisplays: true });
    const { referenced = [] } = await lines.query(request);
    displays.update(referenced);
    return displays.get('Route', id)?.rights;
  };
  return {
    async info() {
      const routeId = line();
      try {
        const rights = routeId > 0 ? await rightsFor(routeId) : undefined;
        return rights?.includes('Write') ? { type: registrationsApp, settings: { routeId } } : undefined;
      } catch (error) {
        log.reason(`The rights for line ${routeId}`, error)();
        return undefined;
      }
    },
    disableClick: true,
  };
}
