import type { Node } from 'prosemirror-model';
import type { OutgoingMessage } from '../contract/chat';
import type { ChatDraft } from '../contract/draft';
import type { Conversation } from '../contract/message-box';
import type { ChatOutbox } from '../contract/outbox';
import { taskPrefix } from '../service/special-text';
import { toMessageText } from './schema';

/** What was added while the message was on its way belongs to the next one. */
export const withoutSent = (now: ChatDraft, sent: ChatDraft): ChatDraft => ({
  ...(hasSameTarget(now, sent) ? { interrupted: now.interrupted, held: now.held } : now),
  uploadedFiles: now.uploadedFiles.filter((file) => !sent.uploadedFiles.includes(file)),
});

/** The message could not be sent, so that all of it is back; what was chosen since wins. */
export const withUnsent = (now: ChatDraft, unsent: ChatDraft): ChatDraft => ({
  ...(now.replyTo || now.updateFor ? now : unsent),
  held: now.held,
  uploadedFiles: [...new Set([...unsent.uploadedFiles, ...now.uploadedFiles])],
});

const hasSameTarget = (a: ChatDraft, b: ChatDraft) => a.replyTo === b.replyTo && a.updateFor === b.updateFor;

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
