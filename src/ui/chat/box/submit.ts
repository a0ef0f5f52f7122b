import type { Node } from 'prosemirror-model';
import type { ChatService, OutgoingMessage } from '../contract/chat';
import type { ChatDraft } from '../contract/draft';
import type { Conversation } from '../contract/message-box';
import type { ChatOutbox } from '../contract/outbox';
import { taskPrefix } from '../service/special-text';
import { invitedJids, toMessageText } from './schema';

interface Services {
  readonly chat: Pick<ChatService, 'sendInvite' | 'sendMessage'>;
  readonly outbox: Pick<ChatOutbox, 'add'>;
}

/**
 * Sends everything that stands in the box. What the server can refuse comes first, so that a second attempt never
 * sends anything twice. Some servers show the files of a message best when they are part of it.
 */
export async function submit(
  { chat, outbox }: Services,
  { jid: receiverUri, groupChat }: Conversation,
  draft: ChatDraft,
  doc: Node,
  oneMessage = false,
): Promise<string> {
  const { replyTo, updateFor, uploadedFiles } = draft;
  const reply = { replyTo, replyText: draft.quotedMessage?.trim() || undefined };
  const written = toMessageText(doc);
  const isTask = written === taskPrefix.trim() || written.startsWith(taskPrefix);
  const links = uploadedFiles.map(({ getUrl }) => getUrl).filter(Boolean);
  // The files of a task belong to it.
  const together = isTask || oneMessage;
  const text = together ? [written, ...links].join('\n').trimStart() : written;
  const message: OutgoingMessage = { receiverUri, groupChat, text, ...reply };

  await Promise.all(invitedJids(doc).map((invited) => chat.sendInvite(invited, receiverUri)));
  if (updateFor) await chat.sendMessage({ ...message, updateFor });
  if (!together) for (const link of links) await outbox.add({ ...message, text: link });
  if (text && !updateFor) await outbox.add(message);
  return text;
}
