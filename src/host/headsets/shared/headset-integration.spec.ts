/*
 * Runs the service that joins headset drivers against fake drivers, which record what they are
 * asked and publish lists, warnings and actions on demand. A test registers such drivers, calls
 * the service or triggers a dispatcher, then compares the record or the merged value. Reading a
 * record empties it, so each expectation covers what was asked since the reading before it. The
 * last test puts a message channel between two instances of the service and follows a list, a
 * request and an action across it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import { createIpcClient, createIpcServer } from '#foundation/contract/messaging';
import { TestHost } from '#foundation/messaging/testing';
import {
  type DriverName,
  type HeadsetAction,
  type HeadsetInfo,
  type HeadsetIntegrationService,
  type HeadsetList,
  type HeadsetState,
  type HeadsetWarning,
  headsetIntegrationDescription,
} from '../../contract/headsets';
import { HeadsetIntegrationImpl } from './headset-integration';
import { settle } from './testing';

// The service gives a driver 12 seconds to answer; with fake timers the test of a silent driver
// can let them pass at once.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function createDriver(name: DriverName) {
  const told: string[] = [];
  const take =
    (what: string) =>
    async (...values: unknown[]) => {
      // The arguments are recorded as one JSON array, so a call of callOpen(true) reads 'open
      // [true]'. This happens before the first await, so the record is complete as soon as the
      // call returns its promise.
      told.push(`${what} ${JSON.stringify(values)}`);
      return true;
    };
  const driver = {
    headsetList: new DataEventDispatcher<HeadsetList>(),
    headsetStates: new DataEventDispatcher<readonly HeadsetState[]>(),
    headsetWarnings: new DataEventDispatcher<readonly HeadsetWarning[]>(),
    onHeadsetState: new EventDispatcher<HeadsetState>(),
    onHeadsetAction: new EventDispatcher<HeadsetAction>(),
    updateMediaDevices: vi.fn(take('devices')) as never,
    allowHeadsetConnection: take('allow') as never,
    setActiveHeadsetId: take('active') as never,
    callOpen: take('open'),
    listenForOffhook: take('listen'),
    ringing: take('ring'),
    silencedRinging: take('silenced'),
    setMute: vi.fn(take('mute')),
    setLocalHold: take('hold'),
  } satisfies HeadsetIntegrationService;
  // Each call replaces the driver's whole earlier list: leaving out the ids means that it has no
  // headsets now.
  const list = (firstScanDone: boolean, ...ids: string[]) =>
    driver.headsetList.trigger({
      firstScanDone,
      scannedDrivers: firstScanDone ? [name] : [],
      headsets: ids.map((headsetId) => ({ headsetId }) as HeadsetInfo),
    });
  return { driver, list, told: () => told.splice(0) };
}

function setUp(...names: DriverName[]) {
  const headsets = new HeadsetIntegrationImpl();
  const drivers = names.map((name) => {
    const created = createDriver(name);
    headsets.registerDriver(name, created.driver);
    return created;
  });
  // With a single name there is no second driver, and the assertion hides that from the compiler;
  // take second only after passing two names.
  return { headsets, drivers, first: drivers[0]!, second: drivers[1]! };
}

it('makes one list of those of all drivers', () => {
  const { headsets, first, second } = setUp('POLY', 'JABRA');
  // Out of order on purpose: 'c' and 'a' from one driver and 'b' from the other must come out as
  // a, b, c.
  first.list(true, 'c', 'a');
  second.list(false, 'b');
  const found = () => headsets.headsetList.value;
  expect(found()).toMatchObject({ firstScanDone: false, scannedDrivers: ['POLY'] });
  expect(found()?.headsets.map(({ headsetId }) => headsetId)).toEqual(['a', 'b', 'c']);
  second.list(true);
  expect(found()).toMatchObject({ firstScanDone: true, scannedDrivers: ['POLY', 'JABRA'] });
  first.driver.headsetWarnings.trigger([{ deviceId: '1', msgKey: 'old' }]);
  second.driver.headsetWarnings.trigger([{ deviceId: '2', msgKey: 'new' }]);
  // Unlike lists, warnings are not merged: those published last replace what another driver had
  // reported.
  expect(headsets.headsetWarnings.value).toEqual([{ deviceId: '2', msgKey: 'new' }]);
});

it('tells the drivers of calls as long as there may be a headset', async () => {
  const { headsets, first } = setUp('POLY');
  // No list has been published yet, so a headset may still turn up and the driver has to be told.
  expect(await headsets.callOpen(true)).toBe(true);
  expect(first.told()).toEqual(['open [true]']);
  first.list(true);
  // The published list is empty now, so the start of something is refused without asking the
  // driver, while the end below still reaches it.
  expect([await headsets.ringing(true), await headsets.setMute(true)]).toEqual([false, false]);
  expect(first.told()).toEqual([]);
  expect(await headsets.ringing(false)).toBe(true);
  expect(first.told()).toEqual(['ring [false]']);
  expect(await new HeadsetIntegrationImpl().callOpen(true)).toBe(false);
});

it('ends whatever a headset does for a call before its driver ends', async () => {
  const headsets = new HeadsetIntegrationImpl();
  const [own, host] = [createDriver('POLY'), createDriver('HOST')];
  // Empties the record at the moment the driver is destroyed, so the returned value proves that
  // the six endings came before.
  const destroy = vi.fn(() => own.told());
  headsets.registerDriver('POLY', { ...own.driver, destroy: () => void destroy() });
  headsets.registerDriver('HOST', host.driver);
  await headsets.destroy();
  const ends = ['ring', 'silenced', 'mute', 'hold', 'open', 'listen'].map((what) => `${what} [false]`);
  expect(destroy).toHaveReturnedWith(ends);
  // The host's driver has no destroy method, so it is told nothing: other windows may still depend
  // on it.
  expect(host.told()).toEqual([]);
});

it('tells a driver that comes late what it has missed, and keeps the first of a name', async () => {
  const { headsets, first } = setUp('POLY');
  await headsets.updateMediaDevices();
  await headsets.setActiveHeadsetId('a');
  expect(first.told()).toEqual(['devices [[],[]]', 'active ["a"]']);
  const [late, twin] = [createDriver('JABRA'), createDriver('JABRA')];
  headsets.registerDriver('JABRA', late.driver);
  headsets.registerDriver('JABRA', twin.driver);
  headsets.registerDriver('SNOM', undefined);
  // Nothing is awaited after registering: the missed devices and active headset are passed on
  // during registerDriver itself.
  expect(late.told()).toEqual(['devices [[],[]]', 'active ["a"]']);
  twin.list(true, 'twin');
  // The second driver of the same name was never subscribed to, so its list goes nowhere, and
  // registering alone publishes none.
  expect(headsets.headsetList.value).toBeUndefined();
});

it.each([
  ['fails', () => Promise.reject(new Error('crashed'))],
  ['never answers', () => new Promise<boolean>(() => {})],
])('goes on when a driver %s', async (_what, answer) => {
  const { headsets, first, second } = setUp('POLY', 'JABRA');
  first.driver.setMute.mockImplementation(answer);
  // Not awaited yet, as a driver that never answers holds this promise until the fake clock moves
  // on.
  const muted = headsets.setMute(true);
  await settle();
  expect(second.told()).toEqual(['mute [true]']);
  await vi.runAllTimersAsync();
  // True says that the drivers were told, not that each of them succeeded.
  expect(await muted).toBe(true);
});

it('reaches from the host into a window and back', async () => {
  vi.useRealTimers();
  const host = new TestHost();
  const { headsets, first } = setUp('POLY');
  createIpcServer(host.router.host, headsets, headsetIntegrationDescription);
  const inWindow = new HeadsetIntegrationImpl();
  const { ipc } = host.open('Call');
  // For the window, the whole host is just one more driver, named HOST.
  inWindow.registerDriver('HOST', createIpcClient('Host', ipc, headsetIntegrationDescription));
  first.list(true, 'a');
  await inWindow.headsetList.awaitChecked((list) => list.firstScanDone && list.headsets.length === 1);
  expect(inWindow.headsetList.value).toEqual(headsets.headsetList.value);

  const pressed = inWindow.onHeadsetAction.awaitNextEvent();
  // The host hears of the window's interest before the answer to what was asked after it.
  expect(await inWindow.setMute(true)).toBe(true);
  expect(first.told()).toEqual(['mute [true]']);
  first.driver.onHeadsetAction.trigger({ headsetId: 'a', headsetActionType: 'UnMute' });
  expect(await pressed).toEqual({ headsetId: 'a', headsetActionType: 'UnMute' });
  host.close();
});
