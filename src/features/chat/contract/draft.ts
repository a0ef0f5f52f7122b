import type { CompletedUpload } from '#ui/frame/contract/upload';
import type { ChatMessageData } from './chat-message';

/** What is written in a conversation and not sent yet; kept with the settings of its timeline. */
export interface ChatDraft {
  /** An answer and an edit exclude each other. */
  readonly replyTo?: ChatMessageData;
  readonly quotedMessage?: string;
  /** The own message that is being edited. */
  readonly updateFor?: ChatMessageData;
  readonly uploadedFiles: readonly CompletedUpload[];
  /** The content of the message box. */
  readonly editorInnerHTML?: string;
  /** What stood in the box before the edit, and comes back after it. */
  readonly interrupted?: Omit<ChatDraft, 'interrupted' | 'updateFor'>;
}

export const emptyDraft: ChatDraft = { uploadedFiles: [] };
