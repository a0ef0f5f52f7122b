import { signal, type WritableSignal } from '@angular/core';
import type { Node } from 'prosemirror-model';
import type { ChatMessageData } from '../contract/chat-message';
import type { ChatDraft } from '../contract/draft';
import type { FileUpload } from '../upload/file-upload';
import type { BoxUploads } from './box-uploads';
import type { MessageEditor } from './editor';
import { docOf, fromHtml, toHtml } from './schema';
import { withoutSent, withUnsent } from './submit';

/** A message that has left the box, and may come back. */
export interface Written {
  readonly draft: ChatDraft;
  readonly doc: Node;
  /** Those that are still on their way. */
  readonly files: readonly FileUpload[];
}

const textOfEdit = (edited: ChatMessageData | undefined) =>
  docOf(edited?.text ?? '', edited?.chatMessageEmbeds);

/** The message in the box: its text, its files, and what it answers or changes. */
export class Composition {
  readonly hasText: WritableSignal<boolean>;

  constructor(
    readonly editor: MessageEditor,
    readonly draft: WritableSignal<ChatDraft>,
    private readonly uploads: BoxUploads,
  ) {
    this.hasText = signal(editor.hasContent);
  }

  private change(fields: Partial<ChatDraft>): void {
    this.draft.update((draft) => ({ ...draft, ...fields }));
  }

  /** The draft outlives the editor. */
  keepText(): void {
    const { hasContent, doc } = this.editor;
    this.hasText.set(hasContent);
    this.change({ editorInnerHTML: hasContent ? toHtml(doc) : undefined });
  }

  // Answering and editing

  answer(replyTo: ChatMessageData | undefined, quotedText?: string): void {
    this.edit(undefined);
    if (replyTo !== this.draft().replyTo)
      this.change({ replyTo, quotedMessage: quotedText?.trim() || undefined });
  }

  quote(quotedMessage: string): void {
    this.change({ quotedMessage });
  }

  edit(updateFor: ChatMessageData | undefined): void {
    const { updateFor: before, interrupted: _, ...interrupted } = this.draft();
    if (updateFor === before) return;
    if (!before) {
      this.change({ interrupted, uploadedFiles: [] });
      this.uploads.setAside(true);
    }
    this.change({ updateFor, replyTo: undefined, quotedMessage: undefined });
    this.editor.replace(textOfEdit(updateFor));
    this.writeOn();
  }

  /**
   * Somebody has changed or deleted the message meanwhile. What was typed stays, and the box says what has happened. Whoever
   * answers quotes what they have read.
   */
  followTarget(present: ChatMessageData | undefined): void {
    const { replyTo, updateFor } = this.draft();
    const before = replyTo ?? updateFor;
    if (!before || present?.text === before.text) return;
    if (updateFor) {
      if (this.editor.doc.eq(textOfEdit(updateFor))) this.edit(present);
    } else if (!present) this.change({ replyTo: undefined, quotedMessage: undefined });
  }

  /** Takes up what an edit has interrupted, once that is done. */
  writeOn(): void {
    const { interrupted, updateFor, uploadedFiles } = this.draft();
    if (!interrupted || updateFor) return;
    const { editorInnerHTML, uploadedFiles: files, ...answered } = interrupted;
    this.change({ ...answered, uploadedFiles: [...files, ...uploadedFiles], interrupted: undefined });
    this.uploads.setAside(false);
    if (editorInnerHTML) this.editor.putBack(fromHtml(editorInnerHTML));
  }

  // Leaving the box, and coming back

  /** Whoever goes on typing writes the next message already. */
  handOver(): Written {
    const written = { draft: this.draft(), doc: this.editor.doc, files: this.uploads.handOver() };
    this.editor.clear();
    this.hasText.set(false);
    return written;
  }

  sent({ draft }: Written): void {
    this.draft.update((now) => withoutSent(now, draft));
    this.keepText();
    this.writeOn();
  }

  putBack({ draft, doc, files }: Written): void {
    this.writeOn();
    const { updateFor } = draft;
    if (updateFor && updateFor !== this.draft().updateFor) {
      this.edit(updateFor);
      this.editor.clear();
    }
    this.editor.putBack(doc);
    this.uploads.takeBack(files);
    this.draft.update((now) => withUnsent(now, draft));
    this.keepText();
  }
}
