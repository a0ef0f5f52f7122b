import { signal } from '@angular/core';
import { expect, it } from 'vitest';
import type { FileUploadService, UploadOptions, UploadSource } from '#ui/frame/contract/upload';
import { emptyDraft } from '../contract/draft';
import { BoxUploads } from './box-uploads';

function setUp() {
  let stored: readonly UploadSource[] = [];
  const kept = {
    read: async () => stored,
    write: (files: readonly UploadSource[]) => {
      stored = files;
    },
  };
  const started: { file: File; finish: () => void }[] = [];
  const service = {
    upload: (file: File, { onUploadProgress, onFileComplete }: UploadOptions) => {
      const uploadId = started.length + 1;
      const facts = { uploadId, name: file.name, mimeType: 'text/plain', size: 2 };
      const tell = (status: object) => {
        const slot = { entryId: uploadId, fileName: file.name, mimeType: 'text/plain', size: 2, status };
        onUploadProgress?.({ uploadStatus: [slot] } as never);
      };
      const done = { ...facts, state: 'Completed' as const, getUrl: 'https://x.example/a' };
      const finish = () => {
        tell(done);
        onFileComplete?.(done);
      };
      started.push({ file, finish });
      tell({ ...facts, state: 'InProgress', bytes: 0 });
    },
  } as unknown as FileUploadService;

  const draft = signal(emptyDraft);
  return {
    start: () => new BoxUploads(service, draft, kept),
    started,
    draft,
    stored: () => stored,
    names: () => draft().uploadedFiles.map(({ name }) => name),
  };
}

const files = [new File(['ab'], 'a.txt'), new File(['ab'], 'b.txt')];

it('begins again after a restart with what was on its way', async () => {
  const { start, started, stored, names } = setUp();
  start().add(files);
  started[0]!.finish();

  await start().resume();
  expect(started.map(({ file }) => file.name)).toEqual(['a.txt', 'b.txt', 'b.txt']);
  started[2]!.finish();
  expect(names()).toEqual(['a.txt', 'b.txt']);
  expect(stored()).toEqual([]);
});

it('keeps the files in the order in which they were chosen', () => {
  const { start, started, names } = setUp();
  start().add(files);
  for (const { finish } of started.toReversed()) finish();
  expect(names()).toEqual(['a.txt', 'b.txt']);
});

it('gives a message that waits for its files all of them, also after a restart', async () => {
  const { start, started, draft, names } = setUp();
  const before = start();
  before.add(files);
  draft.update((now) => ({ ...now, held: [{ draft: emptyDraft, awaited: before.running() }] }));
  expect(before.running()).toEqual([]);
  started[0]!.finish();
  const after = start();
  await after.resume();
  expect(draft().held?.[0]?.awaited.some((file) => after.isLost(file))).toBe(false);
  started[2]!.finish();
  expect(draft().held).toMatchObject([
    { draft: { uploadedFiles: [{ name: 'a.txt' }, { name: 'b.txt' }] }, awaited: [] },
  ]);
  expect(names()).toEqual([]);
});
