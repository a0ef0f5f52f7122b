import { expect, it } from 'vitest';
import { noUpload, type UploadOptions, type UploadSlot } from '#ui/frame/contract/upload';
import { uploadAll } from './upload-all';

const file = { entryId: 1, fileName: 'offer.pdf', mimeType: 'application/pdf', size: 9 };
const about = { uploadId: 1, name: file.fileName, mimeType: file.mimeType, size: file.size };
const arrived: UploadSlot = { ...file, status: { ...about, state: 'Completed', getUrl: 'https://files/1' } };
const lost: UploadSlot = { ...file, status: { ...about, state: 'Failed', errorMessage: 'full' } };

const upload = (...slots: UploadSlot[]) =>
  uploadAll(
    {
      upload(_, { onUploadProgress }: UploadOptions = {}) {
        onUploadProgress?.({ ...noUpload, uploadStatus: [file] });
        const done = { ...noUpload, complete: true, uploadStatus: slots };
        onUploadProgress?.(done);
        return done;
      },
    },
    [new Blob()],
  );

it('shared files are all there before anybody reads of them', async () => {
  expect(await upload(arrived, arrived)).toEqual(['https://files/1', 'https://files/1']);
  await expect(upload(arrived, lost)).rejects.toThrow('Not every file');
});
