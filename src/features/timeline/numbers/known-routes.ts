import { DaoQueryResponse } from '#api/contract/entities';
import { RouteRow } from '#api/messages/route-administration';
import { PersonRoute, Route } from '#api/messages/routes';
import { LruCache } from '#foundation/lru-cache';

const mostRoutes = 100;
const lifetimeMsecs = 300_000;

export interface KnownRoute {
  readonly numbers: readonly string[];
  readonly routeId: number;
  readonly companyId: number;
  readonly personId: number;
}

/** Lines that the server has told others about; their numbers need not be asked for again. */
export class KnownRoutes {
  private readonly routes = new LruCache<number, KnownRoute>(mostRoutes, lifetimeMsecs);
  private readonly identities = new LruCache<number, string>(mostRoutes, lifetimeMsecs);

  learn(content: unknown): void {
    if (!(content instanceof DaoQueryResponse)) return;
    for (const row of content.full ?? []) {
      const route = row instanceof RouteRow ? row.route : row;
      if (route instanceof Route) this.add(route);
    }
  }

  all(): readonly KnownRoute[] {
    return this.routes.values();
  }

  /** The numbers under which lines call outside. */
  preferredIdentities(): readonly string[] {
    return this.identities.values().filter(Boolean);
  }

  private add(route: Route): void {
    const { id: routeId, internalNumber, preferredIdentity = '', destinations = [], companyId } = route;
    const numbers = [internalNumber, preferredIdentity, ...destinations].filter((number) => !!number?.trim());
    const personId = route instanceof PersonRoute ? route.personId : 0;
    this.identities.set(routeId, preferredIdentity);
    this.routes.set(routeId, { numbers: numbers as string[], routeId, companyId, personId });
  }
}
