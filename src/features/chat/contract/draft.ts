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
  readonly interrupted?: Partial<Omit<ChatDraft, 'interrupted' | 'updateFor'>>;
  /** What was sent before its files were there. */
  readonly held?: readonly HeldMessage[];
}

/** Goes out as soon as its last file is there. */
export interface HeldMessage {
  readonly draft: Omit<ChatDraft, 'interrupted' | 'held'>;
  /** The uploads that are still missing. */
  readonly awaited: readonly number[];
}

export const emptyDraft: ChatDraft = { uploadedFiles: [] };
