import { Injector, inject } from '@angular/core';
import { ChatService } from '#features/chat/contract/chat';
import { RoomService } from '#features/chat/contract/rooms';
import { conversationOpener } from '#features/notifications/area/open-conversation';
import { createJoinExternal, roomFormApp } from '#features/people/contract/apps';
import { JidHelper } from '#foundation/contract/jids';
import { getLogger } from '#foundation/contract/logging';
import { LayoutManager } from '#ui/frame/contract/layout';
import { AppReceiver } from '../windows/open-app-in-window';

const log = getLogger('RoomEntrance');

/** Accepts an invitation: a room of another server first asks for a name, and often for a password. */
export function roomEntrance(): (jid: string, password?: string) => void {
  const injector = inject(Injector);
  const openConversation = conversationOpener();
  return (jid, password) => {
    if (!isElsewhere(jid, injector.get(RoomService))) {
      // The conversation, which may be open already, waits for the same answer, and asks for what is not told here.
      const joined = injector.get(ChatService).join(jid, { autoJoin: true, password });
      joined.catch((error) => log.reason('Accept', error)());
      openConversation(jid, true);
      return;
    }
    const mainWindow = injector.get(AppReceiver, null, { optional: true });
    const settings = { externalRoomJid: jid, password };
    if (mainWindow) mainWindow.openApp(`room-${jid}`, roomFormApp.name, settings, 'Popup');
    else void createJoinExternal(injector.get(LayoutManager), jid, undefined, password);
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
