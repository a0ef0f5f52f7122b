import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import type { CallList } from '#features/calls/contract/call-model';
import { CallControlService } from '#features/calls/contract/calls';
import { DataEventDispatcher } from '#foundation/contract/events';
import { AppRef } from '#ui/frame/contract/layout';
import type { TimelineSettings } from '../contract/open';
import { endWithConference } from './conference-end';

function setUp(settings: Partial<TimelineSettings>) {
  const appSettings = signal(settings);
  const closeByUser = vi.fn();
  const closeProhibited = signal(false);
  const ownActiveCalls = new DataEventDispatcher<CallList>({ serverTime: 0, localTime: 0, calls: [] });
  TestBed.configureTestingModule({
    providers: [
      { provide: AppRef, useValue: { appSettings, closeByUser, closeProhibited } },
      { provide: CallControlService, useValue: { ownActiveCalls } },
    ],
  });
  const isOver = TestBed.runInInjectionContext(endWithConference);
  const talkIn = (...conferences: readonly string[]) => {
    const calls = conferences.map((conferenceId) => ({ conferenceId, status: 'Open' }));
    ownActiveCalls.trigger({ serverTime: 1, localTime: 1, calls } as never);
    TestBed.tick();
    return [isOver(), closeByUser.mock.calls.length];
  };
  TestBed.tick();
  expect(closeByUser).not.toHaveBeenCalled();
  return { appSettings, closeByUser, closeProhibited, talkIn };
}

it('the chat of a conference ends with it, also after a reload', () => {
  const { talkIn } = setUp({ conferenceId: 'a' });
  expect(talkIn('a', 'b')).toEqual([false, 0]);
  expect(talkIn('b')).toEqual([true, 1]);
});

it('what is written there can still be sent', () => {
  const { appSettings, closeByUser, closeProhibited, talkIn } = setUp({
    conferenceId: 'a',
    draft: { editorInnerHTML: 'Hello', uploadedFiles: [] },
  });
  closeProhibited.set(true);
  expect(talkIn('b')).toEqual([true, 0]);
  appSettings.update((settings) => ({ ...settings, draft: { uploadedFiles: [] } }));
  TestBed.tick();
  expect(closeByUser).not.toHaveBeenCalled();
  closeProhibited.set(false);
  TestBed.tick();
  expect(closeByUser).toHaveBeenCalledOnce();
});

it('any other chat stays', () => {
  expect(setUp({}).talkIn()).toEqual([false, 0]);
});
