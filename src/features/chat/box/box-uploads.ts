import { computed, type Signal, signal, type WritableSignal } from '@angular/core';
import type {
  CompletedUpload,
  FailedUpload,
  FileUploadService,
  UploadInProgress,
  UploadSource,
} from '#ui/frame/contract/upload';
import type { ChatDraft } from '../contract/draft';
import { type FileUpload, inOrder, uploadFile } from '../upload/file-upload';
import { factsOf, filesOf } from '../upload/sources';

export interface KeptFile {
  readonly source: UploadSource;
  /** Chosen for the message that an edit has interrupted. */
  readonly aside: boolean;
}

interface BoxFile extends KeptFile {
  readonly upload: FileUpload;
}

/** Where files wait for the next start of the application; it forgets those of the last call. */
export interface KeptFiles {
  read(): Promise<readonly KeptFile[]>;
  write(files: readonly KeptFile[]): void;
}

/** The files of an unsent message: those that are on their way, those that failed, and those that are there. */
export class BoxUploads {
  private readonly files = signal<readonly BoxFile[]>([]);
  readonly unfinished: Signal<readonly (UploadInProgress | FailedUpload)[]> = computed(() =>
    this.files().flatMap(({ aside, upload }) => {
      const status = upload.status();
      return !aside && (status.state === 'InProgress' || status.state === 'Failed') ? status : [];
    }),
  );
  readonly completed: Signal<readonly CompletedUpload[]> = computed(() => this.draft().uploadedFiles);
  readonly isRunning = computed(() => this.unfinished().some(({ state }) => state === 'InProgress'));
  /** Until somebody tries again or removes it, nothing is sent without it. */
  readonly hasFailed = computed(() => this.unfinished().some(({ state }) => state === 'Failed'));
  /** Only this window has them. */
  readonly isBusy = computed(() => this.files().length > 0);

  private recording: UploadSource | undefined;

  constructor(
    private readonly service: FileUploadService,
    private readonly draft: WritableSignal<ChatDraft>,
    private readonly kept?: KeptFiles,
  ) {}

  /** Begins again with what was on its way when the application ended, unless it had just arrived. */
  async resume(): Promise<void> {
    const kept = (await this.kept?.read()) ?? [];
    const { uploadedFiles, interrupted } = this.draft();
    const arrived = [...uploadedFiles, ...(interrupted?.uploadedFiles ?? [])];
    for (const { source, aside } of kept) {
      const { name, size } = factsOf(source);
      if (!arrived.some((file) => file.name === name && file.size === size)) this.start(source, aside);
    }
    if (kept.length) this.keep();
  }

  add(files: UploadSource | Iterable<UploadSource> | FileList): void {
    for (const source of filesOf(files)) this.start(source);
  }

  retry(uploadId: number): void {
    const failed = this.find(uploadId);
    this.drop(failed);
    if (failed) this.start(failed.source);
  }

  remove(uploadId: number): void {
    this.service.abortUploadId(uploadId);
    this.drop(this.find(uploadId));
    const uploadedFiles = this.completed().filter((file) => file.uploadId !== uploadId);
    if (uploadedFiles.length < this.completed().length)
      this.draft.update((draft) => ({ ...draft, uploadedFiles }));
  }

  /** Those on their way leave the box with their message. */
  handOver(): readonly FileUpload[] {
    const leaves = ({ aside, upload }: BoxFile) => !aside && upload.status().state === 'InProgress';
    const leaving = this.files().filter(leaves);
    this.change((files) => files.filter((file) => !leaving.includes(file)));
    return leaving.map(({ upload }) => upload);
  }

  /** Their message is back in the box. */
  takeBack(uploads: readonly FileUpload[]): void {
    for (const upload of uploads) this.follow({ upload, source: upload.source, aside: false });
  }

  /** An edit begins or ends; the files of the message that it interrupts wait with that. */
  setAside(aside: boolean): void {
    if (this.isBusy()) this.change((files) => files.map((file) => ({ ...file, aside })));
  }

  /** A voice message that is paused goes on here; after a restart, it is a file like the others. */
  keepRecording(recording: UploadSource | undefined): void {
    this.recording = recording;
    this.keep();
  }

  private start(source: UploadSource, aside = false): void {
    this.follow({ source, aside, upload: uploadFile(this.service, source) });
  }

  private follow(file: BoxFile): void {
    this.change((files) => [...files, file]);
    void file.upload.done.then((status) => {
      const present = this.files().find(({ upload }) => upload === file.upload);
      if (!present || status.state === 'Failed') return;
      this.drop(present);
      if (status.state === 'Completed') this.draft.update((draft) => withFile(draft, status, present.aside));
    });
  }

  private find(uploadId: number): BoxFile | undefined {
    return this.files().find(({ upload }) => upload.status().uploadId === uploadId);
  }

  private drop(dropped: BoxFile | undefined): void {
    this.change((files) => files.filter((file) => file !== dropped));
  }

  private change(change: (files: readonly BoxFile[]) => readonly BoxFile[]): void {
    this.files.update(change);
    this.keep();
  }

  private keep(): void {
    const files = this.files().map(({ source, aside }) => ({ source, aside }));
    this.kept?.write(this.recording ? [...files, { source: this.recording, aside: false }] : files);
  }
}

function withFile(draft: ChatDraft, file: CompletedUpload, aside: boolean): ChatDraft {
  if (aside && draft.interrupted) return { ...draft, interrupted: withFile(draft.interrupted, file, false) };
  return { ...draft, uploadedFiles: inOrder([...draft.uploadedFiles, file]) };
}
