import type { Node } from 'prosemirror-model';
import type { ChatDraft } from '../contract/draft';
import type { Conversation } from '../contract/message-box';
import type { Letter } from '../outbox/held-messages';
import { taskPrefix } from '../service/special-text';
import { mentionsIn, toHtml, toMessageText } from './schema';

/** What was added while the message was on its way belongs to the next one. */
export const withoutSent = (now: ChatDraft, sent: ChatDraft): ChatDraft => ({
  ...(hasSameTarget(now, sent) ? { interrupted: now.interrupted } : now),
  uploadedFiles: now.uploadedFiles.filter((file) => !sent.uploadedFiles.includes(file)),
});

/** The message could not be sent, so that all of it is back; what was chosen since wins. */
export const withUnsent = (now: ChatDraft, unsent: ChatDraft): ChatDraft => ({
  ...(now.replyTo || now.updateFor ? now : unsent),
  interrupted: now.interrupted,
  uploadedFiles: [...new Set([...unsent.uploadedFiles, ...now.uploadedFiles])],
});

/** Earlier versions kept messages that waited for their files with the draft; they are back in the box, above the rest. */
export function withHeld(stored: ChatDraft & { readonly held?: readonly { readonly draft: ChatDraft }[] }) {
  const { held, ...draft } = stored;
  if (!held) return stored;
  return held.reduceRight<ChatDraft>(
    (now, { draft: unsent }) => ({
      ...withUnsent(now, unsent),
      editorInnerHTML: `${unsent.editorInnerHTML ?? ''}${now.editorInnerHTML ?? ''}`,
    }),
    draft,
  );
}

const hasSameTarget = (a: ChatDraft, b: ChatDraft) => a.replyTo === b.replyTo && a.updateFor === b.updateFor;

/** Everything that stands in the box. Some servers show the files of a message best when they are part of it. */
export function toLetter(
  { jid: receiverUri, groupChat }: Conversation,
  { interrupted: _, ...draft }: ChatDraft,
  doc: Node,
  oneMessage = false,
): Letter {
  const { replyTo, updateFor } = draft;
  const text = toMessageText(doc);
  // The files of a task belong to it.
  const isTask = text === taskPrefix.trim() || text.startsWith(taskPrefix);
  const replyText = draft.quotedMessage?.trim() || undefined;
  return {
    message: { receiverUri, groupChat, text, mentions: mentionsIn(doc), replyTo, replyText, updateFor },
    together: isTask || oneMessage,
    draft: { ...draft, editorInnerHTML: toHtml(doc) },
  };
}
