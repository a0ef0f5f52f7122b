import type { ChatMessageData } from '../../chat/contract/chat-message';
import { getBareJid, getRessource } from '../../chat/contract/jid';
import type { TimelineGroupInfo } from './entry';

/** The sender of a message, as far as the message itself knows them. */
export function chatMessageGroupInfo(message: ChatMessageData | undefined): TimelineGroupInfo | undefined {
  if (!message) return undefined;
  const { sourceJid = '', originalSourceJid, targetJid } = message;
  if (!message.groupChat) {
    return {
      personPresence: { jid: sourceJid },
      jid: sourceJid,
      targetPersonPresence: { jid: targetJid },
      displayJid: sourceJid,
    };
  }
  const person = originalSourceJid && getBareJid(originalSourceJid);
  const nick = getRessource(sourceJid);
  return {
    personPresence: { jid: person },
    // The room itself is nobody.
    jid: person || (nick ? sourceJid : undefined),
    displayJid: originalSourceJid ?? sourceJid,
    displayText: nick || undefined,
  };
}
