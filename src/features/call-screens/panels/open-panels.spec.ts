import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import type { CallList } from '#features/calls/contract/call-model';
import { CallControlService } from '#features/calls/contract/calls';
import type { DataEventDispatcher } from '#foundation/contract/events';
import { JournalDrafts } from '../journal/journal-drafts';
import { setUpPlaces } from '../testing';
import { OpenPanels } from './open-panels';

const setUp = () => ({ ...setUpPlaces(), panels: TestBed.inject(OpenPanels) });

it('a call that is over stays for as long as somebody writes about it, or points at the cards', () => {
  const { call, panels, places, tell } = setUp();
  const isBusy = signal(false);
  const cards = TestBed.runInInjectionContext(() => panels.keepUsed(places.calls, 'Card', isBusy));
  const shown = () =>
    cards()
      .map(({ callId, state }) => `${callId}:${state}`)
      .join(' ');
  tell('1:open 2:open 3:rings');
  panels.toggle(call('1'), 'Journal');
  panels.toggle(call('2'), 'Forward');
  shown();
  tell('');
  expect(shown()).toBe('1:Ended');
  panels.toggle(cards()[0]!, 'Journal');
  expect(shown()).toBe('');
  tell('4:rings 5:open');
  isBusy.set(true);
  shown();
  tell('5:open');
  expect(shown()).toBe('4:Ended 5:Open');
  isBusy.set(false);
  expect(shown()).toBe('5:Open');
});

it('what is open with a call goes with it, until it has no more use', () => {
  const { call, panels, places, tell } = setUp();
  const shown = () => (['Card', 'Screen'] as const).map((place) => panels.panelOf(call('1'), place));
  tell('1:open');
  panels.toggle(call('1'), 'Journal');
  panels.toggle(call('1'), 'Keypad');
  expect(shown()).toEqual(['Keypad', undefined]);
  places.onScreen.set(['1']);
  expect(shown()).toEqual([undefined, 'Keypad']);
  tell('1:held');
  panels.closeUseless(call('1'));
  tell('1:open');
  expect(panels.panelOf(call('1'))).toBeUndefined();
});

it('a note that is not saved comes back when nothing else is open, and when the call is over', async () => {
  const { call, panels, tell } = setUp();
  const panel = () => panels.panelOf(call('1'));
  tell('1:open');
  panels.toggle(call('1'), 'Journal');
  TestBed.inject(JournalDrafts).keep('1', { details: 'Wants an offer', projectCode: '' });
  await vi.waitFor(() => expect(TestBed.inject(JournalDrafts).all().get('1')?.details).toBeTruthy());
  panels.toggle(call('1'), 'Forward');
  expect(panel()).toBe('Forward');
  panels.close(call('1'));
  expect(panel()).toBe('Journal');
  panels.toggle(call('1'), 'Journal');
  expect(panel()).toBeUndefined();
  tell('1:ended');
  expect(panel()).toBe('Journal');
  panels.toggle(call('1'), 'Journal');
  expect(panel()).toBeUndefined();
});

it('a note that was begun before a conference is open in it, whichever of its calls is shown', () => {
  const { call, panels, places, tell } = setUp();
  tell('1:open 2:open');
  TestBed.inject(JournalDrafts).begin('1');
  expect(panels.panelOf(call('2'))).toBeUndefined();
  const calls = places.calls().map((one) => ({ ...one, conferenceId: 'c' }));
  (TestBed.inject(CallControlService).ownActiveCalls as DataEventDispatcher<CallList>).trigger({
    serverTime: 1,
    localTime: 1,
    calls,
  });
  expect(panels.panelOf(calls[1]!)).toBe('Journal');
});
