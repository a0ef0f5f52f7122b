import type { ChatMessageData } from '#features/chat/contract/chat-message';
import { shownName } from '#foundation/contract/formats';
import { JidHelper } from '#foundation/contract/jids';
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
  const person = originalSourceJid && JidHelper.getBareJid(originalSourceJid);
  const nick = JidHelper.getRessource(sourceJid);
  return {
    personPresence: { jid: person },
    // The room itself is nobody.
    jid: person || (nick ? sourceJid : undefined),
    displayJid: originalSourceJid ?? sourceJid,
    displayText: shownName(nick) || undefined,
  };
}
