import { expect, it, test, vi } from 'vitest';
import { PushRegistrationQueryContent } from '#api/messages/call-signals';
import { SimulatedClock } from '#api/transport/testing';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import type { NativeAppStatus } from '../contract/push-status';
import { brandingOf } from './push-branding';
import { pushChatStatus } from './push-chat-status';
import { browserPush } from './push-platforms';
import { PushRegistration, pushDeviceIds } from './push-registration';
import { NativePushStatusServiceImpl } from './push-status-service';

const phones = [
  { id: 1, appDevice: true },
  { id: 2, mobileAppDevice: true },
] as never;

test.each([
  ['a desk phone', 'Phone', [], true, []],
  ['phones of the user', 'WebRTC', [{ id: 7 }], true, [7]],
  ['no wish in a phone', 'WebRTC', [], true, [2]],
  ['no wish in a browser', 'WebRTC', [], false, [1]],
] as const)('with %s, pushes are for the right phones', (_, type, enabled, inPhone, ids) => {
  const own = { type, webRtcEnabledSipPhones: enabled } as never;
  expect(pushDeviceIds(own, { webRtcSipPhones: phones }, inPhone)).toEqual(ids);
  if (type === 'WebRTC' && !enabled.length) {
    expect(pushDeviceIds(own, { webRtcSipPhones: [] }, inPhone)).toBeUndefined();
  }
});

test('both apps of an edition get its notifications, unknown ones those of this build', () => {
  expect(['example.pellum.phone', 'example.orvane.phone.pellum', 'x'].map(brandingOf)).toEqual([
    'pellum',
    'pellum',
    'linnet',
  ]);
});

test.each([
  ['Dnd', false, true, { status: 'Away', message: 'busy' }],
  ['Online', true, true, { status: 'Offline', message: 'gone' }],
  ['Online', false, false, { status: 'Offline', message: '' }],
] as const)('others see of %s (own status %s, may chat %s): %j', (status, local, mayChat, expected) => {
  const wanted = { status, msgAway: 'busy', msgOnline: '', msgOffline: '' };
  const own = { online: false, message: 'gone' } as never;
  expect(pushChatStatus(wanted, local, own, mayChat)).toMatchObject(expected);
});

it('registers once all is known, again after a change, with the next connection after a failure, and always when asked to', async () => {
  const register = vi.fn(async (_: PushRegistrationQueryContent) => {});
  const stored = new Map<string, string>();
  const storage = {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (k: string, v: string) => void stored.set(k, v),
  };
  const connected = new DataEventDispatcher(true);
  const registration = new PushRegistration({
    platform: browserPush(register, storage),
    callDeviceSettings: new DataEventDispatcher({ type: 'WebRTC', webRtcEnabledSipPhones: [] } as never),
    availableCallDeviceSettings: new DataEventDispatcher({ webRtcSipPhones: phones } as never),
    phoneShell: false,
    connected,
  });
  const away = { status: 'Away', message: '', missedCallsOnDnd: false, local: false } as const;
  await registration.newUserLogin('anna');
  expect(register).not.toHaveBeenCalled();
  registration.setChatStatus(away);
  registration.setChatStatus({ ...away });
  expect(register).toHaveBeenCalledOnce();
  const id = stored.get('fakePushId');
  expect(register.mock.lastCall?.[0]).toMatchObject({ deviceIds: [1], voipPushUrl: `fake voip push ${id}` });

  register.mockRejectedValueOnce(new Error('offline'));
  registration.setChatStatus({ ...away, message: 'soon back' });
  await vi.waitFor(() => expect(register).toHaveBeenCalledTimes(2));
  await Promise.resolve();
  for (const online of [false, true, false, true]) connected.trigger(online);
  expect(register).toHaveBeenCalledTimes(3);
  registration.update(true);
  expect(register).toHaveBeenCalledTimes(4);
  registration.destroy();
});

function setUp() {
  const clock = new SimulatedClock();
  const appStatus = new EventDispatcher<NativeAppStatus>();
  const api = { suspend: vi.fn(), resume: vi.fn(), forceRecheck: vi.fn(async () => true) };
  const service = new NativePushStatusServiceImpl({
    app: { appStatus, pushPingReceived: new EventDispatcher() },
    api: api as never,
    registration: { deviceToken: new DataEventDispatcher<string>(), destroy() {} } as never,
    clock,
    shellConnects: () => false,
  });
  const report = (...statuses: NativeAppStatus[]) => {
    for (const status of statuses) appStatus.trigger(status);
  };
  return { clock, api, service, report };
}

it('lets the connection sleep with the app, but not for a short look elsewhere', async () => {
  const { clock, api, service, report } = setUp();
  report('Foreground', 'Background', 'Suspending');
  expect(service.appStatus.value).toBe('Suspended');
  await clock.pass(900);
  report('Foreground');
  await clock.pass(2000);
  expect(api.suspend).not.toHaveBeenCalled();
  expect(api.forceRecheck).toHaveBeenCalledOnce();

  report('Suspended');
  await clock.pass(1000);
  expect(api.suspend).toHaveBeenCalledWith('native app status');
  report('Background');
  expect(api.resume).toHaveBeenCalledOnce();
});

it('checks the connection when the app says again that it is in use', () => {
  const { api, report } = setUp();
  report('Background', 'Background');
  expect(api.forceRecheck).not.toHaveBeenCalled();
  report('Foreground', 'Foreground');
  expect(api.forceRecheck).toHaveBeenCalledOnce();
});
