import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { LoginService } from '#api/contract/login';
import { ChatMessage } from '#api/messages/chat-messages';
import { DataEventDispatcher } from '#foundation/contract/events';
import { RightsService } from '#ui/frame/contract/rights';
import { type ChatRoomPresence, RoomService } from '../contract/rooms';
import { injectMayWrite } from './may-write';

it.each([
  ['a colleague', true, undefined, true],
  ['a colleague without the right to chat', false, undefined, false],
  ['a room', true, { joined: true, sendMessageAccess: true }, true],
  ['a room that is only for reading', true, { joined: true, sendMessageAccess: false }, false],
])('tells whether the user can answer in the conversation with %s', (_, hasRight, room, expected) => {
  const rights = new Set(hasRight ? ['XmppSend'] : []);
  const rooms = new Map(room && [['nord@rooms.x.example', room as ChatRoomPresence]]);
  TestBed.configureTestingModule({
    providers: [
      { provide: LoginService, useValue: { user: { value: { userChatId: 'anna@x.example' } } } },
      { provide: RightsService, useValue: { onRights: new DataEventDispatcher(rights) } },
      { provide: RoomService, useValue: { roomPresences: new DataEventDispatcher(rooms) } },
    ],
  });
  const mayWrite = TestBed.runInInjectionContext(injectMayWrite);
  const sourceJid = room ? 'Nord@rooms.x.example/Jonas' : 'jonas@x.example';
  expect(mayWrite(ChatMessage.of({ groupChat: !!room, sourceJid }))).toBe(expected);
});
