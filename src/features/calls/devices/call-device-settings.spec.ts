/*
 * Checks the rules for choosing a call device, first as tables on the pure functions and then
 * through a real CallControlSettingsServiceImpl. The tables share one set of possible devices,
 * which a row can partly replace. For the service, setUp supplies a test store and dispatchers in
 * place of server, rights and WebRTC; nothing is decided until start has offered devices and
 * reported the rights as known. After that the tests compare callDeviceSettings, which is in
 * effect, with callControlSettings, which is stored.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { BridgeDevice, Route, SipPhone } from '#api/contract/messages';
import { RouteSettings } from '#api/messages/routes';
import { VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import { createTestStore } from '#features/settings/shared/testing';
import type { MediaDevice, UserMediaDevices } from '#features/webrtc/contract/media';
import type { WebRtcSettingsInfo } from '#features/webrtc/contract/webrtc';
import { systemClock } from '#foundation/clock';
import { DataEventDispatcher } from '#foundation/contract/events';
import type {
  AvailableCallDeviceSettings,
  PersistedCallControlSettings,
} from '../contract/call-control-settings';
import { customAudioConfigs } from './audio-configs';
import { CallControlSettingsServiceImpl } from './call-control-settings-service';
import { acceptedChoice, fixCallDeviceType, validCallDevice } from './device-choice';

type Choice = PersistedCallControlSettings;

/**
 * The appDevice flag makes 101 a phone of this client, so of the two SIP phones only 151 counts as
 * a desk phone.
 */
const ownPhone = SipPhone.of({ id: 101, appDevice: true });
const deskPhone = SipPhone.of({ id: 151 });
const mobile = BridgeDevice.of({ id: 201 });

const everything: AvailableCallDeviceSettings = {
  deviceTypes: ['WebRTC', 'Phone', 'Mobile', 'External'],
  sipPhones: [deskPhone],
  bridgeDevices: [mobile],
  sipClients: [],
  externalNumber: true,
  activeRoutes: [],
  webRtcTypes: ['Audio'],
  webRtcSipPhones: [ownPhone],
};

// A row holds the choice, whether it is valid, and what replaces parts of everything. A selected
// phone that is not registered makes WebRTC invalid, but an unknown one such as 999 is ignored if
// another is registered. Phone works without an id or with 0, yet not with a wrong one; Mobile
// needs an id, and External a number that is not blank.
it.each<[Choice, boolean, Partial<AvailableCallDeviceSettings>?]>([
  [{}, false],
  [{ type: 'WebRTC' }, true],
  [{ type: 'WebRTC' }, false, { webRtcSipPhones: [] }],
  [{ type: 'WebRTC', webRtcSelectedSipPhoneId: 101 }, true],
  [{ type: 'WebRTC', webRtcSelectedSipPhoneId: 101, webRtcRegisteredSipPhoneIds: [102] }, false],
  [{ type: 'WebRTC', webRtcSelectedSipPhoneId: 999, webRtcRegisteredSipPhoneIds: [101] }, true],
  [{ type: 'Phone' }, true],
  [{ type: 'Phone', sipPhoneId: 0 }, true],
  [{ type: 'Phone', sipPhoneId: 999 }, false],
  [{ type: 'Phone', sipPhoneId: 151 }, false, { deviceTypes: ['WebRTC'] }],
  [{ type: 'Mobile' }, false],
  [{ type: 'Mobile', bridgeDeviceId: 201 }, true],
  [{ type: 'SipClient', sipClientId: 201 }, false],
  [{ type: 'External', externalNumber: ' ' }, false],
  [{ type: 'External', externalNumber: '0171 1' }, true],
])('calling with %j is possible: %s', (choice, expected, available = {}) => {
  expect(validCallDevice(choice, { ...everything, ...available })).toBe(expected);
});

// The order of preference shows in the rows: this client, then a desk phone, then the first
// mobile. Ids of the choice that do not fit stay in it, as 999 does. In the last row External is
// offered, but the choice has no number, so no type is left.
it.each<[string, Choice, Choice, Partial<AvailableCallDeviceSettings>?]>([
  ['the choice', { type: 'Phone', sipPhoneId: 151 }, { type: 'Phone', sipPhoneId: 151 }],
  [
    'this client without the phone that it is not',
    { type: 'WebRTC', webRtcSelectedSipPhoneId: 101, webRtcRegisteredSipPhoneIds: [102] },
    { type: 'WebRTC', webRtcRegisteredSipPhoneIds: [102] },
    { webRtcSipPhones: [ownPhone, SipPhone.of({ id: 102 })] },
  ],
  ['this client', { type: 'Mobile', bridgeDeviceId: 999 }, { type: 'WebRTC', bridgeDeviceId: 999 }],
  ['a desk phone', { type: 'WebRTC' }, { type: 'Phone' }, { webRtcSipPhones: [] }],
  [
    'the first mobile',
    { type: 'WebRTC' },
    { type: 'Mobile', bridgeDeviceId: 201 },
    { webRtcSipPhones: [], deviceTypes: ['Mobile', 'External'] },
  ],
  ['nothing', { type: 'WebRTC' }, {}, { deviceTypes: ['External'] }],
])('calls from %s', (_what, choice, expected, available = {}) => {
  // toEqual treats a key with the value undefined like a missing one, so a result may still carry
  // such keys.
  expect(fixCallDeviceType(choice, { ...everything, ...available })).toEqual(expected);
});

// The stored choice is Mobile with 201. Phone 999 does not exist, so type and device fall back to
// the stored ones, while the volume and even the unusable id are taken over. External without a
// number is kept, although it is not valid for calling.
it.each<[Choice, Choice]>([
  [
    { type: 'Phone', sipPhoneId: 999, audioOutputVolumePercent: 50 },
    { type: 'Mobile', bridgeDeviceId: 201, sipPhoneId: 999, audioOutputVolumePercent: 50 },
  ],
  // A deleted number must not come back.
  [{ type: 'External' }, { type: 'External' }],
])('of the choice %j, %j is stored', (choice, expected) => {
  expect(acceptedChoice(choice, { type: 'Mobile', bridgeDeviceId: 201 }, everything)).toEqual(expected);
});

const microphone = (deviceId: string): MediaDevice => ({
  deviceId,
  groupId: '',
  label: deviceId,
  kind: 'audioinput',
  defaultDevice: deviceId === 'default',
});

// Must be in place before setUp, because the service starts its timer for a slow store in the
// constructor.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Without an argument nobody is logged in, and the store delivers nothing until logIn. An empty
 * object is different: the user is logged in and has simply not chosen anything yet.
 */
function setUp(stored?: Choice) {
  const { store, logIn } = createTestStore(stored && { 'CallControlService.Settings': stored }, {
    loggedIn: !!stored,
  });
  const own = VoipSettingsInfoResponse.of({
    activeRouteId: 1001,
    devices: [ownPhone, deskPhone, mobile],
    routeSettings: [RouteSettings.of({ routeId: 1001, route: Route.of({ id: 1001 }) })],
  });
  const voipSettingsInfo = new DataEventDispatcher(own);
  const rights = {
    onInitDone: new DataEventDispatcher(false),
    onRights: new DataEventDispatcher(new Set()),
    hasRight: vi.fn(() => true),
  };
  const settings = new CallControlSettingsServiceImpl({
    store,
    voipSettings: { voipSettingsInfo },
    rights: rights as never,
    login: { onLoggedInChanged: new DataEventDispatcher('Authenticated' as const) },
    clock: systemClock,
  });
  const webRtc = new DataEventDispatcher<WebRtcSettingsInfo>();
  settings.follow(webRtc);
  // Stands for one report of the WebRTC phone. No phones also means no 'Audio', so that WebRTC
  // disappears from the device types altogether.
  const offer = (inputs: string[], phones = [ownPhone], enumerated = true) =>
    webRtc.trigger({
      serverSupport: true,
      availableDevices: phones,
      availableMediaStreamTypes: phones.length ? ['Audio'] : [],
      registeredDeviceIds: [],
      userMediaDevices: {
        enumerated,
        audioInputs: inputs.map(microphone),
        audioOutputs: [],
        videoInputs: [],
      } as Partial<UserMediaDevices> as UserMediaDevices,
    });
  // The rights come last, so the settings appear with the second step, when the devices are
  // already known.
  const start = () => {
    offer(['default', 'usb']);
    rights.onInitDone.trigger(true);
  };
  // Starts from own each time and not from the state told before: a call without dnd ends the
  // do-not-disturb state again.
  const tell = (state: Partial<VoipSettingsInfoResponse>) =>
    voipSettingsInfo.trigger(VoipSettingsInfoResponse.of({ ...own, ...state }));
  return { settings, store, logIn, offer, start, tell, rights };
}

it('knows the message of both states, though the server tells only one', async () => {
  const { settings, start, tell } = setUp({ type: 'WebRTC' });
  start();
  const messages = () => {
    const { dndMessage, onlineMessage } = settings.callDeviceSettings.value!;
    return [onlineMessage, dndMessage];
  };
  tell({ message: 'Im Büro' });
  // Storing is asynchronous. The message has to be in the store before the state changes, because
  // from then on the server no longer tells it.
  await vi.waitFor(() => expect(settings.callControlSettings.value.onlineMessage).toBe('Im Büro'));
  tell({ dnd: true, message: 'Termin' });
  // Holds at once, before the new message is stored: the one of the current state comes from the
  // server, the other from the store.
  expect(messages()).toEqual(['Im Büro', 'Termin']);
  await vi.waitFor(() => expect(settings.callControlSettings.value.dndMessage).toBe('Termin'));
  tell({ message: 'Im Büro' });
  expect(messages()).toEqual(['Im Büro', 'Termin']);
});

it('makes all early changes in one step, and each later one at once', async () => {
  const { settings, start } = setUp({ type: 'Phone', sipPhoneId: 151, externalNumber: '0171 1' });
  const seen: unknown[] = [];
  settings.callDeviceSettings.on(({ type, audioOutputVolumePercent }) =>
    seen.push([type, audioOutputVolumePercent]),
  );
  // Made before start, so both have to wait. The stored number makes External possible once the
  // devices are known.
  const changes = [
    settings.updateSettings({ type: 'Mobile', bridgeDeviceId: 201 }),
    settings.updateSettings({ type: 'External', audioOutputVolumePercent: 30, sipPhoneId: undefined }),
  ];
  start();
  await Promise.all(changes);
  // 'Mobile' must not appear in between, because both changes are stored together. The first entry
  // is the old choice with the default volume.
  expect(seen).toEqual([
    ['Phone', 100],
    ['External', 30],
  ]);
  // The bridge device of the first change survives, as the second did not mention it; sipPhoneId
  // was removed by its explicit undefined.
  expect(settings.callControlSettings.value).toEqual({
    type: 'External',
    externalNumber: '0171 1',
    bridgeDeviceId: 201,
    audioOutputVolumePercent: 30,
  });
  await settings.setDeviceType('Phone');
  expect(settings.callDeviceSettings.value).toMatchObject({ type: 'Phone', activeRoute: { id: 1001 } });
  await expect(settings.setDeviceType('SipClient')).rejects.toThrow('no device');
});

it('offers this client only to those who may phone with it', async () => {
  const { settings, start, rights } = setUp({ type: 'WebRTC' });
  rights.hasRight.mockReturnValue(false);
  start();
  expect(settings.availableCallDeviceSettings.value?.deviceTypes).toEqual(['Phone', 'Mobile', 'External']);
  await expect(settings.setDeviceType('WebRTC')).rejects.toThrow('no device');
  rights.hasRight.mockReturnValue(true);
  // The content of the set does not matter, since hasRight answers for itself; the event only
  // makes the service ask again. The stored type is still WebRTC and takes effect without a new
  // choice.
  rights.onRights.trigger(new Set());
  expect(settings.callDeviceSettings.value?.type).toBe('WebRTC');
});

it('keeps the choice while it is impossible', async () => {
  const { settings, start, offer } = setUp({ type: 'WebRTC', audioInputDeviceId: 'usb' });
  start();
  const now = () => {
    const { type, audioInputDevice } = settings.callDeviceSettings.value!;
    return [type, audioInputDevice?.deviceId];
  };
  expect(now()).toEqual(['WebRTC', 'usb']);
  const changed = vi.fn();
  settings.webRtcInputDevicesUpdated.on(changed);
  // Takes away both the phone and the chosen microphone, so type and input device have to be
  // replaced at the same time.
  offer(['default'], []);
  expect(now()).toEqual(['Phone', 'default']);
  offer(['default', 'usb']);
  expect(now()).toEqual(['WebRTC', 'usb']);
  // Once from usb to default and once back. The listener was added after start, and the first
  // settings would not have counted anyway.
  expect(changed).toHaveBeenCalledTimes(2);
  expect(settings.callControlSettings.value).toEqual({ type: 'WebRTC', audioInputDeviceId: 'usb' });
});

it('starts without a slow store, and does not overwrite what it holds', async () => {
  const { settings, start, logIn } = setUp();
  start();
  // Devices and rights are known, but the stored choice might still arrive, so nothing is
  // published yet.
  expect(settings.callDeviceSettings.value).toBeUndefined();
  vi.advanceTimersByTime(2000);
  expect(settings.callDeviceSettings.value?.type).toBe('WebRTC');
  // Cannot finish before logIn, as the store has to deliver its value before it can be changed.
  const change = settings.updateSettings({ audioOutputVolumePercent: 10 });
  logIn();
  await change;
  // The type WebRTC, which was used in the meantime, was only a replacement and must not end up in
  // the store.
  expect(settings.callControlSettings.value).toEqual({ audioOutputVolumePercent: 10 });
});

it('names no audio devices before the browser has looked for them', () => {
  const { settings, offer } = setUp({});
  const seen: unknown[] = [];
  settings.availableAudioDevices.on(({ audioInputs }) =>
    seen.push(audioInputs.map(({ deviceId }) => deviceId)),
  );
  // The empty list of a search that has not finished must not be published, or usb would look
  // newly plugged in afterwards. The rights are not needed for any of this.
  offer([], [ownPhone], false);
  offer(['default', 'usb']);
  expect(seen).toEqual([['default', 'usb']]);
});

it('remembers unplugged devices that a configuration names', async () => {
  const { settings, store, start, offer } = setUp({});
  const config = {
    configId: 'custom_1',
    label: 'Desk',
    custom: true,
    inputDeviceId: 'usb',
    outputDeviceId: '',
  };
  // Has to be stored before the devices change, because only devices named by a configuration are
  // remembered.
  await store.dataEvent(customAudioConfigs).set([config]);
  start();
  const gone = () => settings.unavailableAudioDevices.value?.audioInputs.map(({ deviceId }) => deviceId);
  // Step by step: all present; usb and other gone, but no configuration names other; usb still
  // remembered one round later; an empty list, which counts as no result and clears the memory;
  // usb back again.
  const seen = [['default', 'usb', 'other'], ['default'], ['default', 'new'], [], ['default', 'usb']].map(
    (inputs) => {
      offer(inputs);
      return gone();
    },
  );
  expect(seen).toEqual([[], ['usb'], ['usb'], [], []]);
});
