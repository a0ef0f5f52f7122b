import { Injector, inject } from '@angular/core';
import { RoomService } from '#features/chat/contract/rooms';
import { conversationOpener } from '#features/notifications/area/open-conversation';
import { createJoinExternal, roomFormApp } from '#features/people/contract/apps';
import { JidHelper } from '#foundation/contract/jids';
import { LayoutManager } from '#ui/frame/contract/layout';
import { AppReceiver } from '../windows/open-app-in-window';

/** Accepts an invitation: a room of another server first asks for a name, and often for a password. */
export function roomEntrance(): (jid: string) => void {
  const injector = inject(Injector);
  const openConversation = conversationOpener();
  return (jid) => {
    if (!isElsewhere(jid, injector.get(RoomService))) {
      openConversation(jid, true);
      return;
    }
    const mainWindow = injector.get(AppReceiver, null, { optional: true });
    if (mainWindow) mainWindow.openApp(`room-${jid}`, roomFormApp.name, { externalRoomJid: jid }, 'Popup');
    else void createJoinExternal(injector.get(LayoutManager), jid);
  };
}

/** Of a room that the user has never been in, only its address is known. */
export function isElsewhere(
  jid: string,
  rooms: Pick<RoomService, 'getChatRoomPresenceCached' | 'userDomain'>,
): boolean {
  const room = rooms.getChatRoomPresenceCached(jid);
  if (room) return !!room.chatRoomInfo.remote && !room.joined;
  return !`.${JidHelper.getDomain(jid)}`.endsWith(`.${rooms.userDomain.value}`);
}
