import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import type { Call, CallList } from '#features/calls/contract/call-model';
import { CallControlService } from '#features/calls/contract/calls';
import { OpenActiveCallsService } from '#features/calls/contract/open-active-calls';
import { createTestStore } from '#features/settings/shared/testing';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { DataEventDispatcher } from '#foundation/contract/events';
import { NotificationService } from '#ui/frame/contract/notifications';
import { RightsService } from '#ui/frame/contract/rights';
import { SettingsStoreService } from '#ui/frame/contract/settings-store';
import { CallControlMenu } from './call-control-menu';
import { ConferenceChat } from './conference-chat';

it('a double click acts once, and the next one again', async () => {
  const server = Promise.withResolvers<boolean>();
  const forwardToAnsweringMachine = vi.fn(() => server.promise);
  const publishError = vi.fn();
  const ownActiveCalls = new DataEventDispatcher<CallList>();
  TestBed.configureTestingModule({
    providers: [
      { provide: CallControlService, useValue: { forwardToAnsweringMachine, ownActiveCalls } },
      { provide: NotificationService, useValue: { publishError } },
      { provide: RightsService, useValue: { hasRight: () => false } },
      { provide: TimelineOpenService, useValue: {} },
      { provide: OpenActiveCallsService, useValue: {} },
      { provide: SettingsStoreService, useValue: createTestStore().store },
      { provide: ConferenceChat, useValue: {} },
    ],
  });
  const menu = TestBed.inject(CallControlMenu);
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
