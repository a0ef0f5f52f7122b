import {
  DestroyRef,
  type EnvironmentProviders,
  inject,
  type Provider,
  provideEnvironmentInitializer,
} from '@angular/core';
import { IpcWrapper } from '#foundation/contract/ipc';
import { createIpcClient, createIpcServer } from '#foundation/contract/messaging';
import type { AppWindow } from '#foundation/contract/windows';
import type { PlacementEntry, PlacementTable, Seat } from '../contract/placement';

/** Absent services get no provider: ask for them with `inject(X, { optional: true })`. */
export function placeServices(window: AppWindow, table: PlacementTable): (Provider | EnvironmentProviders)[] {
  return table.flatMap((service) => {
    const seat: Seat = service.seats[window] ?? service.seats.other;
    if (seat === 'none') return [];
    const provider = { provide: service.key, useFactory: () => takeSeat(service, seat) };
    // Other windows may need it before anybody here does.
    return seat === 'serve'
      ? [provider, provideEnvironmentInitializer(() => inject(service.key))]
      : [provider];
  });
}

function takeSeat(service: PlacementEntry, seat: Exclude<Seat, 'none'>): object {
  const { native, create, description } = service;
  if (typeof seat === 'object') return createIpcClient(seat.clientOf, inject(IpcWrapper), description);
  const implementation: object & { destroy?(): void } = native?.() ?? create();
  const window = inject(DestroyRef);
  window.onDestroy(() => implementation.destroy?.());
  if (seat === 'serve') {
    window.onDestroy(createIpcServer(inject(IpcWrapper), implementation, description));
  }
  return implementation;
}
