import { effect, inject, signal } from '@angular/core';
import {
  ContactClientService,
  DeviceClientService,
  GroupClientService,
  RouteClientService,
  TeamClientService,
} from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { requestByIds } from '#api/contract/entities';
import { getLogger } from '#foundation/contract/logging';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';

const log = getLogger('NamesById');

const clients = {
  Contact: ContactClientService,
  Route: RouteClientService,
  Team: TeamClientService,
  Device: DeviceClientService,
  Group: GroupClientService,
} as const;
type Named = keyof typeof clients;

export interface Reference {
  readonly type: Named;
  readonly id: number | undefined;
}

/** The names of what is stored by id alone; those that no answer has brought along yet are asked for, once. Runs where `inject` works. */
export function injectNamesById(wanted: () => readonly Reference[]): (reference: Reference) => string {
  const api = inject(ApiClientService);
  const displays = inject(EntityDisplayService);
  const answers = signal(0);
  const asked = new Set<string>();

  const ask = async (type: Named, ids: readonly number[]) => {
    try {
      const request = requestByIds(ids, { queryEntityDisplays: true });
      const { referenced } = await new clients[type](api).query(request);
      displays.update(referenced);
      answers.update((count) => count + 1);
    } catch (error) {
      log.reason(`The names of ${type} ${ids.join()}`, error)();
    }
  };
  effect(() => {
    const unknown = wanted().filter(({ type, id }) => id && !displays.get(type, id) && !asked.has(type + id));
    for (const type of new Set(unknown.map((reference) => reference.type))) {
      const ids = unknown.flatMap((reference) => (reference.type === type && reference.id) || []);
      for (const id of ids) asked.add(type + id);
      void ask(type, [...new Set(ids)]);
    }
  });
  return ({ type, id }) => {
    answers();
    return displays.get(type, id)?.fullDisplay ?? '';
  };
}
