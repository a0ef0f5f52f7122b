import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import type { Call } from '#features/calls/contract/call-model';
import { CallControlService } from '#features/calls/contract/calls';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { NotificationService } from '#ui/frame/contract/notifications';
import { RightsService } from '#ui/frame/contract/rights';
import { CallControlMenu } from './call-control-menu';
import { ConferenceChat } from './conference-chat';

it('a double click acts once, and the next one again', async () => {
  const server = Promise.withResolvers<boolean>();
  const forwardToAnsweringMachine = vi.fn(() => server.promise);
  const publishError = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      { provide: CallControlService, useValue: { forwardToAnsweringMachine } },
      { provide: NotificationService, useValue: { publishError } },
      { provide: RightsService, useValue: { hasRight: () => false } },
      { provide: TimelineOpenService, useValue: {} },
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
