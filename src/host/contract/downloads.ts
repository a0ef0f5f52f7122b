export type DownloadState = 'progressing' | 'paused' | 'interrupted' | 'complete' | 'cancelled' | 'fail';

export type DownloadAction = 'cancel' | 'pause' | 'resume';

/** How far a file has come that a window is loading. */
export interface DownloadInfo {
  readonly id: string;
  readonly url: string;
  readonly filename: string;
  readonly state: DownloadState;
  readonly receivedBytes?: number;
  readonly totalBytes?: number;
}
