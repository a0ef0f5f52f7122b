import {
  ContactClientService,
  DeviceClientService,
  GroupClientService,
  LocationClientService,
  RouteClientService,
} from '#api/clients/entities';
import type { ApiClientService } from '#api/contract/api-client';
import { DaoQueryRequest } from '#api/contract/entities';
import { ContactRequest } from '#api/messages/contact-requests';
import { Person } from '#api/messages/contacts';
import { DeviceRequest } from '#api/messages/device-administration';
import type { Content } from '#api/messages/envelope';
import { GroupRequest, LocationRequest } from '#api/messages/organisation';
import { RouteRequest } from '#api/messages/route-administration';
import { numbersOfContact } from '#features/people/shared/contact-numbers';
import { fullNamesFirst, personDetail } from '#features/people/shared/find-people';
import type { EntityDisplayService } from '#ui/frame/contract/entity-display';
import type { Choice } from '#ui/widgets/combobox';

/** What calls can be narrowed down to, by its name. */
export type LookupKind =
  'Contact' | 'Person' | 'Colleague' | 'Company' | 'Group' | 'Device' | 'Route' | 'Location';

/** Those of others never took part in a call that the user may see. */
export interface LookupScope {
  readonly companyId?: number;
  readonly tenantId?: number;
}

const maxResults = 8;

interface Named {
  readonly id: number;
  readonly name?: string;
  readonly internalNumber?: string;
}

const clients = {
  Contact: ContactClientService,
  Person: ContactClientService,
  Colleague: ContactClientService,
  Company: ContactClientService,
  Group: GroupClientService,
  Device: DeviceClientService,
  Route: RouteClientService,
  Location: LocationClientService,
};

/** By what the user types, or by their ids. */
export async function findChoices(
  kind: LookupKind,
  wanted: string | readonly number[],
  scope: LookupScope,
  api: ApiClientService,
  displays: Pick<EntityDisplayService, 'get'>,
): Promise<readonly Choice<number>[]> {
  const conditions =
    typeof wanted === 'string'
      ? { request: requestFor(kind, scope), searchQuery: wanted }
      : { ids: [...wanted] };
  const query = DaoQueryRequest.of({ ...conditions, maxResults, queryEntityDisplays: true });
  const { full = [] } = await new clients[kind](api).query(query as never);
  const named = (full as unknown as readonly Named[]).map((found) => ({
    value: found.id,
    name: displays.get(displayTypeOf(kind), found.id)?.fullDisplay || nameOf(found),
    detail:
      found instanceof Person
        ? personDetail(found.position, numbersOfContact(found)[0])
        : found.internalNumber,
  }));
  const sorted = typeof wanted === 'string' ? fullNamesFirst(named, wanted) : named;
  return sorted.map(({ name: label, ...choice }) => ({ ...choice, label }));
}

function requestFor(kind: LookupKind, { companyId, tenantId }: LookupScope): Content | undefined {
  const companyIds = companyId ? [companyId] : undefined;
  // Without it, those of all companies are offered.
  const ofCompany = companyId ? { companyId } : undefined;
  switch (kind) {
    // Somebody who can log in.
    case 'Colleague':
      return ContactRequest.of({ mode: 'Person', personListType: 'ApprovedUsers', companyIds });
    case 'Person':
      return ContactRequest.of({ mode: 'Person', personListType: 'HasVoipDomain', companyIds, tenantId });
    case 'Company':
      return ContactRequest.of({ mode: 'Company', companyListType: 'HasVoipDomain', tenantId });
    case 'Contact':
      return ContactRequest.of({ mode: 'Both' });
    case 'Group':
      return ofCompany && GroupRequest.of(ofCompany);
    case 'Route':
      return ofCompany && RouteRequest.of({ mode: 'All', ...ofCompany });
    case 'Device':
      return ofCompany && DeviceRequest.of({ mode: 'All', ...ofCompany });
    case 'Location':
      return ofCompany && LocationRequest.of(ofCompany);
  }
}

export const displayTypeOf = (kind: LookupKind): string =>
  clients[kind] === ContactClientService ? 'Contact' : kind;

function nameOf(found: Named): string {
  if (found instanceof Person) return [found.firstName, found.lastName].filter(Boolean).join(' ');
  return found.name || String(found.id);
}
