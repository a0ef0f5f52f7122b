import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import type { Call } from '#features/calls/contract/call-model';
import { ChatService } from '#features/chat/contract/chat';
import { RoomService } from '#features/chat/contract/rooms';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { CallPlaces } from '../places/call-places';
import { ConferenceChat } from './conference-chat';

it('the chat of a conference opens by itself once, and belongs to it', async () => {
  const call = { callId: '1', conferenceId: 'c', status: 'Open' } as Call;
  const calls = signal<readonly Call[]>([call]);
  const openForRoom = vi.fn();
  const getRoomTimelineForJid = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      { provide: CallPlaces, useValue: { calls } },
      {
        provide: ChatService,
        useValue: { resolveJid: async () => ({ resolvedJid: 'a@b', groupChat: true }) },
      },
      { provide: RoomService, useValue: { roomPresences: {}, userDomain: { value: 'b' } } },
      { provide: TimelineOpenService, useValue: { getRoomTimelineForJid, openForRoom } },
    ],
  });
  const chat = TestBed.inject(ConferenceChat);
  TestBed.tick();
  await chat.openOnce(call);
  await chat.openOnce(call);
  expect(openForRoom.mock.calls).toEqual([['a@b', 'RightBar', 'c']]);
  calls.set([{ ...call, conferenceId: undefined }]);
  TestBed.tick();
  await chat.openOnce(call);
  expect(openForRoom).toHaveBeenCalledTimes(2);

  // In the center, it would cover the call.
  getRoomTimelineForJid.mockReturnValue({ area: () => 'Center' });
  await chat.openOnce({ ...call, callId: '2' });
  expect(openForRoom).toHaveBeenCalledTimes(2);
});
