import { MessageChannel } from 'node:worker_threads';
import { createEnvironmentInjector, EnvironmentInjector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import { DataEventDispatcher } from '#foundation/contract/events';
import { IpcWrapper } from '#foundation/contract/ipc';
import { dataEvent, describeService } from '#foundation/contract/messaging';
import type { AppWindow } from '#foundation/contract/windows';
import { TestHost } from '#foundation/messaging/testing';
import { type PlacementTable, place, type Seats, sessionSeats, startSeats } from '../contract/placement';
import { placeServices } from './place-services';
import { Session } from './session';
import { sessionServices, sessionTable } from './session-services';
import { startTable } from './start-services';

const windows: readonly AppWindow[] = [
  'Api',
  'Call',
  'Login',
  'Browser',
  'Tq',
  'Presence',
  'CcDashboard',
  'Notification',
];

const seats: Readonly<Record<string, Seats>> = { ...startSeats, ...sessionSeats };
const seatOf = (service: string, window: AppWindow) => seats[service]?.[window] ?? seats[service]?.other;

it.each(Object.keys(seats))('%s is served wherever others look for it, and in one window only', (service) => {
  const targets = windows.map((window) => seatOf(service, window)).filter((seat) => typeof seat === 'object');
  for (const { clientOf } of targets) {
    const target = clientOf === 'AnyTq' ? 'Tq' : clientOf;
    if (target !== 'Host') expect(seatOf(service, target as AppWindow)).toBe('serve');
  }
  const servers = windows.filter((window) => seatOf(service, window) === 'serve');
  // The host names the window that it means.
  if (targets.length) expect(servers.length).toBeLessThan(2);
  // A browser has nobody to ask.
  expect(seatOf(service, 'Browser')).toBeTypeOf('string');
});

describe('with several windows', () => {
  let host: TestHost;
  beforeAll(() => {
    vi.stubGlobal('MessageChannel', MessageChannel);
    vi.stubGlobal(
      'AudioContext',
      class {
        state = 'running';
        async suspend() {}
        async resume() {}
      },
    );
    vi.stubGlobal('fetch', async () => new Response('', { status: 404 }));
    host = new TestHost();
  });
  afterAll(() => host.close());

  const open = (window: AppWindow, table: PlacementTable, ...more: ReturnType<typeof sessionServices>) => {
    const ipc = window === 'Browser' ? [] : [{ provide: IpcWrapper, useValue: host.open(window).ipc }];
    return createEnvironmentInjector(
      [ipc, placeServices(window, table), more],
      TestBed.inject(EnvironmentInjector),
    );
  };

  it('each one gets the real service, its client, or nothing', async () => {
    abstract class Weather {
      abstract readonly report: DataEventDispatcher<string>;
    }
    const destroy = vi.fn();
    const weather = place({
      key: Weather,
      seats: { Api: 'serve', Browser: 'own', Login: 'none', other: { clientOf: 'Api' } },
      description: describeService(Weather, 'weather', { report: dataEvent() }) as never,
      create: () => ({ report: new DataEventDispatcher('sunny'), destroy }),
    });
    const client = open('Tq', [weather]).get(Weather);
    const api = open('Api', [weather]);
    await client.report.awaitValue('sunny');
    api.get(Weather).report.trigger('rainy');
    await client.report.awaitValue('rainy');
    expect(open('Browser', [weather]).get(Weather).report.value).toBe('sunny');
    expect(open('Login', [weather]).get(Weather, null)).toBeNull();
    api.destroy();
    expect(destroy).toHaveBeenCalledOnce();
  });

  it.each(windows)('the window %s has all that its services need', (window) => {
    vi.stubGlobal('hostApi', { process: { memoryUsage: async () => ({ private: 0, shared: 0 }) } });
    // The Login window closes as soon as somebody is logged in.
    const session = window === 'Login' ? [] : sessionServices(window);
    const injector = open(window, startTable, { provide: Session, useValue: {} }, ...session);
    for (const { key } of [...startTable, ...sessionTable]) injector.get(key as never, null);
    injector.destroy();
  });
});
