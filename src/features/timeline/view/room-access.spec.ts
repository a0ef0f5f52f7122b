import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { NEVER } from 'rxjs';
import { afterEach, expect, it, vi } from 'vitest';
import { ErrorMessage } from '#api/messages/envelope';
import { ChatService } from '#features/chat/contract/chat';
import { RoomService } from '#features/chat/contract/rooms';
import { type JoinError, joinErrorOf } from '#features/chat/shared/join-error';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import { TranslateService } from '#foundation/contract/texts';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';
import type { TimelineSettings } from '../contract/open';
import { TimelineQuickFilter } from '../filter/quick-filter';
import { RoomAccessComponent } from './room-access.component';
import { TimelineModel } from './timeline-model';

afterEach(() => TestBed.resetTestingModule());

const jid = 'fest@rooms.example';

function setUp(settings: Partial<TimelineSettings> = {}) {
  const join = vi.fn(async () => false);
  const onJoinRefused = new EventDispatcher<{ readonly jid: string; readonly error: JoinError }>();
  const rememberRoomLeft = vi.fn();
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
      { provide: ChatService, useValue: { join, onJoinRefused } },
      { provide: RoomService, useValue: rooms },
      {
        provide: TimelineModel,
        useValue: {
          filter: signal(new TimelineQuickFilter({ jid })),
          settings: signal(settings),
          rememberRoomLeft,
        },
      },
      { provide: TranslateService, useValue: texts },
      { provide: WindowKeyboard, useValue: { offer: () => {} } },
    ],
  });
  const access = TestBed.createComponent(RoomAccessComponent);
  access.nativeElement.scrollIntoView = () => {};
  const tellRooms = async () => {
    await access.whenStable();
    expect(join).not.toHaveBeenCalled();
    onRoomList.trigger({ rooms: [], groups: [] });
    await access.whenStable();
  };
  return { access, join, onJoinRefused, rememberRoomLeft, tellRooms };
}

it('enters a room that shows itself only to its members, and says when that fails', async () => {
  const { access, join, rememberRoomLeft, tellRooms } = setUp();
  await tellRooms();
  expect(join).toHaveBeenCalledExactlyOnceWith(jid, expect.objectContaining({ autoJoin: true }));
  expect(access.nativeElement.textContent).toContain('error.cannotJoinChatRoom');
  expect(rememberRoomLeft).toHaveBeenLastCalledWith(true, undefined);
});

it('waits for the button where the user was outside at the last start', async () => {
  const { access, join, tellRooms } = setUp({ chatRoomLeft: true });
  await tellRooms();
  expect(join).not.toHaveBeenCalled();
  access.nativeElement.querySelector('button[type=submit]').click();
  expect(join).toHaveBeenCalledOnce();
});

it('says that a room was deleted, also after a restart, and invites nobody into it', async () => {
  const { access, join, rememberRoomLeft, tellRooms } = setUp();
  join.mockRejectedValue(ErrorMessage.of({ msg: 'Room unavailable' }));
  await tellRooms();
  expect(access.nativeElement.textContent.trim()).toBe('room.RoomRemoved');
  expect(rememberRoomLeft).toHaveBeenLastCalledWith(true, 'fest');

  TestBed.resetTestingModule();
  const later = setUp({ chatRoomLeft: true, deletedRoom: 'Sommerfest' });
  await later.tellRooms();
  expect(later.access.nativeElement.textContent.trim()).toBe('room.RoomRemoved');
  // Not even before the rooms are known, it is forgotten.
  expect(new Set(later.rememberRoomLeft.mock.calls.map(String))).toEqual(new Set(['true,Sommerfest']));
});

it('asks for what an accepted invitation did not tell', async () => {
  const { access, onJoinRefused } = setUp({ chatRoomLeft: true });
  await access.whenStable();
  expect(access.nativeElement.querySelector('[type=password]')).toBe(null);
  onJoinRefused.trigger({ jid, error: joinErrorOf('Password required') });
  await access.whenStable();
  expect(access.nativeElement.querySelector('[type=password]')).not.toBe(null);
});

it('says whether a password is missing or wrong', async () => {
  const { access, join, tellRooms } = setUp();
  join.mockRejectedValue(ErrorMessage.of({ msg: 'Password required' }));
  await tellRooms();
  const element: HTMLElement = access.nativeElement;
  expect(element.textContent).toContain('passwordRequired');
  const password = element.querySelector<HTMLInputElement>('[type=password]')!;
  password.value = 'old';
  password.dispatchEvent(new Event('input'));
  await access.whenStable();
  element.querySelector<HTMLButtonElement>('[type=submit]')!.click();
  await access.whenStable();
  expect(join).toHaveBeenLastCalledWith(jid, expect.objectContaining({ password: 'old' }));
  expect(element.textContent).toContain('wrongPassword');
  expect(password.value).toBe('');
});
