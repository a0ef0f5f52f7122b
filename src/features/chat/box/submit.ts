import type { Node } from 'prosemirror-model';
import type { OutgoingMessage } from '../contract/chat';
import type { ChatDraft } from '../contract/draft';
import type { Conversation } from '../contract/message-box';
import type { ChatOutbox } from '../contract/outbox';
import { taskPrefix } from '../service/special-text';
import { toMessageText } from './schema';

/**
 * Hands over everything that stands in the box, in one go: whatever is written next comes after it. Some servers show
 * the files of a message best when they are part of it.
 */
export async function submit(
  outbox: Pick<ChatOutbox, 'add'>,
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

  const messages = together ? [] : links.map((link) => ({ ...message, text: link }));
  if (text || updateFor) messages.push({ ...message, updateFor });
  await Promise.all(messages.map((one) => outbox.add(one)));
  return text;
}
