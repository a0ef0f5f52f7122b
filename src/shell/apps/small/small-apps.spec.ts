import { TestBed } from '@angular/core/testing';
import { screen } from '@testing-library/dom';
import { catchError, NEVER, type Observable, Subject } from 'rxjs';
import { afterEach, expect, it, vi } from 'vitest';
import { ApiClientService } from '#api/contract/api-client';
import { Route, RouteSettings } from '#api/messages/routes';
import { VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import { ChatService } from '#features/chat/contract/chat';
import { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { DataEventDispatcher } from '#foundation/contract/events';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import type { AppNotification } from '#ui/frame/contract/notification';
import { NotificationService } from '#ui/frame/contract/notifications';
import { openTestWindow } from '../../layout/testing';
import {
  categoryPopup,
  clockApp,
  eventDetailsPopup,
  eventsListApp,
  notificationCountApp,
  routeSelection,
} from '../apps';

afterEach(() => TestBed.resetTestingModule());

const labels = (role: string) => screen.queryAllByRole(role).map((item) => item.textContent?.trim());

it('a chosen category is told, and the popup stays for another one', async () => {
  const { open } = await openTestWindow();
  const categories = ['generic.persons', 'generic.companies'];
  const popup = await open(categoryPopup, { categories }, 'Popup');
  const chosen = vi.fn();
  popup.instance.onActiveCategory.on(chosen);
  expect(labels('menuitem')).toEqual(['People', 'Companies']);
  screen.getByText('Companies').click();
  screen.getByText('People').click();
  expect(chosen.mock.calls.flat()).toEqual(['generic.companies', 'generic.persons']);
});

it('a chosen line is told and closes the popup, which keeps its lines when an update has none', async () => {
  const line = (routeId: number, name: string) => RouteSettings.of({ routeId, route: Route.of({ name }) });
  const lines = [line(7, 'Office'), line(8, 'Hotline')];
  const voipSettingsInfo = new DataEventDispatcher(VoipSettingsInfoResponse.of({ routeSettings: lines }));
  const { open, settle } = await openTestWindow([
    { provide: EntityDisplayService, useValue: { getCssIcon: () => undefined } },
    { provide: VoipSettingsInfoService, useValue: { voipSettingsInfo } },
  ]);
  const popup = await open(routeSelection, undefined, 'Popup');
  const chosen = vi.fn();
  popup.instance.onActiveRouteSelection.on(chosen);
  voipSettingsInfo.trigger(VoipSettingsInfoResponse.of({ activeRouteId: 8 }));
  await settle();
  expect(labels('menuitemradio')).toEqual(['Office', 'Hotline']);
  expect(screen.getByRole('menuitemradio', { checked: true }).textContent).toContain('Hotline');

  screen.getByText('Office').click();
  await settle();
  expect(chosen).toHaveBeenCalledWith(lines[0]);
  expect(labels('menuitemradio')).toEqual([]);
});

it('the clock runs from click to click, and forgets the time with the connection', async () => {
  const times = new Subject<string>();
  const api = {
    // Waits for the next session.
    permanentSubscription: (source: () => Observable<string>) => source().pipe(catchError(() => NEVER)),
    simpleObserveSingleResponse: () => times,
  };
  const { open, settle } = await openTestWindow([{ provide: ApiClientService, useValue: api }]);
  await open(clockApp);
  const clock = screen.getByRole('button', { name: 'Server time' });
  const shows = async (time: string) => {
    await settle();
    expect(clock.textContent?.trim()).toBe(time);
  };
  await shows('-- : -- : --');
  clock.click();
  await settle();
  times.next('00:12:34.000');
  await shows('00 : 12 : 34');
  clock.click();
  await shows('-- : -- : --');
  expect(times.observed).toBe(false);

  clock.click();
  await settle();
  times.next('00:12:40.000');
  await shows('00 : 12 : 40');
  times.error(new Error('Disconnect'));
  await shows('-- : -- : --');
});

it('counts what has no count of its own, once', async () => {
  const onChanged = new DataEventDispatcher<readonly AppNotification[]>([]);
  const { open, settle } = await openTestWindow([
    { provide: ChatService, useValue: { onGlobalUnreadMessageCount: new DataEventDispatcher(3) } },
    { provide: NotificationService, useValue: { onChanged } },
    { provide: TimelineOpenService, useValue: {} },
  ]);
  const { instance } = await open(notificationCountApp);
  expect(instance.fullCount()).toBe(3);
  const types = ['ChatOnline', 'ChatMessage', 'ChatOnline', 'Error'] as const;
  onChanged.trigger(types.map((notificationType) => ({ notificationType }) as AppNotification));
  await settle();
  expect(instance.othersCount()).toBe(2);
  expect(instance.fullCount()).toBe(5);
});

it('an event shows its own details', async () => {
  const { open, registry } = await openTestWindow();
  registry.addAppType(eventDetailsPopup);
  await open(eventsListApp, { events: ['Summer party', 'Inventory'] });
  screen.getByRole('button', { name: /Inventory/ }).click();
  await vi.waitFor(() => expect(screen.getAllByText('Inventory')).toHaveLength(2));
  expect(screen.getAllByText('Summer party')).toHaveLength(1);
});
