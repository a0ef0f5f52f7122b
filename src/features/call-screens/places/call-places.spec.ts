import { describe, expect, it } from 'vitest';
import type { Call } from '#features/calls/contract/call-model';
import { setUpPlaces } from '../testing';

function setUp() {
  const { call, places, tell } = setUpPlaces();
  const where = () =>
    places
      .calls()
      .map((call) => `${call.callId}:${places.placeOf(call)}`)
      .join(' ');
  return { call, places, tell, where };
}

it('a call keeps its place, and a new one comes behind it', () => {
  const { tell, where } = setUp();
  tell('1:open');
  tell('2:rings 1:open');
  expect(where()).toBe('1:Card 2:Card');
});

it('a running call makes way for the call screen, and one that rings does not', () => {
  const { places, tell, where } = setUp();
  tell('1:held 2:open 3:rings');
  places.onScreen.set(['2']);
  expect(where()).toBe('1:Line 2:Screen 3:Card');
  expect(places.inLine()?.callId).toBe('1');
  places.onScreen.set(undefined);
  places.minimized.set(true);
  expect([places.inLine()?.callId, places.behindLine()]).toEqual(['2', 1]);
});

describe('the call screen takes a call that rings', () => {
  it.each([
    ['when it is empty', [], true],
    ['only once it is answered, when it shows another one', ['1'], false],
  ])('%s', (_when, onScreen, takes) => {
    const { call, places, tell } = setUp();
    tell('1:ended');
    places.onScreen.set(onScreen);
    tell('1:ended 2:rings');
    expect(places.isForScreen(call('2'))).toBe(takes);
    places.onScreen.set([]);
    tell('2:rings');
    expect(places.isForScreen(call('2'))).toBe(takes);
    tell('2:open');
    expect(places.isForScreen(call('2'))).toBe(true);
  });
});

it('a call that ends beside a small talk has a card, unless the user hung up', () => {
  const { call, places, tell } = setUp();
  tell('1:ended 2:open');
  places.minimized.set(true);
  const placeAfter = (closeReason: Call['closeReason']) =>
    places.placeOf({ ...call('1'), openClientTime: 1, closeReason });
  expect([placeAfter('RemoteHangup'), placeAfter('LocalHangup')]).toEqual(['Card', 'Line']);
});
