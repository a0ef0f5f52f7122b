import { BehaviorSubject, Subject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { systemClock } from '#foundation/clock';
import { getLogger } from '#foundation/contract/logging';
import { pressedButtons, settle, tellOfAudio } from '../testing';
import type { JabraSdk, SdkApi, SdkDevice } from './sdk';
import { WrappedSignalType as Signal } from './sdk-view';
import { startJabraDriver } from './start';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** A headset as the maker's library shows it: it takes requests only from the program that has its lock. */
class FakeHeadset {
  readonly signals = new Subject<{ type: number; value: boolean; valueType: 'absolute' | 'relative' }>();
  readonly asked: string[] = [];
  locked = false;
  hasButtons = true;
  usedByOthers = false;
  failure?: object;
  readonly device: SdkDevice;

  constructor(id: number, name = 'Evolve') {
    this.device = { id: { id }, name, serialNumber: `S${id}`, connectionList: new BehaviorSubject([]) };
  }

  readonly control = {
    deviceSignals: this.signals,
    takeCallLock: async () => {
      this.locked = !this.usedByOthers;
      return this.locked;
    },
    releaseCallLock: () => {
      this.locked = false;
    },
    ring: (value: boolean) => this.ask(`ring ${value}`),
    mute: (value: boolean) => this.ask(`mute ${value}`),
    hold: (value: boolean) => this.ask(`hold ${value}`),
    offHook: (value: boolean) => {
      this.ask(`offHook ${value}`);
      // The device repeats what it was told.
      this.signal(Signal.HOOK_SWITCH, value);
    },
  };

  signal(type: number, value: boolean, valueType: 'absolute' | 'relative' = 'absolute'): void {
    this.signals.next({ type, value, valueType });
  }

  heard(): string[] {
    return this.asked.splice(0);
  }

  private ask(request: string): void {
    if (this.failure) throw this.failure;
    if (!this.locked) throw { type: 'usage' };
    this.asked.push(request);
  }
}

async function setUp(...headsets: FakeHeadset[]) {
  const api = {
    getVersion: () => '4',
    deviceList: new BehaviorSubject<SdkDevice[]>([]),
    deviceAdded: new Subject<SdkDevice>(),
    deviceRemoved: new Subject<SdkDevice>(),
  } satisfies SdkApi;
  class Factory {
    supportsCallControl() {
      return true;
    }
    async createCallControl(device: SdkDevice) {
      const headset = headsets.find((one) => one.device === device)!;
      if (!headset.hasButtons) throw new Error('no buttons');
      return headset.control;
    }
  }
  const errors = { SDK_USAGE_ERROR: 'usage', DEVICE_ERROR: 'device' };
  const sdk = { init: async () => api, Factory, errors } as unknown as JabraSdk;
  const driver = await startJabraDriver({
    loadSdk: async () => sdk,
    partnerKey: 'key',
    appId: 'app',
    appName: 'App',
    log: getLogger('test'),
    clock: systemClock,
  });
  if (!driver) throw new Error('The driver has not started');
  const plug = async (headset: FakeHeadset) => {
    api.deviceAdded.next(headset.device);
    api.deviceList.next([...api.deviceList.value, headset.device]);
    await settle();
  };
  await tellOfAudio(driver, 'Evolve', 'Evolve');
  for (const headset of headsets) await plug(headset);
  return {
    driver,
    plug,
    unplug: async (headset: FakeHeadset) => {
      api.deviceRemoved.next(headset.device);
      await settle();
    },
    pressed: pressedButtons(driver),
    listed: () =>
      driver.headsetList.value?.headsets.map(({ headsetId, warnings }) => [headsetId, ...warnings].join(' ')),
    later: (msecs: number) => vi.advanceTimersByTimeAsync(msecs),
  };
}

it('leads through a call', async () => {
  const headset = new FakeHeadset(1);
  const { driver, pressed, listed, later } = await setUp(headset);
  expect([listed(), driver.headsetList.value?.firstScanDone]).toEqual([['JABRA1000'], true]);
  await driver.setActiveHeadsetId('JABRA1000');
  headset.heard();
  await driver.ringing(true);
  await driver.ringing(true);
  expect(headset.heard()).toEqual(['ring true']);
  headset.signal(Signal.REJECT_CALL, true);
  expect(pressed()).toEqual(['Hangup']);
  headset.signal(Signal.HOOK_SWITCH, true);
  expect(pressed()).toEqual(['Pickup']);
  await driver.callOpen(true);
  await driver.ringing(false);
  expect(headset.heard()).toEqual(['offHook true', 'ring false']);

  headset.signal(Signal.PHONE_MUTE, true, 'relative');
  expect(pressed()).toEqual(['Mute']);
  // Its light follows the application alone.
  expect(await driver.setMute(true)).toBe(true);
  expect(await driver.setLocalHold(true)).toBe(true);
  expect(await driver.setLocalHold(true)).toBe(false);
  expect(await driver.setLocalHold(false)).toBe(true);
  expect(headset.heard()).toEqual(['mute true', 'hold true', 'offHook false', 'hold false', 'offHook true']);
  expect(pressed()).toEqual([]);

  headset.signal(Signal.HOOK_SWITCH, false);
  expect(pressed()).toEqual(['Hangup']);
  await driver.callOpen(false);
  await later(4999);
  expect(headset.locked).toBe(true);
  await later(1);
  expect(headset.locked).toBe(false);
});

it('says what keeps a headset from working, and asks nothing of it', async () => {
  const [used, silent, broken] = [new FakeHeadset(1), new FakeHeadset(2), new FakeHeadset(3)];
  used.usedByOthers = true;
  silent.hasButtons = false;
  const { driver, listed } = await setUp(used, silent, broken);
  await tellOfAudio(driver, 'Evolve', 'Evolve', 'Evolve');
  broken.failure = { type: 'device' };
  await driver.ringing(true);
  expect(listed()).toEqual([
    'JABRA1000 headset.warning.lockedByOtherApps',
    'JABRA1001 headset.warning.noCallControlSupport',
    'JABRA1002 headset.warning.lostConnection',
  ]);
  for (const headsetId of ['JABRA1000', 'JABRA1001', 'JABRA1002', 'unknown']) {
    expect(await driver.setMute(true, headsetId)).toBe(false);
  }
  expect([...used.heard(), ...silent.heard()]).toEqual([]);
});

it('lets a headset go in the middle of a call, and takes it back', async () => {
  const [first, second] = [new FakeHeadset(1), new FakeHeadset(2)];
  const { driver, plug, unplug, pressed, listed } = await setUp(first, second);
  await driver.setActiveHeadsetId('JABRA1000');
  await driver.callOpen(true);
  await unplug(first);
  expect(listed()).toEqual(['JABRA1001']);
  expect(await driver.setMute(true)).toBe(false);
  second.signal(Signal.HOOK_SWITCH, true);
  second.signal(Signal.HOOK_SWITCH, false);
  expect(pressed()).toEqual([]);
  first.heard();
  await plug(first);
  expect(listed()).toEqual(['JABRA1000', 'JABRA1001']);
  expect(first.heard()).toContain('offHook true');
});

it('does not wait for ever for devices or their answers', async () => {
  const headset = new FakeHeadset(1);
  const { driver, later, listed } = await setUp();
  expect(driver.headsetList.value?.firstScanDone).toBe(false);
  await later(6000);
  expect(driver.headsetList.value?.firstScanDone).toBe(true);

  const { driver: slow, later: waitFor, listed: slowList } = await setUp(headset);
  headset.control.takeCallLock = () => new Promise(() => {});
  const ringing = slow.ringing(true);
  await waitFor(30_000);
  expect(await ringing).toBe(true);
  expect([listed(), slowList()]).toEqual([
    [],
    ['JABRA1000 headset.warning.lockedByOtherApps headset.warning.headsetsWithActionDelays'],
  ]);
});
