interface UploadedFile {
  /** Names the file within this window. */
  readonly uploadId: number;
  readonly name: string;
  readonly mimeType: string;
  readonly size: number;
}

export interface UploadInProgress extends UploadedFile {
  readonly state: 'InProgress';
  readonly bytes: number;
}

export interface CompletedUpload extends UploadedFile {
  readonly state: 'Completed';
  /** The address under which everybody in the conversation gets the file. */
  readonly getUrl: string;
  readonly documentId?: number;
  readonly mimeDocumentId?: number;
}

export interface CancelledUpload extends UploadedFile {
  readonly state: 'Cancelled';
}

export interface FailedUpload extends UploadedFile {
  readonly state: 'Failed';
  readonly errorMessage: string;
}

export type FinalUploadStatus = CompletedUpload | CancelledUpload | FailedUpload;
export type UploadStatus = UploadInProgress | FinalUploadStatus;

export interface UploadSlot {
  readonly entryId: number;
  readonly fileName: string;
  readonly mimeType: string;
  readonly size: number;
  /** Absent before the first byte of a file of unknown size. */
  readonly status?: UploadStatus;
}

/** Files that are uploaded together; a new record after every change. */
export interface UploadProgress {
  /** Names the batch. */
  readonly id: number;
  readonly uploadStatus: readonly UploadSlot[];
  /** Every file has its final status. */
  readonly complete: boolean;
  readonly fileCount: number;
  readonly completedFileCount: number;
  readonly successFileCount: number;
  readonly errorFileCount: number;
  readonly cancelledFilesCount: number;
  readonly completedBytes: number;
  readonly allBytes: number;
  readonly percent: number;
}

export const noUpload: UploadProgress = {
  id: 0,
  uploadStatus: [],
  complete: false,
  fileCount: 0,
  completedFileCount: 0,
  successFileCount: 0,
  errorFileCount: 0,
  cancelledFilesCount: 0,
  completedBytes: 0,
  allBytes: 0,
  percent: 0,
};

export type UploadSource =
  | File
  | Blob
  | { readonly blob: Blob; readonly name?: string; readonly mimeType?: string }
  /** A data URL, or its content alone. */
  | { readonly base64: string; readonly name?: string; readonly mimeType?: string }
  /** A file that only the phone's shell can read. */
  | {
      readonly nativeUri: string;
      readonly name: string;
      readonly mimeType: string;
      readonly size: number;
    };

export interface UploadOptions {
  /** A batch that still runs takes the new files in. */
  readonly previous?: UploadProgress;
  readonly onFileComplete?: (status: FinalUploadStatus) => void;
  readonly onUploadProgress?: (progress: UploadProgress) => void;
}

/** Brings files to the server; the user is kept from logging out meanwhile. */
export abstract class FileUploadService {
  abstract upload(
    files: UploadSource | Iterable<UploadSource> | FileList | undefined,
    options?: UploadOptions,
  ): UploadProgress;
  abstract abortUploadId(entryId: number): void;
}
