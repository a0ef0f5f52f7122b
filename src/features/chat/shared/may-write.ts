import { inject } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { JidHelper } from '#foundation/contract/jids';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { type ChatMessageData, getTimelineJid } from '../contract/chat-message';
import { RoomService } from '../contract/rooms';

/** Tells whether the user can write to a person or in a room: some rooms are only for reading. */
export function injectMayWriteTo(): (jid: string | undefined) => boolean {
  const rights = dataEventToSignal(inject(RightsService).onRights);
  const rooms = dataEventToSignal(inject(RoomService).roomPresences);
  return (jid) => {
    const room = rooms()?.get(JidHelper.getBareJidLowerCase(jid) ?? '');
    return !!rights()?.has('XmppSend') && (!room?.joined || room.sendMessageAccess);
  };
}

/** Tells whether the user can say something to a message. */
export function injectMayWrite(): (message: ChatMessageData) => boolean {
  const mayWriteTo = injectMayWriteTo();
  const { user } = inject(LoginService);
  return (message) => mayWriteTo(getTimelineJid(message, user.value?.userChatId).jid);
}
