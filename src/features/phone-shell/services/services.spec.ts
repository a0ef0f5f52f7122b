import { firstValueFrom, NEVER, Subject } from 'rxjs';
import { expect, it, test, vi } from 'vitest';
import { EntityDisplay } from '#api/messages/data-access';
import { SimulatedClock } from '#api/transport/testing';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import { MobileLocalAddressbookDriver } from '../contacts/mobile-addressbook';
import { NativeThirdPartyLoginService } from '../login/third-party-login';
import { CallMediaServiceBridge, type IpcAllCallMedia } from './call-media-service-bridge';
import { InitPromiseHelper } from './init-promise-helper';
import { NativeEntityDisplayService } from './native-displays';
import { NativeRightsServiceBridge } from './native-rights';
import { usesNativeService } from './native-services';
import { NativePinchGestureService } from './pinch-gestures';
import { type IpcUserMediaStreams, UserMediaServiceBridge } from './user-media-service-bridge';

it('the contacts of the phone are one address book', async () => {
  const contact = { identifier: '1', phoneNumbers: ['1', '2', '3', '4'], emailAddresses: ['a@b'] };
  const driver = new MobileLocalAddressbookDriver(
    {
      contactsRevision: new EventDispatcher(),
      findByNumber: async () => ({ ...contact, organizationName: 'Berg' }),
      findByText: async () => ({ contacts: [{ ...contact, firstName: 'Ina' }], haveMore: true }),
    },
    'Phone',
    () => {},
  );
  const provider = await driver.createProvider('p');
  expect(driver.available.value).toEqual([]);
  expect(await provider.findByNumber('1', [], new Map())).toMatchObject({
    entryType: 'Company',
    companyName: 'Berg',
    address: { phone3: '3', email: 'a@b' },
  });
  const found = await firstValueFrom(provider.findByText('i', undefined, 0, 10, true, new Map()));
  expect(found).toMatchObject({ haveMore: true, imagesLoaded: true, list: [{ entryType: 'Person' }] });
  expect(found.fullCount).toBeUndefined();
  await provider.onDestroy();
  expect(driver.available.value).toHaveLength(1);
});

test.each([
  [{ success: true, aborted: false }, 'loggedIn'],
  [{ success: false, aborted: true }, 'closed'],
  [{ success: false, aborted: false }, 'refused'],
] as const)('a login in a window of the phone that ends with %j was %s', async (result, expected) => {
  const thirdPartyLoginResult = new EventDispatcher<typeof result>();
  const openThirdPartyLoginWindow = vi.fn(async () => {});
  const login = new NativeThirdPartyLoginService({
    thirdPartyLoginResult,
    openThirdPartyLoginWindow,
  } as never);
  const end = login.openPage('https://provider/');
  await Promise.resolve();
  thirdPartyLoginResult.trigger(result);
  expect(await end).toBe(expected);
});

it('the phone looks for gestures where somebody wants them, and nowhere else', () => {
  const onPinchGesture = new EventDispatcher<never>();
  const areas: unknown[][] = [];
  const setAcceptedPinchGestures = (accepted: { areas: readonly unknown[] }) =>
    void areas.push([...accepted.areas]);
  const service = new NativePinchGestureService({ onPinchGesture, setAcceptedPinchGestures });
  const pinch = vi.fn();
  const detector = service.newPinchGestureDetector(pinch);
  detector.area = { x: 1, y: 2, width: 3, height: 4, zindex: 5 };
  onPinchGesture.trigger({
    areaIds: ['other', detector.id],
    mode: 'Move',
    scale: 2,
    centerX: 0,
    centerY: 0,
  } as never);
  expect(pinch).toHaveBeenCalledWith({ mode: 'Move', scale: 2, centerX: 0, centerY: 0 });
  detector.destroy(detector);
  expect(areas.at(1)).toEqual([
    { areaId: detector.id, zindex: 5, area: { x: 1, y: 2, width: 3, height: 4 } },
  ]);
  expect(areas.at(-1)).toEqual([]);
});

it('waiters pass once it has begun, and wait for the next beginning', async () => {
  const helper = new InitPromiseHelper();
  const passed = vi.fn();
  const first = helper.awaitInitialized().then(passed);
  await Promise.resolve();
  expect(passed).not.toHaveBeenCalled();
  helper.resolveInitialized();
  helper.resolveInitialized();
  await first;
  await helper.awaitInitialized();
  helper.resetInitialized();
  void helper.awaitInitialized().then(passed);
  await new Promise((resolve) => setTimeout(resolve));
  expect(passed).toHaveBeenCalledOnce();
});

it("rights come from the shell, where it has the user's connection", () => {
  const bridge = {
    onRightsInternal: new DataEventDispatcher<{ userRights: string[] }>(),
    onUser: new DataEventDispatcher(),
    serverApiVersionInternal: new DataEventDispatcher<string>(),
    onStatus: new DataEventDispatcher<object>({ userVisibleGroupIds: [1] }),
  };
  const rights = new NativeRightsServiceBridge(bridge as never);
  const published = vi.fn();
  rights.onRights.on(published);
  bridge.onRightsInternal.trigger({ userRights: ['XmppSend'] });
  bridge.onRightsInternal.trigger({ userRights: ['XmppSend'] });
  expect(published).toHaveBeenCalledTimes(2);
  expect(rights.hasRight('XmppSend')).toBe(true);
  expect([rights.userVisibleGroupIds, rights.userMemberGroupIds]).toEqual([new Set([1]), undefined]);
  expect(rights.serverApiVersionGreaterOrEqual('9.0')).toBeUndefined();
  bridge.serverApiVersionInternal.trigger('9.1');
  expect(['9.0.1', '9.1.0'].map((version) => rights.serverApiVersionGreaterOrEqual(version))).toEqual([
    true,
    false,
  ]);
});

it('names that one side has learnt reach the other, but do not come back', async () => {
  const clock = new SimulatedClock();
  const onAdded = new EventDispatcher<readonly EntityDisplay[]>();
  const known = EntityDisplay.of({ type: 'Route', id: 1, fullDisplay: 'Sales', shortDisplay: 'S' });
  const add = vi.fn(() => true);
  const addEntityDisplays = vi.fn();
  const bridge = {
    onEntityDisplays: () => NEVER,
    getNativeEntityDisplays: async () => ({ types: [] }),
    addEntityDisplays,
  };
  const cache = { onAdded, add, get: (_: string, id: unknown) => (id === 1 ? known : undefined) };
  const service = new NativeEntityDisplayService(cache as never, bridge, clock);
  service.updateFromNative({
    types: [{ overwrite: false, display: EntityDisplay.of({ ...known, shortDisplay: 'Sa' }) }],
  });
  expect(add).not.toHaveBeenCalled();
  service.updateFromNative({
    types: [{ overwrite: false, display: EntityDisplay.of({ type: 'Route', id: 2 }) }],
  });
  expect(add).toHaveBeenCalledOnce();
  onAdded.trigger([known]);
  onAdded.trigger([known]);
  await clock.pass(1);
  expect(addEntityDisplays).toHaveBeenCalledExactlyOnceWith({ types: [{ overwrite: true, display: known }] });
});

it('a service of the shell is used with those that it needs', () => {
  const features = { isEnabled: () => true };
  const uses = (offered: object, inPhone = true) =>
    usesNativeService('callControlSettingsService', features, offered, inPhone);
  const all = {
    callControlSettingsService: true,
    rightsService: true,
    voipSettingsInfoService: true,
    notificationService: true,
  };
  expect([uses(all), uses(all, false), uses({})]).toEqual([true, false, false]);
  expect(() => uses({ callControlSettingsService: true })).toThrow(
    'No native CallControlSettingsServiceBridge without native rightsservice',
  );
});

it('a call that was muted stays so, whatever the phone opens for it', async () => {
  const opened = new Subject<IpcUserMediaStreams>();
  const bridge = {
    openUserMediaIpc: () => opened,
    fetchIdCounterStart: async () => 7,
    onShouldReenumerate: new EventDispatcher(),
  };
  const service = new UserMediaServiceBridge(bridge as never, { reenumerateAfterOpen: async () => {} });
  await Promise.resolve();
  const id = service.newUserMediaConsumerId();
  expect(id).toBe(7);
  const values: unknown[] = [];
  const end = vi.fn();
  service
    .openUserMedia('call', id, 'Audio')
    .subscribe({ next: ({ type, mute }) => values.push([type, mute]), complete: end });
  await vi.waitFor(() => expect(opened.observed).toBe(true), { timeout: 10_000 });
  const audio = {
    local: true,
    kind: 'Audio',
    trackId: 'a',
    trackKind: 'audio',
    direction: 'SendRecv',
  } as const;
  const open = (type: 'Audio' | 'Video') =>
    opened.next({ type, mute: false, screenShareAudio: false, audio });
  open('Audio');
  service.setLocalMute(id, true);
  open('Video');
  expect(values).toEqual([
    ['Audio', false],
    ['Audio', true],
    ['Video', true],
  ]);
  // Another call takes the microphone.
  opened.complete();
  expect(end).toHaveBeenCalledOnce();
});

it('the page sees the pictures of a call that the phone carries', async () => {
  const allCallMediaIpc = new DataEventDispatcher<IpcAllCallMedia>();
  const service = new CallMediaServiceBridge({ allCallMediaIpc } as never);
  const video = {
    local: false,
    kind: 'Video',
    trackId: 'v',
    trackKind: 'video',
    direction: 'RecvOnly',
    track: { id: 'v', kind: 'video' },
  } as const;
  const participant = {
    participantId: '1',
    me: false,
    local: false,
    videoVisible: true,
    screenVisible: false,
  };
  const media = {
    conference: false,
    streams: [{ ...participant, video }],
    streamDescriptorPerMid: {},
    remoteParticipants: {},
  };
  const state = { hold: false, mute: false, ringing: false };
  allCallMediaIpc.trigger({ callMedia: { 12: { remote: { state, media } } } });
  const shown = () => service.allCallMedia.value?.callMedia.get(12)?.remote?.media?.streams[0]?.video?.track;
  expect((await vi.waitUntil(shown)).kind).toBe('video');
});
