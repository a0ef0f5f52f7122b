import { computed, type Signal, signal, type WritableSignal } from '@angular/core';
import type {
  CompletedUpload,
  FailedUpload,
  FileUploadService,
  UploadInProgress,
  UploadSource,
} from '#ui/frame/contract/upload';
import type { ChatDraft, HeldMessage } from '../contract/draft';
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

/** In which they were chosen, whichever is there first. */
const inOrder = (files: readonly CompletedUpload[]) => files.toSorted((a, b) => a.uploadId - b.uploadId);

/** The files of an unsent message: those that are on their way, those that failed, and those that are there. */
export class BoxUploads {
  private readonly files = signal<readonly BoxFile[]>([]);
  readonly unfinished: Signal<readonly (UploadInProgress | FailedUpload)[]> = computed(() =>
    this.files().map(({ status }) => status),
  );
  readonly completed: Signal<readonly CompletedUpload[]> = computed(() => this.draft().uploadedFiles);
  /** Those that belong to the message in the box. */
  readonly running = computed(() => {
    const held = new Set(this.draft().held?.flatMap(({ awaited }) => awaited));
    const running = this.unfinished().filter(({ state }) => state === 'InProgress');
    return running.map(({ uploadId }) => uploadId).filter((uploadId) => !held.has(uploadId));
  });

  constructor(
    private readonly service: FileUploadService,
    private readonly draft: WritableSignal<ChatDraft>,
    private readonly kept?: KeptFiles,
  ) {}

  /** Begins again with what was on its way when the application ended. */
  async resume(): Promise<void> {
    const files = (await this.kept?.read()) ?? [];
    if (files.length) this.add(files);
    const begun = this.unfinished().map(({ uploadId }) => uploadId);
    const awaitedAgain = ({ awaited, ...held }: HeldMessage): HeldMessage => ({
      ...held,
      // A file that could not be kept is missing for good.
      awaited: awaited.map((lost) => begun.shift() ?? lost),
    });
    if (this.draft().held) this.draft.update((draft) => ({ ...draft, held: draft.held?.map(awaitedAgain) }));
  }

  /** Nothing will come of it any more, as it failed or was lost. */
  isLost(uploadId: number): boolean {
    return this.files().every(({ status }) => status.uploadId !== uploadId || status.state === 'Failed');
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
    this.settle(uploadId);
  }

  /** Answers whether a message has waited for it. */
  private settle(uploadId: number, file?: CompletedUpload): boolean {
    const waiting = this.draft().held?.find(({ awaited }) => awaited.includes(uploadId));
    if (!waiting) return false;
    const { draft, awaited } = waiting;
    const settled: HeldMessage = {
      draft: file ? { ...draft, uploadedFiles: inOrder([...draft.uploadedFiles, file]) } : draft,
      awaited: awaited.filter((one) => one !== uploadId),
    };
    this.draft.update(({ held, ...now }) => ({
      ...now,
      held: held?.map((one) => (one === waiting ? settled : one)),
    }));
    return true;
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
        if (status.state !== 'Completed' || this.settle(status.uploadId, status)) return;
        const uploadedFiles = inOrder([...this.completed(), status]);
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
