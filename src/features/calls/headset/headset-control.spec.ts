import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { AllCallMedia, MediaStreamType } from '#features/webrtc/contract/media';
import { systemClock } from '#foundation/clock';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import type {
  HeadsetAction,
  HeadsetActionType,
  HeadsetInfo,
  HeadsetList,
  HeadsetState,
} from '#host/contract/headsets';
import type { AudioDeviceConfig } from '../contract/audio-device-config';
import type { AudioDevices, CallDeviceSettings } from '../contract/call-control-settings';
import { type Call, type CallList, noActions } from '../contract/call-model';
import { HeadsetControlServiceImpl } from './headset-control-service';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const call = (actions = {}) => ({ callActionInfo: { ...noActions, ...actions } }) as Call;

function setUp() {
  const told: string[] = [];
  const tell = (name: string) =>
    vi.fn(async (value: unknown) => {
      told.push(`${name} ${value}`);
      return true;
    });
  const headset = (headsetId: string) =>
    ({
      headsetId,
      label: headsetId,
      warnings: [],
      audioInputDeviceId: `in${headsetId}`,
      audioOutputDeviceId: `out${headsetId}`,
    }) as unknown as HeadsetInfo;
  const headsets = {
    headsetList: new DataEventDispatcher<HeadsetList>({
      firstScanDone: true,
      scannedDrivers: [],
      headsets: ['1', '2', 'gone'].map(headset),
    }),
    onHeadsetState: new EventDispatcher<HeadsetState>(),
    onHeadsetAction: new EventDispatcher<HeadsetAction>(),
    setActiveHeadsetId: async (id: string | undefined) => void told.push(`active ${id}`),
    callOpen: tell('open'),
    listenForOffhook: tell('listen'),
    ringing: tell('ring'),
    silencedRinging: tell('silenced'),
    setMute: tell('mute'),
    setLocalHold: tell('hold'),
  };
  const device = (deviceId: string) => ({ deviceId });
  const callDeviceSettings = new DataEventDispatcher<CallDeviceSettings>();
  const select = (input: string, output = input) =>
    callDeviceSettings.trigger({
      audioInputDevice: device(`in${input}`),
      audioOutputDevice: device(`out${output}`),
    } as CallDeviceSettings);
  const calls = {
    ownActiveCalls: new DataEventDispatcher<CallList>(),
    currentWebRtcCall: new DataEventDispatcher<Call | undefined>(),
    heldWebRtcCall: new DataEventDispatcher<Call | undefined>(),
    ringingWebRtc: new DataEventDispatcher(false),
    silencedWebRtc: new DataEventDispatcher(false),
    acceptRinging: vi.fn(async () => true),
    rejectRinging: vi.fn(async () => true),
    hangupCurrentCall: vi.fn(async () => true),
    unhold: vi.fn(async () => true),
    muteLocal: vi.fn(async () => true),
    unmuteLocal: vi.fn(async () => true),
  };
  const allCallMedia = new DataEventDispatcher<AllCallMedia>({ callMedia: new Map() });
  const selectedConfig = new DataEventDispatcher<AudioDeviceConfig | undefined>();
  const dial = vi.fn();
  const publishError = vi.fn();
  const service = new HeadsetControlServiceImpl({
    clock: systemClock,
    calls: calls as never,
    media: { allCallMedia },
    settings: {
      callDeviceSettings,
      availableAudioDevices: new DataEventDispatcher({
        audioInputs: [device('in1')],
        audioOutputs: [device('out1'), device('out2')],
      } as unknown as AudioDevices),
    },
    audioConfigs: {
      selectedConfig,
      selectAudioConfigFromHeadsetId: async (headsetId) => {
        selectedConfig.trigger({ headsetId } as AudioDeviceConfig);
        select(headsetId);
      },
    },
    initiation: { call: dial },
    notifications: { publishError },
    headsets,
  });
  return {
    service,
    headsets,
    calls,
    select,
    dial,
    publishError,
    heard: async () => {
      await vi.advanceTimersByTimeAsync(0);
      return told.splice(0);
    },
    press: async (headsetActionType: HeadsetActionType, headsetId = '1') => {
      headsets.onHeadsetAction.trigger({ headsetId, headsetActionType });
      await vi.advanceTimersByTimeAsync(0);
    },
    talk: (type: MediaStreamType | undefined) => {
      const state = { type, mute: false, playingAnnouncement: false };
      allCallMedia.trigger({
        currentUserMediaConsumerId: 1,
        callMedia: new Map([[1, { local: { state } }]]),
      });
    },
  };
}

it('tells the headset in use what the calls do', async () => {
  const { heard, select, calls, talk, headsets, publishError } = setUp();
  select('1', '2');
  expect(await heard()).toEqual([]);
  select('1');
  calls.ringingWebRtc.trigger(true);
  expect(await heard()).toEqual(['active 1', 'ring true']);
  calls.ringingWebRtc.trigger(false);
  calls.currentWebRtcCall.trigger(call({ muteLocal: true }));
  talk('Audio');
  expect(await heard()).toEqual(['open true', 'ring false', 'mute true']);

  headsets.setLocalHold.mockRejectedValueOnce(new Error('busy'));
  const held = call({ localHold: true });
  calls.currentWebRtcCall.trigger(undefined);
  calls.heldWebRtcCall.trigger(held);
  calls.ownActiveCalls.trigger({ serverTime: 0, localTime: 0, calls: [held] });
  expect(await heard()).toEqual(['mute false']);
  expect(publishError).toHaveBeenCalledOnce();
  talk(undefined);
  // On hold, the call is open still.
  expect(await heard()).toEqual(['hold true']);
});

it('tells a headset that is taken in the middle of a call what the other one knew', async () => {
  const { heard, select, calls, talk } = setUp();
  select('1');
  calls.currentWebRtcCall.trigger(call({ muteLocal: true }));
  talk('Audio');
  expect(await heard()).toEqual(['active 1', 'open true', 'mute true']);
  select('2');
  expect(await heard()).toEqual(['active 2', 'open true', 'mute true']);
});

it('tells a headset that is plugged in while it rings', async () => {
  const { heard, calls, headsets } = setUp();
  await heard();
  headsets.ringing.mockResolvedValueOnce(false);
  calls.ringingWebRtc.trigger(true);
  expect(await heard()).toEqual([]);
  headsets.headsetList.trigger({ ...headsets.headsetList.value! });
  expect(await heard()).toEqual(['ring true']);
});

it('does with the calls what its buttons say', async () => {
  const { press, calls, dial } = setUp();
  calls.ringingWebRtc.trigger(true);
  await press('Pickup');
  expect(calls.acceptRinging).toHaveBeenCalledOnce();
  await press('Hangup');
  expect(calls.rejectRinging).toHaveBeenCalledOnce();
  calls.ringingWebRtc.trigger(false);
  calls.currentWebRtcCall.trigger(call());
  for (const button of ['Mute', 'UnMute', 'Hangup'] as const) await press(button);
  for (const action of [calls.muteLocal, calls.unmuteLocal, calls.hangupCurrentCall]) {
    expect(action).toHaveBeenCalledOnce();
  }
  calls.currentWebRtcCall.trigger(undefined);
  calls.heldWebRtcCall.trigger(call({ localHold: true }));
  await press('Pickup');
  expect(calls.unhold).toHaveBeenCalledOnce();
  expect(dial).not.toHaveBeenCalled();
});

it('dials when it is taken off the hook beside an open dial card', async () => {
  const { service, heard, press, dial } = setUp();
  service.registerCallOpenTriggerId('a', '12');
  await vi.advanceTimersByTimeAsync(300);
  service.registerCallOpenTriggerId('b', '143');
  service.registerCallOpenTriggerId('b', '999');
  expect(await heard()).toEqual(['listen true']);
  await press('Pickup');
  expect(dial).toHaveBeenCalledWith('143');
  expect(await heard()).toEqual(['active 1']);
  await vi.advanceTimersByTimeAsync(29_699);
  expect(await heard()).toEqual([]);
  await vi.advanceTimersByTimeAsync(1);
  expect(await heard()).toEqual(['listen false']);
  service.unregisterCallOpenTriggerId('a');
  expect(await heard()).toEqual(['listen true']);
  await vi.advanceTimersByTimeAsync(30_000);
  expect(await heard()).toEqual(['listen false']);
});

it('takes the headset that is lifted, if its devices are there', async () => {
  const { service, select, heard, headsets } = setUp();
  select('1');
  const states: string[] = [];
  service.lastHeadsetControlState.on(({ headsetId }) => states.push(headsetId));
  const state = (headsetId: string) => headsets.onHeadsetState.trigger({ headsetId } as HeadsetState);
  await heard();
  state('2');
  expect(await Promise.all(['2', 'gone', 'unknown'].map((id) => service.chooseHeadset(id)))).toEqual([
    true,
    false,
    false,
  ]);
  expect(await heard()).toEqual(['active 2']);
  state('2');
  expect(states).toEqual(['2']);
});
