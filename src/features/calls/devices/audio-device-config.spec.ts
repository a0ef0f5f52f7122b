/*
 * Plays headset scans, calls and warnings against a real AudioDeviceConfigServiceImpl and checks
 * which configuration it selects, what it tells the user and which device ids it hands to
 * updateSettings. setUp builds the service on a test store and plain dispatchers, and returns
 * helpers that push events in and read the results out. The clock is faked, so a test has to
 * advance it wherever the service finishes its work asynchronously. The cases at the end need no
 * service: they call audioConfigs and getWarningForUnavailableDevice directly.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createTestStore } from '#features/settings/shared/testing';
import { DataEventDispatcher } from '#foundation/contract/events';
import type { HeadsetInfo, HeadsetList, HeadsetWarning } from '#host/contract/headsets';
import type { ActiveButton } from '#ui/frame/contract/notifications';
import type { AudioDeviceConfig } from '../contract/audio-device-config';
import type { PersistedCallControlSettings } from '../contract/call-control-settings';
import { audioConfigs, getWarningForUnavailableDevice } from './audio-configs';
import { AudioDeviceConfigServiceImpl } from './audio-device-config-service';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * The id runs through everything: headset '12' has the devices in12 and out12, and its
 * configuration gets the configId headset_12. Tests use 12 and 123 together, where one id is the
 * beginning of the other, so matching by prefix would pick the wrong one.
 */
const headset = (headsetId: string, ...warnings: string[]) =>
  ({
    headsetId,
    label: `Headset ${headsetId}`,
    warnings,
    audioInputDeviceId: `in${headsetId}`,
    audioOutputDeviceId: `out${headsetId}`,
  }) as unknown as HeadsetInfo;
const custom: AudioDeviceConfig = {
  configId: 'custom_1',
  label: 'Desk',
  custom: true,
  inputDeviceId: 'desk-in',
  outputDeviceId: 'desk-out',
};

/**
 * The selected configuration has to be given here, because it must be in the store before the
 * service is built on it. The default, custom_-1, stands for the default devices.
 */
function setUp({ selected = 'custom_-1' } = {}) {
  const { store } = createTestStore({
    'AudioDeviceConfigService.CustomConfigs': [custom],
    'AudioDeviceConfigService.SelectedConfig': selected,
  });
  const headsetList = new DataEventDispatcher<HeadsetList>();
  const headsetWarnings = new DataEventDispatcher<readonly HeadsetWarning[]>();
  const callControlSettings = new DataEventDispatcher<PersistedCallControlSettings>({});
  // Merges nothing: after an update the settings hold just the keys of that update. The spy also
  // keeps the order of the calls, which later tests compare.
  const updateSettings = vi.fn(async (changes: PersistedCallControlSettings) =>
    callControlSettings.trigger(changes),
  );
  const currentWebRtcCall = new DataEventDispatcher<object>();
  const shown = new Map<string, { text: string; press?: () => void }>();
  // Turns a notice into one string: the values within a line are joined by a blank, the lines by a
  // comma. A headset label and its warning in two lines thus become 'Headset 1, slow'. Of the
  // buttons only the first is kept, for press.
  const publish = (lines: readonly unknown[], buttons?: readonly ActiveButton[]) => {
    const id = `n${Math.random()}`;
    const text = lines
      .map((line) =>
        Object.values(line as object)
          .join(' ')
          .trim(),
      )
      .join(', ');
    shown.set(id, { text, press: buttons?.[0]?.run });
    return id;
  };
  const service = new AudioDeviceConfigServiceImpl({
    surroundings: 'Usual',
    store,
    settings: {
      updateSettings,
      callControlSettings,
      unavailableAudioDevices: new DataEventDispatcher(),
    },
    calls: { currentWebRtcCall, heldWebRtcCall: new DataEventDispatcher() } as never,
    notifications: {
      publishNotification: ({ lines, buttons }) => publish(lines, buttons),
      publishWarn: publish,
      remove: (id) => shown.delete(id),
      // Clears every notice, whatever should be matched.
      removeMatches: () => shown.clear(),
    },
    openSettings: () => {},
    features: { isEnabled: () => true },
    headsets: { headsetList, headsetWarnings },
  });
  return {
    service,
    plug: (...headsets: HeadsetInfo[]) =>
      headsetList.trigger({ firstScanDone: true, scannedDrivers: [], headsets }),
    // Reports headsets while the first scan is still running, when a headset that is not in the
    // list may yet be found.
    scan: (...headsets: HeadsetInfo[]) =>
      headsetList.trigger({ firstScanDone: false, scannedDrivers: [], headsets }),
    warn: (...deviceIds: string[]) =>
      headsetWarnings.trigger(deviceIds.map((deviceId) => ({ deviceId, msgKey: 'warning' }))),
    call: (call: object | undefined) => currentWebRtcCall.trigger(call as object),
    selected: () => service.selectedConfig.value?.configId,
    notices: () => [...shown.values()].map(({ text }) => text),
    press: () => [...shown.values()].at(-1)?.press?.(),
    updateSettings,
  };
}

it('takes a new headset at once, but asks during a call', async () => {
  const { plug, call, selected, notices, press, updateSettings } = setUp();
  plug(headset('12'));
  // It was there before us.
  expect([selected(), notices()]).toEqual(['custom_-1', []]);
  plug(headset('12'), headset('123'));
  // Moves no time, but lets promises that are already pending settle.
  await vi.advanceTimersByTimeAsync(0);
  expect([selected(), notices()]).toEqual(['headset_123', ['info.newHeadsetConnected Headset 123']]);
  expect(updateSettings).toHaveBeenLastCalledWith({
    audioInputDeviceId: 'in123',
    audioOutputDeviceId: 'out123',
  });

  call({});
  // With a call going on, headset 7 only leads to a question; the selection moves when its button
  // is pressed.
  plug(headset('12'), headset('123'), headset('7'));
  await vi.advanceTimersByTimeAsync(0);
  expect([selected(), notices()]).toEqual([
    'headset_123',
    ['info.newHeadsetConnected.askForActivation Headset 7'],
  ]);
  press();
  await vi.advanceTimersByTimeAsync(0);
  expect(selected()).toBe('headset_7');
});

it('replaces the selected headset while it is unplugged', async () => {
  const { scan, plug, call, selected, updateSettings, notices } = setUp({ selected: 'headset_12' });
  // An unfinished scan proves nothing about headset 12, so nothing is selected and no device is
  // set.
  scan();
  expect([selected(), updateSettings.mock.calls]).toEqual([undefined, []]);
  plug(headset('12'));
  expect(selected()).toBe('headset_12');
  call({});
  plug();
  expect(selected()).toBe('custom_-1');
  expect(notices()).toEqual(['warn.storedAudioConfigNotAvailable.title, warn.storedAudioConfigNotAvailable']);
  // Headset 123 is new, but during the call it is not taken. The stored choice is still headset
  // 12, which is selected again as soon as it is back.
  plug(headset('123'));
  plug(headset('12'), headset('123'));
  expect(selected()).toBe('headset_12');
  // Three updates for five scans: in12 when found, one for the fallback, in12 on return. An in123
  // would mean that the other headset had been used in between.
  expect(updateSettings.mock.calls.map(([{ audioInputDeviceId }]) => audioInputDeviceId)).toEqual([
    'in12',
    '',
    'in12',
  ]);
});

it('shows warnings as long as they hold', () => {
  const { plug, warn, notices } = setUp();
  plug(headset('1', 'locked', 'slow'), headset('2', 'locked'));
  // Only 'locked' of headset 1 has ended, so its other notice and the one of headset 2 have to
  // stay.
  plug(headset('1', 'slow'), headset('2', 'locked'));
  expect(notices()).toEqual(['Headset 1, slow', 'Headset 2, locked']);
  plug(headset('1'));
  // Its warning may tell why it has gone.
  expect(notices()).toEqual(['Headset 2, locked']);
  plug();
  // Both warnings read the same, so the single text left after the next step shows that one notice
  // was removed for a and none added for b.
  warn('a', 'b');
  warn('b');
  expect(notices()).toEqual(['warning']);
  warn();
  expect(notices()).toEqual([]);
});

it('brings the sound back to a silent headset, whatever happens on the way', async () => {
  const { service, plug, updateSettings } = setUp({ selected: 'headset_1' });
  plug(headset('1'));
  // Queued after plugging, which has already used its own call, so the failure hits the first
  // repair.
  updateSettings.mockRejectedValueOnce(new Error('no device'));
  service.repairNoAudioHeadset();
  await vi.advanceTimersByTimeAsync(0);
  service.repairNoAudioHeadset();
  // One millisecond before the end of the pause: both repairs have taken the headset away, and
  // neither has given it back. At 500 it must return, although the first attempt failed.
  await vi.advanceTimersByTimeAsync(499);
  const used = () => updateSettings.mock.calls.map(([{ audioInputDeviceId }]) => audioInputDeviceId);
  expect(used()).toEqual(['in1', '', '']);
  await vi.advanceTimersByTimeAsync(1);
  expect(used().at(-1)).toBe('in1');
});

it('offers each headset, what the user has made, and the default devices', () => {
  const ids = (...args: Parameters<typeof audioConfigs>) =>
    audioConfigs(...args).map(({ configId }) => configId);
  // A stored configuration with the id of the built-in default takes its place instead of being
  // listed beside it. The same holds for 'guest' below.
  const changedDefault = { ...custom, configId: 'custom_-1' };
  expect(ids('Usual', [headset('1')], [custom])).toEqual(['headset_1', 'custom_1', 'custom_-1']);
  expect(audioConfigs('Usual', [], [changedDefault])).toEqual([changedDefault]);
  expect(ids('Guest', [headset('1')], [custom])).toEqual(['guest']);
  const chosenByGuest = { ...custom, configId: 'guest' };
  expect(audioConfigs('Guest', [], [custom, chosenByGuest])).toEqual([chosenByGuest]);
  expect(ids('PhoneShell', [headset('1')], [custom])).toEqual([]);
});

it.each<[string, (string | undefined)[], string[]]>([
  ['nothing', [undefined, undefined], []],
  ['one device', ['Desk phone', 'Desk phone'], ['Desk phone app.myAccount.inOutDevice.disconnected']],
  ['the microphone', ['Mic', undefined], ['Mic app.myAccount.inDevice.disconnected']],
  [
    'two devices',
    ['Mic', 'Speaker'],
    ['Mic app.myAccount.inDevice.disconnected', 'Speaker app.myAccount.outDevice.disconnected'],
  ],
])('says that %s is unplugged', (_what, [input, output], expected) => {
  // Without a label the list stays empty, which means that this direction has lost nothing. Equal
  // labels for both directions are reported as one device with a single warning.
  const device = (deviceId: string, label?: string) => (label === undefined ? [] : [{ deviceId, label }]);
  const unavailable = { audioInputs: device('desk-in', input), audioOutputs: device('desk-out', output) };
  const warnings = getWarningForUnavailableDevice(custom, unavailable as never);
  expect(warnings.map(({ deviceLabel, key }) => `${deviceLabel} ${key}`)).toEqual(expected);
});
