import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, Subject } from 'rxjs';
import { expect, it } from 'vitest';
import { CallParticipant } from '#api/messages/active-calls';
import {
  type Call,
  type CallActionInfo,
  type CallList,
  createParty,
} from '#features/calls/contract/call-model';
import { CallControlService } from '#features/calls/contract/calls';
import { createTestStore } from '#features/settings/shared/testing';
import { ActiveCallService, type ParticipantStatuses } from '#features/webrtc/contract/active-call';
import type { ActiveCallParticipantStatus, RttMessageEntry } from '#features/webrtc/contract/webrtc';
import { DataEventDispatcher } from '#foundation/contract/events';
import { SettingsStoreService } from '#ui/frame/contract/settings-store';
import { OpenPanels } from '../panels/open-panels';
import { call as talk } from '../testing';
import { injectCallSigns } from './call-signs';

const members = (conferenceId: string) => {
  const party = (me: boolean) => createParty({ me, pvxParticipant: CallParticipant.of({ conferenceId }) });
  return {
    own: { caller: party(true), callee: party(false) },
    others: { caller: party(false), callee: party(false) },
  };
};

const call = (callId: string, actions: Partial<CallActionInfo> = {}, parties: Partial<Call> = {}) =>
  talk({ callId, openClientTime: 2000, ...parties }, actions);

function setUp(first: Call) {
  const shown = signal(first);
  const statuses = new BehaviorSubject<ParticipantStatuses>(new Map());
  const texts = new Subject<RttMessageEntry>();
  const service = { observeActiveCallParticipantStatuses: () => statuses, observeRttMessages: () => texts };
  const ownActiveCalls = new DataEventDispatcher<CallList>({ serverTime: 1, localTime: 1, calls: [first] });
  const ownGroupCalls = new DataEventDispatcher<CallList>();
  TestBed.configureTestingModule({
    providers: [
      { provide: ActiveCallService, useValue: service },
      { provide: CallControlService, useValue: { ownActiveCalls, ownGroupCalls } },
      { provide: SettingsStoreService, useValue: createTestStore().store },
    ],
  });
  const signs = TestBed.runInInjectionContext(() => injectCallSigns(shown));
  TestBed.tick();
  const tell = (id: string, status: Partial<ActiveCallParticipantStatus>) =>
    statuses.next(new Map([...statuses.value, [id, status as ActiveCallParticipantStatus]]));
  const said = () => [...signs.states(), ...signs.news()].map(({ text }) => text.replace('activecall.', ''));
  const know = (...calls: readonly Call[]) => ownGroupCalls.trigger({ serverTime: 1, localTime: 1, calls });
  return { know, said, shown, signs, tell, texts };
}

it('whoever shows a call tells what nobody is to overlook', () => {
  const { said, shown, tell } = setUp(call('1'));
  expect(said()).toEqual([]);
  tell('0', { muteWarning: 'NoAudio', rtpConnectionStatus: 'Connected', rtpUplinkQuality: 'Poor' });
  tell('1', { attention: true });
  expect(said()).toEqual(['attentionCount', 'audioQuality.bad', 'warning.NoAudio']);
  shown.set(call('1', { localHold: true }));
  expect(said()).toEqual(['attentionCount']);
});

it('everybody in a conference sees that it is recorded or written down, over whichever call', () => {
  const { own, others } = members('c');
  const { know, said, signs } = setUp(call('1', {}, own));
  const second = call('2', { recording: true, transcribing: true }, members('d').others);
  know(call('1', {}, own), second);
  expect(said()).toEqual([]);
  know(call('1', {}, own), call('2', { recording: true, transcribing: true }, others));
  expect(said()).toEqual(['recording', 'transcribing']);
  expect(signs.states().map(({ press }) => press)).toEqual([undefined, undefined]);
  know(call('1', {}, own), call('2', { recording: true, canRecordStop: true }, own));
  expect(signs.states().map(({ press }) => press)).toEqual(['Record']);
});

it('whatever the others write or correct is news until it has been in sight, also in the next call', () => {
  const { said, shown, texts } = setUp(call('1'));
  const panels = TestBed.inject(OpenPanels);
  const write = (text: string) => {
    texts.next({ sender: 1, messageId: 1, timestamp: 1, text } as RttMessageEntry);
    TestBed.tick();
  };
  write('Hel');
  expect(said()).toEqual(['rtt.news']);
  panels.toggle(shown(), 'RttChat');
  write('We meet at the north gate');
  expect(said()).toEqual([]);
  panels.toggle(shown(), 'RttChat');
  expect(said()).toEqual([]);
  write('We meet at 5, help!');
  expect(said()).toEqual(['rtt.news']);
  write('We meet at the north gate');
  shown.set(call('2'));
  TestBed.tick();
  write('We meet at the north gate');
  expect(said()).toEqual([]);
});
