import { signal } from '@angular/core';
import { expect, it, vi } from 'vitest';
import type { AllCallMedia, MediaStreamType } from '#features/webrtc/contract/media';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import type { CallDeviceSettings } from '../contract/call-control-settings';
import { webRtcSettings } from '../testing';
import { decideOpening, getOpenForCallMode, type OpeningRules } from './decide';
import { determineCurrentState, type ObservedCalls } from './observe-calls';
import { OpenActiveCallsServiceImpl } from './open-active-calls-service';

const quiet = { ringingWebRtc: false, ringingNonWebRtc: false };
const audio: ObservedCalls = {
  ...quiet,
  userMediaConsumerId: 1,
  localStreamType: 'Audio',
  remoteStreamType: 'Audio',
};
const anyCall: OpeningRules = { mode: 'All', ringing: true };
const window = (visualChange: boolean) => ({ reason: 'call with local stream changed', visualChange });

it.each<[string, Partial<ObservedCalls>, Partial<ObservedCalls>, OpeningRules, object | undefined, boolean?]>(
  [
    ['an audio call begins', quiet, audio, { mode: 'WebRtc', ringing: false }, window(false)],
    ['an audio call begins', quiet, audio, { mode: 'VideoScreen', ringing: true }, undefined],
    ['an audio call begins', quiet, audio, { mode: 'None', ringing: true }, undefined],
    ['an audio call begins', quiet, audio, anyCall, undefined, true],
    [
      'a camera begins',
      audio,
      { ...audio, remoteStreamType: 'Video' },
      { mode: 'VideoScreen', ringing: false },
      window(true),
    ],
    ['a camera begins', audio, { ...audio, remoteStreamType: 'Video' }, anyCall, window(true), true],
    ['a camera ends', { ...audio, localStreamType: 'Video' }, audio, anyCall, undefined],
    ['nothing changes', audio, audio, anyCall, undefined],
    [
      'this client rings',
      quiet,
      { ringingWebRtc: true },
      { mode: 'None', ringing: true },
      { reason: 'ringing webrtc call', visualChange: false },
    ],
    ['this client rings', quiet, { ringingWebRtc: true }, { mode: 'All', ringing: false }, undefined],
    [
      'a desk phone rings',
      quiet,
      { ringingNonWebRtc: true },
      anyCall,
      { reason: 'ringing non webrtc call', visualChange: false },
    ],
    ['a desk phone rings', quiet, { ringingNonWebRtc: true }, { mode: 'WebRtc', ringing: true }, undefined],
    ['it stops ringing', { ringingWebRtc: true }, quiet, anyCall, undefined],
  ],
)('when %s: from %j to %j with %j', (_what, before, now, rules, expected, isShown = false) => {
  expect(decideOpening({ ...quiet, ...before }, { ...quiet, ...now }, rules, isShown)).toEqual(expected);
});

it.each<[Partial<CallDeviceSettings>, object, OpeningRules]>([
  [{}, {}, { mode: 'WebRtc', ringing: true }],
  [{ type: 'Phone' }, {}, { mode: 'All', ringing: true }],
  [{}, { embedded: true }, { mode: 'All', ringing: true }],
  [{ openActiveCallsForCalls: 'All' }, { simpleUi: true }, { mode: 'WebRtc', ringing: false }],
  [
    { openActiveCallsForCallsOnSmall: 'None', openActiveCallsRingingOnSmall: false },
    { smallLayout: true },
    { mode: 'None', ringing: false },
  ],
])('with the settings %j and %j, it opens for %j', (settings, surroundings, expected) => {
  const usual = { simpleUi: false, smallLayout: false, embedded: false };
  expect(getOpenForCallMode({ ...webRtcSettings, ...settings }, { ...usual, ...surroundings })).toEqual(
    expected,
  );
});

const media = (consumer: number, type?: MediaStreamType): AllCallMedia => ({
  currentUserMediaConsumerId: consumer,
  callMedia: new Map([[consumer, { local: { state: { type, mute: false, playingAnnouncement: false } } }]]),
});

it('takes a resumed call for the one that was held', () => {
  const open = determineCurrentState({ ...quiet }, media(1, 'Audio'), quiet);
  const held = determineCurrentState(open, media(2), quiet);
  expect([open.userMediaConsumerId, held.userMediaConsumerId, held.localStreamType]).toEqual([
    1,
    1,
    undefined,
  ]);
  expect(determineCurrentState(held, media(2, 'Audio'), quiet).userMediaConsumerId).toBe(2);
});

function setUp({
  desktop = true,
  prefersTab = false,
  callWindowOpen = false,
  stayInBackground = false,
  isTalkSeen = true,
} = {}) {
  const back = signal<unknown>(undefined);
  const layoutInfo = signal({ visible: true });
  const calls = { appType: { name: 'ActiveCallsApp' }, backToTarget: back, focus: vi.fn(), layoutInfo };
  const notes = { appType: { name: 'Notes' } };
  const centerChanged = new EventDispatcher<unknown>();
  // The window with the calls has only them in its center, seen or unseen.
  let center: unknown = desktop ? calls : notes;
  const show = (app: unknown) => {
    center = app;
    centerChanged.trigger(app);
  };
  calls.focus.mockImplementation(() => show(calls));
  const layout = {
    centerAppRef: () => center,
    smallLayout: () => false,
    awaitFullyLoaded: async () => {},
    getAppRef: () => calls,
    onCenterAppRefChange: centerChanged,
  };
  const showCallWindow = vi.fn(async () => {});
  const openInMainWindow = vi.fn();
  const windows = {
    showCallWindow,
    callWindowVisibilityChanged: new DataEventDispatcher(callWindowOpen),
    onTqWindowListChange: new DataEventDispatcher(1),
  };
  const ringingWebRtc = new DataEventDispatcher(false);
  const allCallMedia = new DataEventDispatcher<AllCallMedia>({ callMedia: new Map() });
  const repairNoAudioHeadset = vi.fn();
  const service = new OpenActiveCallsServiceImpl({
    window: desktop ? 'Call' : 'Browser',
    layout: layout as never,
    types: { getAppType: () => ({}) as never },
    appSettings: { preferActiveCallsAsTab: new DataEventDispatcher(prefersTab) as never },
    uiMode: { simpleUi: new DataEventDispatcher(false) },
    deviceSettings: { callDeviceSettings: new DataEventDispatcher(webRtcSettings) },
    calls: {
      ringingWebRtc,
      ringingNonWebRtc: new DataEventDispatcher(false),
      onRemoteCallInitiated: new EventDispatcher(),
    },
    audioConfigs: { repairNoAudioHeadset },
    windows: desktop ? (windows as never) : undefined,
    openInMainWindow: desktop ? openInMainWindow : undefined,
    externalConfig: new DataEventDispatcher({ stayInBackground }),
    isTalkSeen: () => isTalkSeen,
    media: { allCallMedia },
  });
  return {
    service,
    ringingWebRtc,
    allCallMedia,
    showCallWindow,
    repairNoAudioHeadset,
    focus: calls.focus,
    openTab: desktop ? openInMainWindow : calls.focus,
    back,
    show,
    notes,
    calls,
  };
}

it.each([
  ['the call window', {}, [1, 0]],
  ['nothing else than the open call window', { callWindowOpen: true }, [0, 0]],
  ['nothing where the application is to stay in the background', { stayInBackground: true }, [0, 0]],
  ['a tab for who prefers it', { prefersTab: true }, [0, 1]],
  ['a tab in a browser', { desktop: false }, [0, 1]],
])('shows a ringing call in %s', async (_what, around, expected) => {
  const { ringingWebRtc, showCallWindow, openTab, repairNoAudioHeadset } = setUp(around);
  ringingWebRtc.trigger(true);
  await Promise.resolve();
  expect([showCallWindow.mock.calls.length, openTab.mock.calls.length]).toEqual(expected);
  expect(repairNoAudioHeadset).toHaveBeenCalledOnce();
});

it('brings the call window forward for a talk that nothing else shows', () => {
  const around = { prefersTab: true, callWindowOpen: true };
  const opened = [true, false].map((isTalkSeen) => {
    const { allCallMedia, showCallWindow } = setUp({ ...around, isTalkSeen });
    allCallMedia.trigger(media(1, 'Audio'));
    return showCallWindow.mock.calls.length;
  });
  expect(opened).toEqual([0, 1]);
});

it('leads back from the tab until the user goes elsewhere', async () => {
  const { service, back, show, notes } = setUp({ desktop: false });
  expect(service.openActiveCalls('NavigationOpenTabClick')).toBe(true);
  await Promise.resolve();
  expect(back()).toBe(notes);
  show(notes);
  expect(back()).toBeUndefined();
});

it('comes forward where something else lies over the center', async () => {
  const { service, focus, show, calls } = setUp({ desktop: false });
  show(calls);
  service.openActiveCalls('CallBannerClick');
  await Promise.resolve();
  expect(focus).not.toHaveBeenCalled();
  calls.layoutInfo.set({ visible: false });
  service.openActiveCalls('CallBannerClick');
  await Promise.resolve();
  expect(focus).toHaveBeenCalledOnce();
});

it.each([
  ['OpenOnEmpty', false, [0, 0]],
  ['QuickbarButton', false, [1, 0]],
  ['NavigationOpenTabClick', false, [0, 1]],
  ['CallBannerClick', false, [0, 1]],
  ['CallBannerClick', true, [1, 0]],
  ['RemoteCallInitiated', false, [0, 0]],
] as const)(
  'opens for %s what fits, with a call window behind others: %s',
  async (source, callWindowOpen, expected) => {
    const { service, showCallWindow, openTab } = setUp({ prefersTab: true, callWindowOpen });
    service.openActiveCalls(source);
    await Promise.resolve();
    expect([showCallWindow.mock.calls.length, openTab.mock.calls.length]).toEqual(expected);
  },
);
