import { inject, type Signal, untracked } from '@angular/core';
import { RouteRowClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { DaoQueryRequest } from '#api/contract/entities';
import { getLogger } from '#foundation/contract/logging';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { LayoutManager } from '#ui/frame/contract/layout';
import type { PopupSettings } from '#ui/frame/contract/popup';
import { registrationsApp } from '../contract/apps';

const log = getLogger('Registrations');

/** The phones of a line, only for those who look after it. Runs where `inject` works. */
export function popupForRegistrations(line: Signal<number>): PopupSettings {
  const layout = inject(LayoutManager);
  const displays = inject(EntityDisplayService);
  const lines = new RouteRowClientService(inject(ApiClientService));
  const rightsFor = async (id: number) => {
    const { rights } = displays.get('Route', id) ?? {};
    if (rights) return rights;
    const request = DaoQueryRequest.of({ ids: [id], countFullList: false, queryEntityDisplays: true });
    await lines.query(request);
    return displays.get('Route', id)?.rights;
  };
  return {
    async info() {
      const routeId = line();
      // There a tap stands for a hovering mouse, and is meant for the line itself.
      if (untracked(layout.viewPortInfo).small) return undefined;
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
