import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { NEVER } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { ChatService } from '#features/chat/contract/chat';
import { RoomService } from '#features/chat/contract/rooms';
import { DataEventDispatcher } from '#foundation/contract/events';
import { TranslateService } from '#foundation/contract/texts';
import { TimelineQuickFilter } from '../filter/quick-filter';
import { RoomAccessComponent } from './room-access.component';
import { TimelineModel } from './timeline-model';

it('enters a room that shows itself only to its members, and says when that fails', async () => {
  const jid = 'fest@rooms.example';
  const join = vi.fn(async () => false);
  const texts = { getTranslation: (key: string) => key, onLanguageChange: new DataEventDispatcher('en') };
  const onRoomList = new DataEventDispatcher<unknown>();
  const observeNothing = () => NEVER;
  const rooms = {
    onRoomList,
    observeChatRoomPresence: observeNothing,
    observeChatRoomMemberList: observeNothing,
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: ChatService, useValue: { join } },
      { provide: RoomService, useValue: rooms },
      { provide: TimelineModel, useValue: { filter: signal(new TimelineQuickFilter({ jid })) } },
      { provide: TranslateService, useValue: texts },
    ],
  });
  const access = TestBed.createComponent(RoomAccessComponent);
  access.nativeElement.scrollIntoView = () => {};
  await access.whenStable();
  expect(join).not.toHaveBeenCalled();

  onRoomList.trigger({ rooms: [], groups: [] });
  await access.whenStable();
  expect(join).toHaveBeenCalledExactlyOnceWith(jid, expect.objectContaining({ autoJoin: true }));
  expect(access.nativeElement.textContent).toContain('error.cannotJoinChatRoom');
});
