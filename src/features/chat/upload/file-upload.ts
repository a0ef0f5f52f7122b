import { type Signal, signal } from '@angular/core';
import type {
  CompletedUpload,
  FileUploadService,
  FinalUploadStatus,
  UploadInProgress,
  UploadSource,
} from '#ui/frame/contract/upload';

/** One file on its way to the server, whoever waits for it. */
export interface FileUpload {
  readonly source: UploadSource;
  readonly status: Signal<UploadInProgress | FinalUploadStatus>;
  readonly done: Promise<FinalUploadStatus>;
}

/** In which they were chosen, whichever is there first. */
export const inOrder = (files: readonly CompletedUpload[]): readonly CompletedUpload[] =>
  files.toSorted((a, b) => a.uploadId - b.uploadId);

export function uploadFile(service: FileUploadService, source: UploadSource): FileUpload {
  const unknown = { uploadId: 0, name: '', mimeType: '', size: 0 };
  const status = signal<UploadInProgress | FinalUploadStatus>({ ...unknown, state: 'InProgress', bytes: 0 });
  const done = Promise.withResolvers<FinalUploadStatus>();
  const end = (final: FinalUploadStatus) => {
    status.set(final);
    done.resolve(final);
  };
  try {
    service.upload(source, {
      onUploadProgress: ({ uploadStatus: [slot] }) => {
        const { status: now, entryId: uploadId, fileName: name, mimeType, size } = slot!;
        status.set(now ?? { state: 'InProgress', uploadId, name, mimeType, size, bytes: 0 });
      },
      onFileComplete: end,
    });
  } catch (error) {
    end({ ...unknown, state: 'Failed', errorMessage: `${error}` });
  }
  return { source, status, done: done.promise };
}
