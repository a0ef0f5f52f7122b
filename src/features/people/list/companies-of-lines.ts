import { effect, inject, signal } from '@angular/core';
import { RouteClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { requestByIds } from '#api/contract/entities';
import { Route } from '#api/messages/routes';
import { getLogger } from '#foundation/contract/logging';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';

const log = getLogger('CompaniesOfLines');

/** To whom lines belong, which the presence list doesn't say; each is asked for once. Runs where `inject` works. */
export function injectCompaniesOfLines(wanted: () => readonly number[]): (routeId: number) => string {
  const routes = new RouteClientService(inject(ApiClientService));
  const displays = inject(EntityDisplayService);
  const names = signal<ReadonlyMap<number, string>>(new Map());
  const asked = new Set<number>();

  const ask = async (ids: readonly number[]) => {
    try {
      const request = requestByIds(ids, { queryEntityDisplays: true });
      const { full = [], referenced } = await routes.query(request);
      displays.update(referenced);
      const found = full
        .filter((route) => route instanceof Route)
        .map(({ id, companyId }) => {
          const { shortDisplay, fullDisplay = '' } = displays.get('Company', companyId) ?? {};
          return [id, shortDisplay || fullDisplay] as const;
        });
      names.update((known) => new Map([...known, ...found]));
    } catch (error) {
      log.reason(`The companies of the lines ${ids.join()}`, error)();
    }
  };
  effect(() => {
    const unknown = wanted().filter((id) => !asked.has(id));
    for (const id of unknown) asked.add(id);
    if (unknown.length) void ask(unknown);
  });
  return (routeId) => names().get(routeId) ?? '';
}
