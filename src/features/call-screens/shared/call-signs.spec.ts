import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, Subject } from 'rxjs';
import { expect, it } from 'vitest';
import {
  type Call,
  type CallActionInfo,
  type CallList,
  createCall,
  noActions,
} from '#features/calls/contract/call-model';
import { CallControlService } from '#features/calls/contract/calls';
import { createTestStore } from '#features/settings/shared/testing';
import { ActiveCallService, type ParticipantStatuses } from '#features/webrtc/contract/active-call';
import type { ActiveCallParticipantStatus, RttMessageEntry } from '#features/webrtc/contract/webrtc';
import { DataEventDispatcher } from '#foundation/contract/events';
import { SettingsStoreService } from '#ui/frame/contract/settings-store';
import { CallPlaces } from './call-places';
import { injectCallSigns } from './call-signs';

const call = (callId: string, actions: Partial<CallActionInfo> = {}) =>
  createCall({
    callId,
    status: 'Open',
    calls: [],
    silenced: false,
    onThisDevice: true,
    serverTimeDelta: 0,
    startClientTime: 1000,
    openClientTime: 2000,
    closeTime: 0,
    callActionInfo: { ...noActions, ...actions },
  });

function setUp(...first: Call[]) {
  const calls = signal<readonly Call[]>(first);
  const statuses = new BehaviorSubject<ParticipantStatuses>(new Map());
  const texts = new Subject<RttMessageEntry>();
  const service = { observeActiveCallParticipantStatuses: () => statuses, observeRttMessages: () => texts };
  const ownActiveCalls = new DataEventDispatcher<CallList>({ serverTime: 1, localTime: 1, calls: first });
  TestBed.configureTestingModule({
    providers: [
      { provide: ActiveCallService, useValue: service },
      { provide: CallControlService, useValue: { ownActiveCalls } },
      { provide: SettingsStoreService, useValue: createTestStore().store },
    ],
  });
  const signs = TestBed.runInInjectionContext(() => injectCallSigns(calls));
  TestBed.tick();
  const tell = (id: string, status: Partial<ActiveCallParticipantStatus>) =>
    statuses.next(new Map([...statuses.value, [id, status as ActiveCallParticipantStatus]]));
  const shown = () => [...signs.states(), ...signs.news()].map(({ text }) => text.replace('activecall.', ''));
  return { calls, shown, signs, tell, texts };
}

it('whoever shows a call tells what nobody is to overlook', () => {
  const { calls, shown, tell } = setUp(call('1'));
  expect(shown()).toEqual([]);
  tell('0', { muteWarning: 'NoAudio', rtpConnectionStatus: 'Connected', rtpUplinkQuality: 'Poor' });
  tell('1', { attention: true });
  expect(shown()).toEqual(['attentionCount', 'audioQuality.bad', 'warning.NoAudio']);
  calls.set([call('1', { localHold: true })]);
  expect(shown()).toEqual(['attentionCount']);
});

it('a conference is recorded when one of its calls is, and whoever may stop that is offered it', () => {
  const { calls, shown, signs } = setUp(call('1'), call('2', { recording: true }));
  expect(shown()).toEqual(['recording']);
  expect(signs.states()[0]?.press).toBeUndefined();
  calls.set([call('1'), call('2', { recording: true, canRecordStop: true })]);
  expect(signs.states()[0]?.press).toBe('Record');
});

it('what the others write is news until it has been in sight', () => {
  const { calls, shown, texts } = setUp(call('1'));
  const places = TestBed.inject(CallPlaces);
  const write = (text: string) => {
    texts.next({ sender: 1, messageId: 1, timestamp: 1, text } as RttMessageEntry);
    TestBed.tick();
  };
  write('Hel');
  expect(shown()).toEqual(['rtt.news']);
  places.toggle(calls()[0]!, 'RttChat');
  write('Hello');
  expect(shown()).toEqual([]);
  places.toggle(calls()[0]!, 'RttChat');
  expect(shown()).toEqual([]);
  write('Hello?');
  expect(shown()).toEqual(['rtt.news']);
});
