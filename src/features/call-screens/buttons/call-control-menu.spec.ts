import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import type { Call, CallList } from '#features/calls/contract/call-model';
import { CallControlService, type Forward } from '#features/calls/contract/calls';
import { OpenActiveCallsService, PickedCall } from '#features/calls/contract/open-active-calls';
import { createTestStore } from '#features/settings/shared/testing';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { DataEventDispatcher } from '#foundation/contract/events';
import { NotificationService } from '#ui/frame/contract/notifications';
import { RightsService } from '#ui/frame/contract/rights';
import { SettingsStoreService } from '#ui/frame/contract/settings-store';
import { ConferenceChat } from '../conference/conference-chat';
import { CallControlMenu } from './call-control-menu';

function setUp(control: Partial<CallControlService>) {
  const publishError = vi.fn(() => 'error');
  const remove = vi.fn();
  const ownActiveCalls = new DataEventDispatcher<CallList>();
  const forwards = new DataEventDispatcher<readonly Forward[]>([]);
  TestBed.configureTestingModule({
    providers: [
      {
        provide: CallControlService,
        useValue: { ...control, forwards, ownActiveCalls, ownGroupCalls: ownActiveCalls },
      },
      { provide: NotificationService, useValue: { publishError, remove } },
      { provide: RightsService, useValue: { hasRight: () => false } },
      { provide: TimelineOpenService, useValue: {} },
      { provide: OpenActiveCallsService, useValue: {} },
      { provide: PickedCall, useValue: { callId: new DataEventDispatcher() } },
      { provide: SettingsStoreService, useValue: createTestStore().store },
      { provide: ConferenceChat, useValue: {} },
    ],
  });
  const show = (call: Call) => ownActiveCalls.trigger({ serverTime: 0, localTime: 0, calls: [call] });
  return { menu: TestBed.inject(CallControlMenu), publishError, remove, show };
}

it('a double click acts once, and the next one again', async () => {
  const server = Promise.withResolvers<boolean>();
  const forwardToAnsweringMachine = vi.fn(() => server.promise);
  const { menu, publishError } = setUp({ forwardToAnsweringMachine });
  const press = (callId: string) =>
    menu.press('AnsweringMachine', { callId, callActionInfo: {} } as unknown as Call);

  press('1');
  press('1');
  press('2');
  expect(forwardToAnsweringMachine).toHaveBeenCalledTimes(2);
  server.reject(new Error('busy'));
  await vi.waitFor(() => expect(publishError).toHaveBeenCalledTimes(2));
  press('1');
  expect(forwardToAnsweringMachine).toHaveBeenCalledTimes(3);
});

it('why a call was not answered stays when it is ended instead', async () => {
  const accept = () => Promise.reject(new Error('no microphone'));
  const { menu, publishError, remove } = setUp({ accept, hangup: async () => true });
  const call = { callId: '1', callActionInfo: {} } as unknown as Call;
  expect([await menu.acceptCall(call), await menu.end(call)]).toEqual([false, true]);
  expect([publishError.mock.calls.length, remove.mock.calls]).toEqual([1, []]);
});

it('a call that is declined here rings no longer at the desk phone, of which the server tells later', async () => {
  vi.useFakeTimers();
  const reject = vi.fn(async (_call: Call) => true);
  const { menu, show } = setUp({ reject });
  const callActionInfo = { canReject: true };
  const here = {
    callId: '1',
    calls: [],
    status: 'Connecting',
    onThisDevice: true,
    callActionInfo,
  } as never as Call;
  show(here);
  const declined = menu.end(here);
  show({ ...here, status: 'Closed' });
  await vi.advanceTimersByTimeAsync(100);
  const there = { ...here, onThisDevice: false };
  show(there);
  await vi.advanceTimersByTimeAsync(500);
  expect(await declined).toBe(true);
  expect(reject.mock.calls.map(([call]) => call)).toEqual([here, there]);
  vi.useRealTimers();
});
