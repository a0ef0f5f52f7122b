import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { SipPhone } from '#api/messages/devices';
import type { RouteSettings } from '#api/messages/routes';
import type { MediaDevice } from '#features/webrtc/contract/media';
import { RejectionReason } from '#foundation/contract/errors';
import { SettableDataEventDispatcher } from '#foundation/contract/events';
import { getWebRtcSipPhones } from '../shared/own-phones';
import { now, openLeg, ownPhone, serverCall, setUpCalls } from '../testing';
import type { CarriedCall } from './carried-call';
import { choosePhone } from './choose-phone';

const [app, mobile, desk] = [
  SipPhone.of({ id: 1, appDevice: true }),
  SipPhone.of({ id: 2, mobileAppDevice: true }),
  SipPhone.of({ id: 3 }),
];
const ids = (phones: readonly { id: number }[]) => phones.map(({ id }) => id);

describe('the phone in this client', () => {
  it.each([
    ['those that the user has chosen', [desk], {}, [3]],
    ['those meant for it', [], {}, [1]],
    ['those for mobiles in the shell of one', [], { phoneShell: true }, [2]],
  ])('can be %s', (_name, webRtcEnabledSipPhones, options, expected) => {
    const webRtcSipPhones = [app, mobile, desk];
    expect(ids(getWebRtcSipPhones({ webRtcEnabledSipPhones }, { webRtcSipPhones }, options))).toEqual(
      expected,
    );
  });

  it('can be any to call from, though it rings for none', () => {
    const all = { webRtcSipPhones: [desk] };
    const none = { webRtcEnabledSipPhones: [] };
    expect(ids(getWebRtcSipPhones(none, all))).toEqual([3]);
    expect(getWebRtcSipPhones(none, all, { onlyAppDevices: true })).toEqual([]);
  });

  const routes = [{ routeId: 7, deviceSettings: [{ deviceId: 9 }, { deviceId: 2 }] }] as RouteSettings[];
  it.each([
    ['the chosen one', [app, mobile], { webRtcSelectedPhone: mobile }, mobile],
    ['no other than the chosen one', [app], { webRtcSelectedPhone: mobile }, 'warn.sipPhone.chosenOffline'],
    ['one of the active line', [app, mobile], { activeRouteId: 7 }, mobile],
    ['the first one', [app, mobile], { activeRouteId: 8 }, app],
    ['nothing', [], {}, 'warn.sipPhone.notAvailable'],
  ])('calls from %s', (_name, phones, settings, expected) => {
    expect(choosePhone(phones, settings, routes)).toBe(expected);
  });
});

describe('the registration', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  it('follows the device that the user phones with, after the last call', () => {
    const { controller, device, legs } = setUpCalls();
    expect(controller.registerIncomingCalls).toHaveBeenCalledWith({
      deviceIds: [101],
      autoAnswerAllowed: false,
    });
    legs.trigger([openLeg()]);
    device.trigger({ ...device.value!, type: 'Phone' });
    expect(controller.unregisterIncomingCalls).not.toHaveBeenCalled();
    legs.trigger([openLeg({ terminated: true })]);
    expect(controller.unregisterIncomingCalls).toHaveBeenCalled();
  });

  it('is waited for by calls, though not for ever', async () => {
    const { control, controller, device } = setUpCalls();
    controller.registeredDeviceIds.trigger([]);
    const call = control.initiateCall({ number: '12' });
    await vi.advanceTimersByTimeAsync(1000);
    expect(controller.makeCall).not.toHaveBeenCalled();
    controller.registeredDeviceIds.trigger([101]);
    await vi.advanceTimersByTimeAsync(250);
    await call;
    expect(controller.makeCall).toHaveBeenCalledOnce();

    controller.registeredDeviceIds.trigger([]);
    const failure = expect(control.awaitWebrtcAvailable()).rejects.toThrow();
    await vi.advanceTimersByTimeAsync(5250);
    await failure;
    device.trigger({ ...device.value!, type: 'Phone' });
    expect(await control.awaitWebrtcAvailable()).toBe(false);
  });

  it('tells for as long as it is refused that no call comes', () => {
    const { controller, surroundings } = setUpCalls();
    const { publishWarn, remove } = vi.mocked(surroundings.notifications);
    for (const status of ['Error', 'Error'] as const) controller.serverStatus.trigger(status);
    expect([publishWarn.mock.calls.length, remove.mock.calls]).toEqual([1, []]);
    controller.serverStatus.trigger('Ready');
    expect(remove).toHaveBeenCalledWith('warning');
  });

  it('goes back to the standard microphone, and says when that fails too', async () => {
    const { surroundings, device, audioDevices, microphoneChanged } = setUpCalls();
    const { settings, userMedia, notifications } = surroundings;
    const use = (audioInputDevice: MediaDevice) => device.trigger({ ...device.value!, audioInputDevice });
    const microphone = (deviceId: string, label: string): MediaDevice => ({
      deviceId,
      label,
      groupId: '',
      kind: 'audioinput',
      defaultDevice: !deviceId,
    });
    const [standard, headset] = [microphone('', 'Standard'), microphone('h', 'Headset')];
    audioDevices.trigger({ audioInputs: [standard, headset], audioOutputs: [] });
    const busy = RejectionReason.from('x', { titleKey: 'error.media.accessMic' });
    const blocked = RejectionReason.from('x', { titleKey: 'error.media.accessMic.notAllowed' });
    const check = async (device: MediaDevice, problem: unknown) => {
      vi.mocked(userMedia.ensureMediaAccess).mockResolvedValue(problem);
      use(device);
      microphoneChanged.trigger();
      await vi.advanceTimersByTimeAsync(0);
    };

    await check(headset, busy);
    expect(settings.updateSettings).toHaveBeenCalledWith({ audioInputDeviceId: '' });
    expect(notifications.publishError).not.toHaveBeenCalled();

    await check(standard, blocked);
    await check(standard, blocked);
    const title = { key: 'callControlService.webrtcEnableFailed', args: 'Standard' };
    expect(vi.mocked(notifications.publishError).mock.calls).toEqual([
      [blocked, title, undefined, blocked.titleKey],
    ]);
  });
});

it('fetches the talk back that it carried when its window crashed, and nothing else', async () => {
  vi.useFakeTimers({ now });
  onTestFinished(() => void vi.useRealTimers());
  const carried = new SettableDataEventDispatcher<CarriedCall | null>(async (value) => value);
  const before = setUpCalls({}, { carried });
  carried.trigger(null);
  await vi.runAllTimersAsync();
  before.legs.trigger([openLeg({ localMute: true })]);
  await vi.runAllTimersAsync();
  expect(carried.value).toEqual({ callId: '17_0', muted: true });

  const after = setUpCalls({}, { carried });
  after.push(serverCall({ callId: '18_0', status: 'Open' }), serverCall({ status: 'Open' }));
  await vi.advanceTimersByTimeAsync(1000);
  expect(after.controller.makeCall.mock.calls).toMatchObject([
    [ownPhone, { targetNumber: '*898*17', muted: true }],
  ]);
  after.legs.trigger([openLeg()]);
  after.legs.trigger([]);
  await vi.runAllTimersAsync();
  expect(carried.value).toBeNull();
});
