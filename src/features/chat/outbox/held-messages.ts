import type { Clock } from '#foundation/clock';
import { DataEventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { CompletedUpload, FileUploadService, UploadSource } from '#ui/frame/contract/upload';
import type { OutgoingMessage } from '../contract/chat';
import type { ChatDraft } from '../contract/draft';
import type { ChatOutbox, WaitingMessage } from '../contract/outbox';
import { type FileUpload, inOrder, uploadFile } from '../upload/file-upload';
import { type Adoption, adoptFrom, type OutboxStore } from './outbox-store';

/** What was written, and the files that go with it. */
export interface Letter {
  readonly message: OutgoingMessage;
  /** Where the files are part of the text; else each is a message of its own. */
  readonly together: boolean;
  /** What the box held, for whoever takes it back. */
  readonly draft: ChatDraft;
}

/** Sent, but not all of its files are there. */
export interface HeldMessage extends WaitingMessage, Letter {
  readonly files: readonly UploadSource[];
}

const log = getLogger('HeldMessages');
/** By then the user may be elsewhere. */
const lateMsecs = 1000;

/** Hands over everything in one go: whatever is written next comes after it. */
export async function postLetter(
  outbox: Pick<ChatOutbox, 'add'>,
  { message, together, draft }: Letter,
): Promise<void> {
  const links = draft.uploadedFiles.map(({ getUrl }) => getUrl).filter(Boolean);
  const text = together ? [message.text, ...links].join('\n').trimStart() : message.text;
  const alone = together ? [] : links.map((link) => ({ ...message, text: link, updateFor: undefined }));
  const written = text || message.updateFor ? [{ ...message, text }] : [];
  await Promise.all([...alone, ...written].map((one) => outbox.add(one)));
}

/** What was sent before its files were there goes out as soon as they are, whatever is open by then. */
export class HeldMessages {
  readonly waiting = new DataEventDispatcher<readonly HeldMessage[]>([]);
  private readonly uploads = new Map<string, readonly FileUpload[]>();
  private readonly adoption: Adoption;

  constructor(
    private readonly outbox: Pick<ChatOutbox, 'add'>,
    service: FileUploadService,
    private readonly store: OutboxStore<HeldMessage>,
    private readonly clock: Clock,
    private readonly onLateFailure: (message: OutgoingMessage) => void,
  ) {
    this.adoption = adoptFrom(store, clock, (found) => {
      for (const held of found) {
        void this.follow(
          { ...held, state: 'Waiting' },
          (held.files ?? []).map((file) => uploadFile(service, file)),
        );
      }
    });
  }

  add(letter: Letter, uploads: readonly FileUpload[]): void {
    const files = uploads.map(({ source }) => source);
    const id = crypto.randomUUID();
    const held: HeldMessage = { ...letter, id, createdAt: this.clock.now(), state: 'Waiting', files };
    this.keep(held);
    void this.follow(held, uploads);
  }

  private keep(held: HeldMessage): void {
    this.store
      .put(held)
      .catch((error) => log.reason('A message that waits for its file is not kept', error)());
  }

  /** Those that were not there when it was sent. */
  uploadsOf({ id }: HeldMessage): readonly FileUpload[] {
    return this.uploads.get(id) ?? [];
  }

  /** Gives the files back with the message. */
  takeBack(held: HeldMessage): readonly FileUpload[] {
    const uploads = this.uploadsOf(held);
    this.forget(held.id);
    return uploads;
  }

  destroy(): void {
    this.adoption.end();
    this.uploads.clear();
  }

  private async follow(held: HeldMessage, uploads: readonly FileUpload[]): Promise<void> {
    const { id, draft, message } = held;
    this.uploads.set(id, uploads);
    this.waiting.trigger([...(this.waiting.value ?? []), held]);
    const ended = await Promise.all(uploads.map(({ done }) => done));
    if (this.uploads.get(id) !== uploads) return;
    const arrived = ended.filter((file): file is CompletedUpload => file.state === 'Completed');
    if (arrived.length === ended.length) {
      const uploadedFiles = inOrder([...draft.uploadedFiles, ...arrived]);
      const posted = postLetter(this.outbox, { ...held, draft: { ...draft, uploadedFiles } });
      // The outbox keeps it by now, unless its window is gone; after a reload, both would send it.
      this.forget(id);
      posted.catch(() => this.keep(held));
    } else {
      this.waiting.trigger([...this.others(id), { ...held, state: 'Failed' }]);
      // The box takes it back as soon as it is in sight.
      this.clock.after(lateMsecs, () => this.uploads.has(id) && this.onLateFailure(message));
    }
  }

  private others(id: string): readonly HeldMessage[] {
    return (this.waiting.value ?? []).filter((held) => held.id !== id);
  }

  private forget(id: string): void {
    this.uploads.delete(id);
    if (this.waiting.value?.some((held) => held.id === id)) this.waiting.trigger(this.others(id));
    this.store.remove(id).catch((error) => log.reason('A message stays stored', error)());
  }
}
