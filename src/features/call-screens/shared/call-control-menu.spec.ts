import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import type { Call, CallList } from '#features/calls/contract/call-model';
import { CallControlService } from '#features/calls/contract/calls';
import { OpenActiveCallsService, PickedCall } from '#features/calls/contract/open-active-calls';
import { createTestStore } from '#features/settings/shared/testing';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { DataEventDispatcher } from '#foundation/contract/events';
import { NotificationService } from '#ui/frame/contract/notifications';
import { RightsService } from '#ui/frame/contract/rights';
import { SettingsStoreService } from '#ui/frame/contract/settings-store';
import { CallControlMenu } from './call-control-menu';
import { ConferenceChat } from './conference-chat';

function setUp(control: Partial<CallControlService>) {
  const publishError = vi.fn();
  const ownActiveCalls = new DataEventDispatcher<CallList>();
  TestBed.configureTestingModule({
    providers: [
      {
        provide: CallControlService,
        useValue: { ...control, ownActiveCalls, ownGroupCalls: ownActiveCalls },
      },
      { provide: NotificationService, useValue: { publishError } },
      { provide: RightsService, useValue: { hasRight: () => false } },
      { provide: TimelineOpenService, useValue: {} },
      { provide: OpenActiveCallsService, useValue: {} },
      { provide: PickedCall, useValue: { callId: new DataEventDispatcher() } },
      { provide: SettingsStoreService, useValue: createTestStore().store },
      { provide: ConferenceChat, useValue: {} },
    ],
  });
  const show = (call: Call) => ownActiveCalls.trigger({ serverTime: 0, localTime: 0, calls: [call] });
  return { menu: TestBed.inject(CallControlMenu), publishError, show };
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
