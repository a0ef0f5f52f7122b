import type { Server } from '../server';
import { post } from './messages';

/** What tests can bring about in the chat. */
export interface ChatCommands {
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
    writeChat({ from, to, text, times = 1 }) {
      const sender = find(from);
      const room = chat.rooms.findByName(to);
      const receiverUri = room?.jid ?? find(to)?.jid;
      if (!sender || !receiverUri) throw new Error(`${from} can't write to ${to}`);
      for (let i = 0; i < times; i++) post(chat, sender, { receiverUri, groupChat: !!room, text });
    },
  };
}
