import { computed, type Signal, signal, type WritableSignal } from '@angular/core';
import type {
  CompletedUpload,
  FailedUpload,
  FileUploadService,
  UploadInProgress,
  UploadSource,
} from '#ui/frame/contract/upload';
import type { ChatDraft } from '../contract/draft';
import { filesOf } from '../upload/sources';

interface BoxFile {
  readonly source: UploadSource;
  readonly status: UploadInProgress | FailedUpload;
}

/** Where files wait for the next start of the application; it forgets those of the last call. */
export interface KeptFiles {
  read(): Promise<readonly UploadSource[]>;
  write(files: readonly UploadSource[]): void;
}

/** The files of an unsent message: those that are on their way, those that failed, and those that are there. */
export class BoxUploads {
  private readonly files = signal<readonly BoxFile[]>([]);
  readonly unfinished: Signal<readonly (UploadInProgress | FailedUpload)[]> = computed(() =>
    this.files().map(({ status }) => status),
  );
  readonly completed: Signal<readonly CompletedUpload[]> = computed(() => this.draft().uploadedFiles);
  readonly running = computed(() => this.unfinished().some(({ state }) => state === 'InProgress'));

  constructor(
    private readonly service: FileUploadService,
    private readonly draft: WritableSignal<ChatDraft>,
    private readonly kept?: KeptFiles,
  ) {}

  /** Begins again with what was on its way when the application ended. */
  async resume(): Promise<void> {
    const files = (await this.kept?.read()) ?? [];
    if (files.length) this.add(files);
  }

  add(files: UploadSource | Iterable<UploadSource> | FileList): void {
    for (const source of filesOf(files)) this.start(source);
  }

  retry(uploadId: number): void {
    const failed = this.files().find(({ status }) => status.uploadId === uploadId);
    this.drop(uploadId);
    if (failed) this.start(failed.source);
  }

  remove(uploadId: number): void {
    this.service.abortUploadId(uploadId);
    this.drop(uploadId);
    const uploadedFiles = this.completed().filter((file) => file.uploadId !== uploadId);
    if (uploadedFiles.length < this.completed().length)
      this.draft.update((draft) => ({ ...draft, uploadedFiles }));
  }

  private start(source: UploadSource): void {
    this.service.upload(source, {
      onUploadProgress: ({ uploadStatus: [slot] }) => {
        const { status, entryId: uploadId, fileName: name, mimeType, size } = slot!;
        const shown = status ?? { state: 'InProgress', uploadId, name, mimeType, size, bytes: 0 };
        if (shown.state === 'InProgress' || shown.state === 'Failed') this.show({ source, status: shown });
        else this.drop(uploadId);
      },
      onFileComplete: (status) => {
        if (status.state !== 'Completed') return;
        // In the order in which they were chosen, whichever is there first.
        const uploadedFiles = [...this.completed(), status].sort((a, b) => a.uploadId - b.uploadId);
        this.draft.update((draft) => ({ ...draft, uploadedFiles }));
      },
    });
  }

  private show(file: BoxFile): void {
    const isSame = ({ status }: BoxFile) => status.uploadId === file.status.uploadId;
    const isKnown = this.files().some(isSame);
    this.files.update((files) =>
      isKnown ? files.map((one) => (isSame(one) ? file : one)) : [...files, file],
    );
    if (!isKnown) this.keep();
  }

  private drop(uploadId: number): void {
    this.files.update((files) => files.filter(({ status }) => status.uploadId !== uploadId));
    this.keep();
  }

  private keep(): void {
    this.kept?.write(this.files().map(({ source }) => source));
  }
}
