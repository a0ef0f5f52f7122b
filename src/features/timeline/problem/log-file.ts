import { DateHelper } from '#foundation/contract/dates';
import type { FileUploadService } from '#ui/frame/contract/upload';

export const logFileName = (now: Date) =>
  `call-error-frontend-${DateHelper.format(now, 'YYYY-MM-DD-HH-mm-ss')}.log`;

/** Answers the id of the stored document. */
export function uploadLog(
  uploads: Pick<FileUploadService, 'upload'>,
  lines: readonly string[],
  name: string,
): Promise<number | undefined> {
  const file = new File([lines.join('\n')], name, { type: 'text/plain' });
  return new Promise((resolve, reject) => {
    uploads.upload(file, {
      onFileComplete: (status) => {
        if (status.state === 'Completed') resolve(status.documentId);
        else reject(new Error(status.state === 'Failed' ? status.errorMessage : status.state));
      },
    });
  });
}

export function describeReason(error: unknown): string {
  if (!(error instanceof Error)) return String(error ?? '');
  return [error.name, error.message].filter(Boolean).join(' - ');
}
