import type { ContactClientService, RouteClientService } from '#api/clients/entities';
import { DaoQueryRequest, type DaoQueryResponse } from '#api/contract/entities';
import type { Route } from '#api/contract/messages';
import { LruCache } from '#foundation/contract/formats';
import { getLogger } from '#foundation/contract/logging';

const log = getLogger('QuickdialService');

/** Finds the numbers of contacts and lines, and remembers for a while also that there is none. */
export class QuickDialNumbers {
  private readonly contacts;
  private readonly routes;

  constructor(
    private readonly contactClient: Pick<ContactClientService, 'query'>,
    private readonly routeClient: Pick<RouteClientService, 'query'>,
    maxAgeMsecs: number,
  ) {
    this.contacts = new LruCache<number, object | undefined>(25, maxAgeMsecs);
    this.routes = new LruCache<number, object | undefined>(25, maxAgeMsecs);
  }

  /** The type names an address and one of its numbers, as in "personAddress.phone1". */
  async getContactNumber(contactId: number, numberType: string): Promise<string | undefined> {
    const query = (request: DaoQueryRequest) => this.contactClient.query(request);
    const contact = await read(this.contacts, contactId, 'ApiDetails', query);
    const number = numberType
      .split('.')
      .reduce<unknown>((part, name) => (part as Record<string, unknown> | undefined)?.[name], contact);
    return textOrNothing(number);
  }

  async getRouteNumber(routeId: number): Promise<string | undefined> {
    const query = (request: DaoQueryRequest) => this.routeClient.query(request);
    const route = (await read(this.routes, routeId, 'ApiListRead', query)) as Route | undefined;
    return (
      textOrNothing(route?.internalNumber) ?? textOrNothing(route?.plaintextDestinations?.split(/\r?\n/)[0])
    );
  }
}

const textOrNothing = (value: unknown) =>
  typeof value === 'string' && value.trim() ? value.trim() : undefined;

async function read(
  cache: LruCache<number, object | undefined>,
  id: number,
  fields: string,
  query: (request: DaoQueryRequest) => Promise<DaoQueryResponse>,
): Promise<object | undefined> {
  if (cache.has(id)) return cache.get(id);
  let found: object | undefined;
  try {
    const { full = [] } = await query(DaoQueryRequest.of({ ids: [id], maxResults: 1, fieldList: [fields] }));
    if (full.length === 1) found = full[0] as object;
    else log.w(`The server does not know ${id}`)();
  } catch (error) {
    log.reason(`Reading ${id}`, error)();
  }
  cache.set(id, found);
  return found;
}
