import { RejectionReason } from '#foundation/contract/errors';
import type { FileUploadService, UploadSource } from '#ui/frame/contract/upload';

/** The addresses of the files; fails when one of them has not arrived, as nobody would miss it in the chat. */
export function uploadAll(
  uploads: Pick<FileUploadService, 'upload'>,
  files: readonly UploadSource[],
): Promise<readonly string[]> {
  return new Promise((resolve, reject) => {
    uploads.upload(files, {
      onUploadProgress({ complete, uploadStatus }) {
        if (!complete) return;
        const links = uploadStatus.flatMap(({ status }) =>
          status?.state === 'Completed' ? [status.getUrl] : [],
        );
        if (links.length === uploadStatus.length) resolve(links);
        else reject(RejectionReason.internal('Not every file could be uploaded'));
      },
    });
  });
}
