import { TestBed } from '@angular/core/testing';
import {
  type Call,
  type CallActionInfo,
  type CallList,
  createCall,
  noActions,
} from '#features/calls/contract/call-model';
import { CallControlService } from '#features/calls/contract/calls';
import { createTestStore } from '#features/settings/shared/testing';
import { DataEventDispatcher } from '#foundation/contract/events';
import { SettingsStoreService } from '#ui/frame/contract/settings-store';
import { CallPlaces } from './places/call-places';

/** Somebody has called the user, and they talk. */
export const call = (fields: Partial<Call> = {}, actions: Partial<CallActionInfo> = {}) =>
  createCall({
    callId: '1',
    status: 'Open',
    personalCallDirection: 'Target',
    calls: [],
    silenced: false,
    onThisDevice: true,
    serverTimeDelta: 0,
    startClientTime: 1000,
    openClientTime: 2000,
    closeTime: 0,
    ...fields,
    callActionInfo: { ...noActions, ...actions },
  });

type State = 'rings' | 'open' | 'held' | 'ended';
const statuses = { rings: 'Connecting', open: 'Open', held: 'Open', ended: 'Closed' } as const;

/** "2:rings 1:open" are two calls in the order of the server's list; the number also says when they began. */
const callsOf = (text: string): Call[] =>
  text.split(' ').flatMap((word) => {
    const [callId, state] = word.split(':') as [string, State];
    if (!callId) return [];
    const times = { startClientTime: Number(callId), openClientTime: 0 };
    return call({ callId, status: statuses[state], ...times }, { localHold: state === 'held' });
  });

/** The places of calls that `tell` names, as the server does. */
export function setUpPlaces() {
  const ownActiveCalls = new DataEventDispatcher<CallList>();
  TestBed.configureTestingModule({
    providers: [
      { provide: CallControlService, useValue: { ownActiveCalls, ownGroupCalls: ownActiveCalls } },
      { provide: SettingsStoreService, useValue: createTestStore().store },
    ],
  });
  const places = TestBed.inject(CallPlaces);
  const tell = (text: string) =>
    ownActiveCalls.trigger({ serverTime: 1, localTime: 1, calls: callsOf(text) });
  const callOf = (id: string) => places.calls().find(({ callId }) => callId === id)!;
  return { call: callOf, places, tell };
}
