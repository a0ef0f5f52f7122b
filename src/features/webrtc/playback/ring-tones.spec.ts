// @vitest-environment node
import { afterEach, describe, expect, it, vi } from 'vitest';
import type { RingToneInfo } from '#features/calls/contract/ring-tones';
import { type AudioNotificationSettings, defaultSounds } from '#features/calls/contract/sound-settings';
import { DataEventDispatcher } from '#foundation/contract/events';
import { createIpcClient, createIpcServer } from '#foundation/contract/messaging';
import { TestHost } from '#foundation/messaging/testing';
import { ringToneDescription, type ToneWishes } from '../contract/ring-tones';
import { chooseTone, type Tone } from './choose-tone';
import { AudioNotificationServiceImpl, RingToneServiceImpl } from './ring-tones';

const call = (fields: Partial<RingToneInfo> = {}): RingToneInfo => ({
  callerInternal: false,
  callerVip: false,
  ringingDeviceIds: [],
  ...fields,
});

const { ringToneFile: defaultRingTone, callWaitingFile: defaultCallWaitingTone } = defaultSounds;

const ringing = (info: RingToneInfo, rest: Partial<ToneWishes> = {}): ToneWishes => ({
  webRtc: [info],
  phone: [],
  callOpen: false,
  ...rest,
});

describe('which tone is heard', () => {
  const settings: AudioNotificationSettings = {
    ...defaultSounds,
    ringToneVolumePercent: 70,
    internalCallFile: 'internal.wav',
    contactRingtoneSettings: { 12: { ringtoneFile: 'bert.wav', ringtoneVolumePercentage: 20 } },
    routeRingtoneSettings: { 1001: { ringtoneFile: 'line.wav' } },
  };
  it.each<[string, ToneWishes[], AudioNotificationSettings, string | undefined, number?]>([
    ['for a stranger', [ringing(call())], settings, defaultRingTone, 70],
    ['for a colleague', [ringing(call({ callerInternal: true }))], settings, 'internal.wav', 70],
    ['for a line', [ringing(call({ callerInternal: true, ringingRouteId: 1001 }))], settings, 'line.wav', 70],
    [
      'for somebody special',
      [ringing(call({ callerContactId: 12, ringingRouteId: 1001 }))],
      settings,
      'bert.wav',
      20,
    ],
    ['in a talk', [ringing(call(), { callOpen: true })], settings, defaultCallWaitingTone, 30],
    ['when it is switched off', [ringing(call())], { ...settings, ringToneWebRtcEnabled: false }, undefined],
    ['when nothing rings', [{ webRtc: [], phone: [], callOpen: true }], settings, undefined],
  ])('%s', (_, wishes, chosen, file, volumePercent) => {
    expect(chooseTone(wishes, chosen)).toEqual(file && { file, volumePercent });
  });
});

describe('the windows together', () => {
  let host: TestHost;
  afterEach(() => host.close());

  function setUp() {
    host = new TestHost();
    const play = vi.fn((tone: Tone | undefined) => tone?.file);
    const service = new RingToneServiceImpl(new DataEventDispatcher<AudioNotificationSettings>(), play);
    createIpcServer(host.open('Api').ipc, service, ringToneDescription);
    const open = () => {
      const window = host.open('Tq');
      const tones = createIpcClient('Api', window.ipc, ringToneDescription);
      return { tones: new AudioNotificationServiceImpl(tones), crash: window.close };
    };
    const heard = () => play.mock.results.map(({ value }) => value);
    return { heard, one: open(), other: open() };
  }

  it('ring until the last of them wants no tone, without beginning anew', async () => {
    const { heard, one, other } = setUp();
    one.tones.playRingToneWebRtc([call()]);
    other.tones.playRingToneWebRtc([call()]);
    await vi.waitFor(() => expect(heard()).toEqual([defaultRingTone]));
    one.tones.stopRingToneWebRtc();
    other.tones.playRingTonePhone([call()]);
    other.tones.stopRingToneWebRtc();
    other.tones.setCallOpen(true);
    await vi.waitFor(() => expect(heard()).toEqual([defaultRingTone, defaultCallWaitingTone]));
    other.tones.stopRingTonePhone();
    await vi.waitFor(() => expect(heard()).toEqual([defaultRingTone, defaultCallWaitingTone, undefined]));
  });

  it('fall silent when the one that rang has crashed', async () => {
    const { heard, one } = setUp();
    one.tones.playRingToneWebRtc([call()]);
    await vi.waitFor(() => expect(heard()).toEqual([defaultRingTone]));
    one.crash();
    await vi.waitFor(() => expect(heard()).toEqual([defaultRingTone, undefined]));
  });
});
