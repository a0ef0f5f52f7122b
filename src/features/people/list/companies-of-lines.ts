import { inject, signal } from '@angular/core';
import { RouteClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { requestByIds } from '#api/contract/entities';
import { Route } from '#api/messages/routes';
import { askForEach } from '#features/calls/shared/ask-for-each';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';

/** To whom lines belong, which the presence list doesn't say. Runs where `inject` works. */
export function injectCompaniesOfLines(wanted: () => readonly number[]): (routeId: number) => string {
  const routes = new RouteClientService(inject(ApiClientService));
  const displays = inject(EntityDisplayService);
  const names = signal<ReadonlyMap<number, string>>(new Map());
  askForEach(wanted, async (ids) => {
    const request = requestByIds(ids, { queryEntityDisplays: true });
    const { full = [] } = await routes.query(request);
    const found = full
      .filter((route) => route instanceof Route)
      .map(({ id, companyId }) => {
        const { shortDisplay, fullDisplay = '' } = displays.get('Company', companyId) ?? {};
        return [id, shortDisplay || fullDisplay] as const;
      });
    names.update((known) => new Map([...known, ...found]));
  });
  return (routeId) => names().get(routeId) ?? '';
}
