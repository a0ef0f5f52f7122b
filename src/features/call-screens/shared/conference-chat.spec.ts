import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import type { Call } from '#features/calls/contract/call-model';
import { ChatService } from '#features/chat/contract/chat';
import type { ChatDraft } from '#features/chat/contract/draft';
import { RoomService } from '#features/chat/contract/rooms';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { CallPlaces } from './call-places';
import { ConferenceChat } from './conference-chat';

it.each<[string, Partial<ChatDraft>, boolean, number]>([
  ['goes with its conference', {}, false, 1],
  ['stays with what is written in it', { editorInnerHTML: 'Hello' }, false, 0],
  ['stays where it was open before', {}, true, 0],
])('a chat that has opened by itself %s', async (_what, draft, wasOpen, closed) => {
  const call = { callId: '1', conferenceId: 'c', status: 'Open' } as Call;
  const calls = signal<readonly Call[]>([call]);
  const app = { appSettings: signal({ draft }), closeByUser: vi.fn() };
  const timelines = {
    openForRoom: vi.fn(async () => app),
    getRoomTimelineForJid: () => (wasOpen ? app : undefined),
    getPersonTimelineForJid: () => undefined,
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: CallPlaces, useValue: { calls } },
      {
        provide: ChatService,
        useValue: { resolveJid: async () => ({ resolvedJid: 'a@b', groupChat: true }) },
      },
      { provide: RoomService, useValue: { userDomain: { value: 'b' } } },
      { provide: TimelineOpenService, useValue: timelines },
    ],
  });
  const chat = TestBed.inject(ConferenceChat);
  TestBed.tick();
  await chat.openOnce(call);
  calls.set([{ ...call }]);
  TestBed.tick();
  expect(app.closeByUser).not.toHaveBeenCalled();
  calls.set([{ ...call, conferenceId: undefined }]);
  TestBed.tick();
  expect(app.closeByUser).toHaveBeenCalledTimes(closed);
  await chat.openOnce(call);
  expect(timelines.openForRoom).toHaveBeenCalledTimes(2);
});
