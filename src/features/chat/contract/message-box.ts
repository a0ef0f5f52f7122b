import type { Signal, WritableSignal } from '@angular/core';
import type { UploadSource } from '#ui/frame/contract/upload';
import type { ChatMessageData } from './chat-message';
import type { ChatDraft } from './draft';

/** The conversation below which a message box stands. */
export interface Conversation {
  /** A person or a room. */
  readonly jid: string;
  readonly groupChat: boolean;
  /** The room lets the user only read. */
  readonly readOnly?: boolean;
  /** The name of the other person. */
  readonly recipient?: string;
}

/** What a timeline gives its message box. */
export interface MessageBoxInfo {
  readonly conversation: Signal<Conversation>;
  /** Kept by the timeline with its settings, so that it is still there after a restart. */
  readonly draft: WritableSignal<ChatDraft>;
  /** The user's last message in this conversation, as far as the timeline shows it. */
  readonly latestOwnChatMessage: () => ChatMessageData | undefined;
  readonly latestChatMessage: () => ChatMessageData | undefined;
  /** What has become of a message, here or on another device; nothing when it was deleted. */
  readonly presentOf: (message: ChatMessageData) => ChatMessageData | undefined;
  /** Something new is on its way; the timeline shows it. */
  readonly sent: () => void;
}

/** What a timeline and its entries ask of the message box. */
export interface MessageBox {
  focus(): void;
  /** Answers a message, quoting a part of it if there is one; nothing ends the answer. */
  setReplyTo(message: ChatMessageData | undefined, quotedText?: string): void;
  /** Edits an own message; nothing ends editing. */
  setUpdateFor(message: ChatMessageData | undefined): void;
  uploadTransferFiles(files: UploadSource | Iterable<UploadSource> | FileList): void;
  /** Below what is written already. */
  addText(text: string): void;
  /** Where the cursor is. */
  insertText(text: string): void;
  /** What the user has just put into the conversation stands at its end. */
  showNewest(): void;
}
