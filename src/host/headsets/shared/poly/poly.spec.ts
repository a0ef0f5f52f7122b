import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { systemClock } from '#foundation/clock';
import { getLogger } from '#foundation/contract/logging';
import { pressedButtons, settle, tellOfAudio } from '../testing';
import { PolyConverterService } from './converter';
import { HeadsetDriverPolyImpl } from './driver';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const log = getLogger('test');
const device = (BaseSerialNumber: string, ProductId = 1) => ({
  Uid: `uid ${BaseSerialNumber}`,
  BaseSerialNumber,
  ProductId,
  ProductName: 'Voyager',
});
const failure = (Description: string) => ({ isError: true, Err: { Description } });

/** A hub that answers as its real program does. */
async function setUp(...plugged: object[]) {
  const hub = { plugged, events: [] as string[], online: true, delays: new Map<string, number>() };
  const asked: string[] = [];
  const answer = (path: string): object => {
    const { plugged } = hub;
    if (path.includes('/Info')) {
      return plugged.length ? { Type: 5, Result: plugged } : failure('There are no supported devices');
    }
    if (path.includes('/Attach')) return { Type: 7, Result: 'session' };
    if (path.includes('/Events')) {
      return { Type: 6, Result: hub.events.splice(0).map((Event_Name) => ({ Event_Name })) };
    }
    return { Type: 2, Result: true };
  };
  const driver = new HeadsetDriverPolyImpl({
    pluginName: 'Our phone',
    log,
    clock: systemClock,
    get: async (path) => {
      if (!/Info|Events/.test(path)) asked.push(path);
      if (!hub.online) throw new TypeError('fetch failed');
      const delay = hub.delays.get(path);
      if (delay) await new Promise((resolve) => setTimeout(resolve, delay));
      return JSON.stringify(answer(path));
    },
  });
  await settle();
  await tellOfAudio(driver, 'Voyager', 'Voyager');
  return {
    driver,
    hub,
    asked: () => asked.splice(0),
    pressed: pressedButtons(driver),
    listed: () =>
      driver.headsetList.value?.headsets.map(
        ({ headsetId, audioInputDeviceId }) => `${headsetId} ${audioInputDeviceId}`,
      ),
    state: () => driver.headsetStates.value?.[0],
    later: (msecs: number) => vi.advanceTimersByTimeAsync(msecs),
  };
}

it('finds headsets, and knows them again', async () => {
  const { driver, hub, asked, listed, later } = await setUp(device('A', 2), device('B', 1));
  expect(asked()).toEqual([
    '/DeviceServices/Attach?uid=uid%20A',
    '/SessionManager/Register?name=Our%20phone',
    '/SessionManager/IsActive?name=Our%20phone&active=true',
    '/DeviceServices/Ring?enabled=false',
    '/DeviceServices/Attach?uid=uid%20B',
    '/DeviceServices/Ring?enabled=false',
  ]);
  expect(listed()).toEqual(['POLY2 in1', 'POLY1 in2']);
  hub.plugged = [];
  await later(2000);
  expect(listed()).toEqual([]);
  hub.plugged = [device('C'), device('A')];
  await later(5000);
  expect(listed()).toEqual(['POLY3 in1', 'POLY1 in2']);
  hub.online = false;
  await later(2000);
  expect(driver.headsetList.value).toEqual({ firstScanDone: true, scannedDrivers: ['POLY'], headsets: [] });
});

it('rings, and tells what is pressed', async () => {
  const { driver, hub, asked, pressed, state, later } = await setUp(device('A'));
  await driver.setActiveHeadsetId('POLY1');
  asked();
  await driver.ringing(true);
  hub.events = ['Talk'];
  await later(400);
  expect(pressed()).toEqual(['Pickup']);
  await driver.callOpen(true);
  await driver.ringing(false);
  hub.events = ['Mute', 'MuteON'];
  await later(400);
  expect(pressed()).toEqual(['Mute']);
  expect(await driver.setMute(true)).toBe(false);
  expect(await driver.setMute(false)).toBe(true);
  hub.events = ['Talk'];
  await later(400);
  expect(pressed()).toEqual(['Hangup']);
  await driver.callOpen(false);
  expect(asked()).toEqual([
    '/DeviceServices/Ring?enabled=true',
    '/DeviceServices/Ring?enabled=false',
    '/CallServices/MuteCall?name=Our%20phone&muted=false',
  ]);
  expect(state()).toMatchObject({ ring: false, mute: false, onDial: false, offhook: false });
});

it('says when the hub is slow or has gone during a call', async () => {
  const { driver, hub, later } = await setUp(device('A'));
  await driver.setActiveHeadsetId('POLY1');
  await driver.callOpen(true);
  hub.delays.set('/CallServices/MuteCall?name=Our%20phone&muted=true', 3001);
  const muted = driver.setMute(true);
  await later(3001);
  expect(await muted).toBe(true);
  expect(driver.headsetList.value?.headsets[0]?.warnings).toEqual([
    'headset.warning.headsetsWithActionDelays',
  ]);
  hub.online = false;
  expect(await driver.setMute(false)).toBe(false);
  await later(2000);
  expect(await driver.callOpen(false)).toBe(false);
});

it.each([
  [
    { Type: 7, Result: 'abc', isError: false },
    { type: 7, isError: false, result: 'abc' },
  ],
  [
    { Type: 7, isError: true, Err: { Error_Code: 3 }, Result: 'abc' },
    { type: 7, isError: true, err: { errorCode: 3 } },
  ],
  [{ Type: 4 }, { type: 4, isError: false }],
  [
    { Type: 4, Result: { Uid: 'u' } },
    { type: 4, isError: false, result: { uid: 'u' } },
  ],
  [
    { Type: 5, Result: 'none' },
    { type: 5, isError: false, result: [] },
  ],
  [
    { Type: 99, Result: 1 },
    { type: 99, isError: false },
  ],
])('reads the answer %j', (json, expected) => {
  expect(new PolyConverterService(log).jsonToPoly(json)).toEqual(expected);
});
