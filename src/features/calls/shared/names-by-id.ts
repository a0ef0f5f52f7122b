import { inject, signal } from '@angular/core';
import {
  ContactClientService,
  DeviceClientService,
  GroupClientService,
  RouteClientService,
  TeamClientService,
} from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { requestByIds } from '#api/contract/entities';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { askForEach } from './ask-for-each';

const clients = {
  Contact: ContactClientService,
  Route: RouteClientService,
  Team: TeamClientService,
  Device: DeviceClientService,
  Group: GroupClientService,
} as const;
type Named = keyof typeof clients;
const types = Object.keys(clients) as Named[];

export interface Reference {
  readonly type: Named;
  readonly id: number | undefined;
}

/** The names of what is stored by id alone; those that no answer has brought along yet are asked for. Runs where `inject` works. */
export function injectNamesById(wanted: () => readonly Reference[]): (reference: Reference) => string {
  const api = inject(ApiClientService);
  const displays = inject(EntityDisplayService);
  const answers = signal(0);
  for (const type of types) {
    const unknown = () =>
      wanted().flatMap((one) => (one.type === type && one.id && !displays.get(type, one.id) ? one.id : []));
    askForEach(unknown, async (ids) => {
      const request = requestByIds(ids, { queryEntityDisplays: true });
      await new clients[type](api).query(request);
      answers.update((count) => count + 1);
    });
  }
  return ({ type, id }) => {
    answers();
    return displays.get(type, id)?.fullDisplay ?? '';
  };
}
