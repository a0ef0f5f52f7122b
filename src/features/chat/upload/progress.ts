import type { UploadProgress, UploadSlot } from '#ui/frame/contract/upload';

/** How much a file without a known size counts towards the percentage. */
const assumedBytes = 1024;

/** How far a batch of files has come. */
export function calculateProgress(id: number, uploadStatus: readonly UploadSlot[]): UploadProgress {
  const count = (state?: string) =>
    uploadStatus.filter(({ status }) => status && status.state === state).length;
  const weights = uploadStatus.map(({ status }) => {
    if (!status) return { all: assumedBytes, done: 0 };
    const all = status.size || assumedBytes;
    if (status.state !== 'InProgress') return { all, done: all };
    return { all, done: status.size ? status.bytes : 0 };
  });
  const sum = (values: readonly number[]) => values.reduce((total, value) => total + value, 0);
  const all = sum(weights.map((weight) => weight.all));
  const done = sum(weights.map((weight) => weight.done));
  const [successFileCount, errorFileCount, cancelledFilesCount] = ['Completed', 'Failed', 'Cancelled'].map(
    count,
  ) as [number, number, number];
  const completedFileCount = successFileCount + errorFileCount + cancelledFilesCount;
  return {
    id,
    uploadStatus: [...uploadStatus],
    complete: completedFileCount === uploadStatus.length,
    fileCount: uploadStatus.length,
    completedFileCount,
    successFileCount,
    errorFileCount,
    cancelledFilesCount,
    completedBytes: sum(
      uploadStatus.map(({ status }) => (status?.state === 'InProgress' ? status.bytes : (status?.size ?? 0))),
    ),
    allBytes: sum(uploadStatus.map(({ status }) => status?.size ?? 0)),
    percent: all ? Math.min(100, Math.max(0, (100 * done) / all)) : 0,
  };
}
