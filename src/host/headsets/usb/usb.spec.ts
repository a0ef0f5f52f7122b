import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { getLogger } from '#foundation/contract/logging';
import { pressedButtons, settle, tellOfAudio } from '../shared/testing';
import { HeadsetDriverUsbImpl, type UsbDriverName } from './driver';
import type { HidDeviceInfo } from './hid-access';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const info = (product: string, serialNumber = '1', usagePage = 0x0b): HidDeviceInfo => ({
  vendorId: 1,
  productId: 2,
  release: 0,
  interface: 0,
  path: `path ${serialNumber}`,
  product,
  serialNumber,
  usagePage,
});

async function setUp(name: UsbDriverName, ...plugged: HidDeviceInfo[]) {
  let tellOf = (_devices: readonly HidDeviceInfo[]) => {};
  const lights: string[] = [];
  const fails = { open: false, write: false };
  const inputs = new Map<string, (report: readonly number[]) => void>();
  const driver = new HeadsetDriverUsbImpl(
    name,
    {
      watch: (changed) => {
        tellOf = changed;
        changed(plugged);
        return () => {};
      },
      open: async (path) => {
        if (fails.open) throw new Error('not allowed');
        return {
          onData: (listener) => void inputs.set(path, listener),
          onError: () => {},
          write: async ([, bits = 0]) => {
            if (fails.write) throw new Error('unplugged');
            lights.push(['hook', 'ring', 'hold', 'mute'].filter((_, bit) => bits & (1 << bit)).join('+'));
          },
          close: async () => {},
        };
      },
    },
    getLogger('test'),
  );
  await settle();
  await tellOfAudio(driver, `${name} A330M`);
  const [headset] = driver.headsetList.value?.headsets ?? [];
  await driver.setActiveHeadsetId(headset?.headsetId);
  lights.length = 0;
  return {
    driver,
    headset,
    fails,
    plug: (...devices: HidDeviceInfo[]) => tellOf(devices),
    lit: () => lights.splice(0),
    pressed: pressedButtons(driver),
    press: async (...report: number[]) => {
      inputs.get('path 1')?.(report);
      await settle();
    },
  };
}

it('answers, mutes and ends a call with the same two buttons', async () => {
  const { driver, press, pressed, lit } = await setUp('SNOM', info('SNOM A330M'));
  await press(5, 1);
  await driver.ringing(true);
  await press(5, 9);
  expect(pressed()).toEqual([]);
  await press(5, 1);
  await press(5, 0);
  expect(pressed()).toEqual(['Pickup']);
  await driver.callOpen(true);
  await driver.ringing(true);
  expect(lit()).toEqual(['ring', 'hook', 'hook']);
  await press(5, 9);
  expect(await driver.setMute(true)).toBe(true);
  await press(5, 1);
  expect(pressed()).toEqual(['Mute', 'UnMute']);
  expect(lit()).toEqual(['hook+mute', 'hook']);
  expect(await driver.setLocalHold(true)).toBe(false);
  await press(5, 8);
  expect(pressed()).toEqual(['Hangup']);
});

it('leaves a call alone that the headset does not take over', async () => {
  const { driver, press, pressed, fails } = await setUp('SNOM', info('SNOM A330M'));
  await driver.ringing(true);
  fails.write = true;
  await press(5, 1);
  expect(pressed()).toEqual([]);
  expect(await driver.callOpen(true)).toBe(false);
});

it('shows a held call, and lights nothing by itself, where the headset does so', async () => {
  const { driver, press, lit } = await setUp('GIGASET', info('GIGASET A330M'));
  await driver.callOpen(true);
  await press(5, 9, 0, 0);
  await press(5, 1, 0, 0);
  expect(lit()).toEqual(['hook']);
  expect([await driver.setLocalHold(true), await driver.setLocalHold(true)]).toEqual([true, true]);
  expect(lit()).toEqual(['hook+hold']);
  await driver.setActiveHeadsetId(undefined);
  expect(lit()).toEqual(['']);
});

it('knows its own devices, and lets them go during a call', async () => {
  const [one, twin] = [info('SNOM A330M'), info('SNOM A330M', '2')];
  const others = [info('SNOM A330M', '3', 1), info('Other', '4')];
  const { driver, headset, plug, fails } = await setUp('SNOM', one, ...others);
  expect(headset).toMatchObject({ audioInputDeviceId: 'in1', warnings: [] });
  fails.open = true;
  plug(one, twin, ...others);
  await settle();
  fails.open = false;
  plug(one, twin);
  await settle();
  const listed = () => driver.headsetList.value?.headsets.map((found) => [found.deviceId, ...found.warnings]);
  const warning = 'headset.warning.multipleDevicesOfSameType';
  expect(listed()).toEqual([
    ['1', warning],
    ['2', warning],
  ]);
  await driver.callOpen(true);
  plug(twin);
  await settle();
  expect([listed(), await driver.setMute(true)]).toEqual([[['2']], false]);
});
