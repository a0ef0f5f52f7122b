// @vitest-environment node
import { Observable, Subject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { VoipSettingsClientService } from '#api/clients/functions';
import type { ApiClientService } from '#api/contract/api-client';
import { DndUpdate } from '#api/messages/call-actions';
import {
  AutomaticCallbackRequest,
  AutomaticCallbackRequestsResponse,
  BusyReworkingResponse,
} from '#api/messages/callbacks';
import { Route, RouteSettings } from '#api/messages/routes';
import {
  VoipProfile,
  type VoipSettingsInfoRequest,
  VoipSettingsInfoResponse,
} from '#api/messages/telephony-settings';
import {
  type VoipSettingsUpdateRequest,
  VoipSettingsUpdateResponse,
} from '#api/messages/telephony-settings-updates';
import { systemClock } from '#foundation/clock';
import { DataEventDispatcher } from '#foundation/contract/events';
import type { TelephonyNews } from './person-telephony';
import { VoipSettingsInfoServiceImpl } from './voip-settings-info';
import { VoipSettingsUpdateServiceImpl } from './voip-settings-update';

beforeEach(() => void vi.useFakeTimers({ now: 1_000_000 }));
afterEach(() => void vi.useRealTimers());

const anna = 101;
const ok = VoipSettingsUpdateResponse.of({ success: true });
const refused = VoipSettingsUpdateResponse.of({ success: false });

/** Each request waits until the test answers it. */
function setUp() {
  const open = new Map<number, Subject<TelephonyNews>>();
  const asked: number[] = [];
  const sent: { request: VoipSettingsUpdateRequest; answer: (with_: VoipSettingsUpdateResponse) => void }[] =
    [];
  const api = { permanentSubscription: (source: () => unknown) => source() } as unknown as ApiClientService;
  const client = Object.assign(new VoipSettingsClientService(api), {
    observeInfo: ({ personId }: VoipSettingsInfoRequest) =>
      new Observable<TelephonyNews>((subscriber) => {
        asked.push(personId);
        const news = new Subject<TelephonyNews>();
        open.set(personId, news);
        news.subscribe(subscriber);
        return () => open.delete(personId);
      }),
    observeUpdate: (request: VoipSettingsUpdateRequest) =>
      new Observable<VoipSettingsUpdateResponse>((subscriber) => {
        const waiting = { request, answer: (with_: VoipSettingsUpdateResponse) => subscriber.next(with_) };
        sent.push(waiting);
        return () => void sent.splice(0, sent.length, ...sent.filter((other) => other !== waiting));
      }),
  });
  const login = { user: new DataEventDispatcher({ userPersonId: anna }) };
  const info = new VoipSettingsInfoServiceImpl(client, login, systemClock);
  const publishError = vi.fn();
  const update = new VoipSettingsUpdateServiceImpl(client, info, login, { publishError });
  const tell = (fields: Partial<VoipSettingsInfoResponse>, personId = 0) =>
    open.get(personId)?.next(VoipSettingsInfoResponse.of(fields));
  const answer = async (with_: VoipSettingsUpdateResponse) => {
    await vi.advanceTimersByTimeAsync(0);
    sent.shift()?.answer(with_);
    await vi.advanceTimersByTimeAsync(0);
  };
  const own = () => [
    info.voipSettingsInfo.value?.activeRouteId,
    info.voipSettingsInfo.value?.selectedProfileId,
  ];
  return { info, update, open, asked, sent, tell, answer, own, publishError };
}

it('shows a change at once, and what holds instead when it is refused', async () => {
  const { info, update, tell, answer, own, publishError } = setUp();
  const others: number[] = [];
  info.observeVoipSettingsInfo(7).subscribe(({ activeRouteId }) => others.push(activeRouteId));
  tell({ activeRouteId: 5, selectedProfileId: 1 });
  tell({ activeRouteId: 5 }, 7);

  const route = update.updateActiveRoute(8, anna);
  const profile = update.loadProfile(0, 2);
  const failures = Promise.allSettled([profile]);
  tell({ activeRouteId: 5, selectedProfileId: 1, dnd: true });
  expect(own()).toEqual([8, 2]);
  await answer(ok);
  await answer(refused);
  await route;
  expect(await failures).toMatchObject([{ reason: { titleKey: 'profile.load.failed' } }]);
  // The server has changed the route, although it has not sent the settings yet.
  expect(own()).toEqual([8, 1]);
  expect([others, info.expected.value]).toEqual([[5], new Map()]);

  tell({ activeRouteId: 9, selectedProfileId: 1 });
  expect(own()).toEqual([9, 1]);
  const failed = update.updateActiveRoute(8).catch(() => 'failed');
  await answer(refused);
  expect([await failed, own()[0]]).toEqual(['failed', 9]);
  expect(publishError).toHaveBeenCalledOnce();
});

it('lays each change over what those before it have left', async () => {
  const { update, sent, tell, answer } = setUp();
  const line = (fields: Partial<Route> = {}) => [
    RouteSettings.of({ routeId: 5, route: Route.of({ id: 5, ...fields }) }),
  ];
  const profiles = (name: string) => [VoipProfile.of({ id: 2, name, quickDial: '7' })];
  tell({ routeSettings: line(), profiles: profiles('Office') });
  const done = Promise.all([
    update.updateRoutes(0, new Map([[5, { busyDestination: '143' }]])),
    update.updateRoutes(anna, new Map([[5, { privateIdentity: 'true' }]])),
    update.saveProfile(0, 2, { saveType: 'SaveExisting', name: 'At home' }),
    update.saveProfile(0, 2, { saveType: 'SaveExisting' }),
    update.setDnd(0, ({ profiles: [profile] = [] }) => ({
      global: DndUpdate.of({ newMessage: ` ${profile?.name}\nam  Telefon ` }),
    })),
  ]);
  const news = [
    { routeSettings: line({ busyDestination: '143' }), profiles: profiles('Office') },
    {
      routeSettings: line({ busyDestination: '143', privateIdentity: 'true' }),
      profiles: profiles('Office'),
    },
    { profiles: profiles('At home') },
    { profiles: profiles('At home'), statusModified: true },
    {},
  ];
  const requests: unknown[] = [];
  for (const settings of news) {
    await vi.advanceTimersByTimeAsync(0);
    requests.push(...sent.map(({ request }) => request));
    await answer(ok);
    // The server may answer before it tells what holds now.
    await vi.advanceTimersByTimeAsync(600);
    expect(sent).toEqual([]);
    tell(settings);
  }
  await done;
  expect(requests).toMatchObject([
    { routes: [{ id: 5, busyDestination: '143', privateIdentity: undefined }] },
    { routes: [{ id: 5, busyDestination: '143', privateIdentity: 'true' }] },
    { saveProfileName: 'At home', saveProfileQuickdial: '7' },
    { saveProfileName: 'At home', saveProfileQuickdial: '7' },
    { globalDndUpdate: { newMessage: 'At home am Telefon' } },
  ]);
});

it('does once what is asked for twice, for each person by itself', async () => {
  const { update, sent, tell, answer } = setUp();
  tell({});
  const first = update.loadProfile(anna, 2);
  await update.loadProfile(0, 2);
  await expect(update.loadProfile(0, 3)).rejects.toMatchObject({ titleKey: 'status.profile.still-loading' });
  const colleague = update.loadProfile(7, 3);
  await update.updateActiveRoute(0);
  await answer(ok);
  await first;
  tell({}, 7);
  await vi.advanceTimersByTimeAsync(0);
  expect(sent.map(({ request }) => request)).toMatchObject([{ personId: 7, loadProfileId: 3 }]);
  await answer(ok);
  await colleague;
  update.loadProfile(0, 3);
  await vi.advanceTimersByTimeAsync(0);
  expect(sent).toHaveLength(1);
});

it('goes on after an update that is never answered', async () => {
  const { update, sent } = setUp();
  const lost = expect(update.updateReworking(0, 'Stop')).rejects.toMatchObject({
    titleKey: 'profile.update.reworking.failed.Stop',
    innerRejectionReasons: [{ titleKey: 'generic.error.timeout' }],
  });
  const pin = expect(update.updateAnsweringMachinePin(7, '12')).rejects.toMatchObject({ type: 'Timeout' });
  const next = update.updateSipClient(8, true);
  await vi.advanceTimersByTimeAsync(60_000);
  await Promise.all([lost, pin]);
  expect(sent[0]?.request).toMatchObject({ deviceId: 8, onlineStatus: true });
  sent[0]?.answer(ok);
  await next;
});

it.each([
  ['', '', { name: ['mustNotBeNull'] }],
  ['x'.repeat(101), '1'.repeat(51), { name: ['maxLength', 101, 100], quickdial: ['maxLength', 51, 50] }],
])('refuses a bad profile before it is sent: %.3s', async (name, quickDial, expected) => {
  const { update, sent, tell } = setUp();
  tell({});
  const answer = await update
    .saveProfile(0, 0, { saveType: 'SaveNew', name, quickDial })
    .catch((error) => error);
  const errors = [...(answer as VoipSettingsUpdateResponse).globalErrors!.fieldErrors!].map(
    ([field, found]) => {
      const { message, errorArgs = [] } = found!.errors![0]!;
      return [field, [message, ...errorArgs]];
    },
  );
  expect([Object.fromEntries(errors), sent]).toEqual([expected, []]);
});

it('keeps one subscription for a person while screens come and go', async () => {
  const { info, open, asked, tell } = setUp();
  const seen: unknown[] = [];
  const show = () => info.observeVoipSettingsInfo(7).subscribe((one) => seen.push(one.activeRouteId));
  const first = show();
  tell({ activeRouteId: 5 }, 7);
  first.unsubscribe();
  await vi.advanceTimersByTimeAsync(900);
  const second = show();
  await vi.advanceTimersByTimeAsync(5000);
  expect([seen, asked]).toEqual([
    [5, 5],
    [0, 7],
  ]);
  second.unsubscribe();
  await vi.advanceTimersByTimeAsync(1000);
  expect([...open.keys()]).toEqual([0]);
  show();
  expect(seen).toHaveLength(2);
});

it('tells the difference of the clocks, and which callbacks are left', async () => {
  const { info, open } = setUp();
  const deltas: number[] = [];
  info.serverClockDelta.on((delta) => deltas.push(delta));
  for (const now of [999_990, 999_900, 999_800]) open.get(0)!.next(BusyReworkingResponse.of({ now }));
  await vi.advanceTimersByTimeAsync(100);
  expect(deltas).toEqual([10, 200]);

  const callbacks: unknown[] = [];
  info.observePerson(0).subscribe(({ incomingCallbacks = [] }) => {
    callbacks.push(incomingCallbacks.map(({ id }) => id));
  });
  const incoming = [1, 2].map((id) => AutomaticCallbackRequest.of({ id }));
  open.get(0)!.next(AutomaticCallbackRequestsResponse.of({ full: true, incoming }));
  open.get(0)!.next(AutomaticCallbackRequestsResponse.of({ deleted: [1] }));
  expect(callbacks).toEqual([[], [1, 2], [2]]);
});
