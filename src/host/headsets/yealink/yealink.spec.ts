import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { systemClock } from '#foundation/clock';
import { getLogger } from '#foundation/contract/logging';
import { pressedButtons, settle, tellOfAudio } from '../shared/testing';
import { HeadsetDriverYealinkImpl } from './driver';
import type { YealinkApi, YealinkDevice, YealinkSdk } from './sdk';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

async function setUp(loadSdk?: () => Promise<YealinkSdk>) {
  const handlers = new Map<string, (device: YealinkDevice) => void>();
  const api: YealinkApi = {
    getSDKVersionAsync: async () => '1',
    firseScanForDeviceDoneAsync: async () => undefined,
    RegEvent: (name, handler) => void handlers.set(name, handler),
    UnregEvent: (name, handler) => void (handlers.get(name) === handler && handlers.delete(name)),
    disposeAsync: async () => void asked.push('disposed'),
  };
  const asked: string[] = [];
  const ask = (request: string) => async (value: boolean) => void asked.push(`${request} ${value}`);
  const device = (deviceId: string): YealinkDevice => ({
    deviceId,
    deviceName: 'WH62',
    setHoldAsync: ask('hold'),
    setMuteAsync: ask('mute'),
    setRingAsync: ask('ring'),
    setOffHookAsync: ask('offHook'),
  });
  const driver = new HeadsetDriverYealinkImpl({
    loadSdk: loadSdk ?? (async () => ({ initSdk: async () => api })),
    log: getLogger('test'),
    clock: systemClock,
  });
  await settle();
  await tellOfAudio(driver, 'WH62');
  return {
    driver,
    device,
    handlers,
    heard: () => asked.splice(0),
    pressed: pressedButtons(driver),
    tell: (event: 'attach' | 'detach', of: YealinkDevice) => handlers.get(event)?.(of),
  };
}

it('leads through a call, and lets the library go at the end', async () => {
  const { driver, device, tell, handlers, heard, pressed } = await setUp();
  const headset = device('1');
  tell('attach', headset);
  await driver.setActiveHeadsetId('YEALINK1');
  await settle();
  expect(heard()).toEqual(['ring false']);
  await driver.ringing(true);
  headset.onButton?.('hook', true);
  await driver.callOpen(true);
  await driver.ringing(false);
  headset.onButton?.('mute', true);
  expect([await driver.setMute(true), await driver.setLocalHold(true)]).toEqual([true, true]);
  expect(heard()).toEqual([
    'ring true',
    'offHook true',
    'ring false',
    'mute true',
    'hold true',
    'offHook false',
  ]);
  expect(pressed()).toEqual(['Pickup', 'Mute']);

  tell('detach', headset);
  expect(await driver.callOpen(false)).toBe(false);
  expect(driver.headsetList.value?.headsets).toEqual([]);
  await driver.destroy();
  expect([heard(), handlers.size]).toEqual([['disposed'], 0]);
});

it('finds nothing without the library', async () => {
  const { driver } = await setUp(() => Promise.reject(new Error('not installed')));
  expect(driver.headsetList.value).toEqual({
    firstScanDone: true,
    scannedDrivers: ['YEALINK'],
    headsets: [],
  });
});
