import { ChatRoomAdminInfo } from '#api/messages/chat-rooms';
import type { Server } from '../server';
import { post } from './messages';

/** What tests can bring about in the chat. */
export interface ChatCommands {
  /** Whoever is invited into the room of that name needs the password; nobody does when none is given. */
  protectRoom(options: { readonly room: string; readonly password?: string }): void;
  /** Somebody writes to a colleague, or into the room of that name; several times for long conversations. */
  writeChat(options: {
    readonly from: string;
    readonly to: string;
    readonly text: string;
    readonly times?: number;
  }): void;
}

export function createChatCommands({ chat, logins }: Server): ChatCommands {
  const find = (name: string) => chat.users.get(logins.findAccount(name)?.user.userChatId ?? '');
  return {
    protectRoom({ room: name, password }) {
      const room = chat.rooms.findByName(name);
      if (!room) throw new Error(`There is no room ${name}`);
      room.admin = ChatRoomAdminInfo.of({ ...room.admin, password });
    },
    writeChat({ from, to, text, times = 1 }) {
      const sender = find(from);
      const room = chat.rooms.findByName(to);
      const receiverUri = room?.jid ?? find(to)?.jid;
      if (!sender || !receiverUri) throw new Error(`${from} can't write to ${to}`);
      for (let i = 0; i < times; i++) post(chat, sender, { receiverUri, groupChat: !!room, text });
    },
  };
}
