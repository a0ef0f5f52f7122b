import type { FileUploadService, UploadOptions, UploadStatus } from '#ui/frame/contract/upload';

export const files = [new File(['ab'], 'a.txt'), new File(['ab'], 'b.txt')];

/** Uploads that end when the test says so. */
export function fakeUploads() {
  const started: { readonly file: File; finish(): Promise<void>; fail(): Promise<void> }[] = [];
  const upload = (file: File, { onUploadProgress, onFileComplete }: UploadOptions) => {
    const facts = { uploadId: started.length + 1, name: file.name, mimeType: 'text/plain', size: 2 };
    const tell = (status: UploadStatus) => {
      const slot = { ...facts, entryId: facts.uploadId, fileName: file.name, status };
      onUploadProgress?.({ uploadStatus: [slot] } as never);
      if (status.state !== 'InProgress') onFileComplete?.(status);
      return new Promise<void>((resolve) => setTimeout(resolve));
    };
    started.push({
      file,
      finish: () => tell({ ...facts, state: 'Completed', getUrl: `https://x.example/${file.name}` }),
      fail: () => tell({ ...facts, state: 'Failed', errorMessage: 'No slot' }),
    });
    void tell({ ...facts, state: 'InProgress', bytes: 0 });
  };
  return { started, service: { upload, abortUploadId: () => {} } as unknown as FileUploadService };
}
